// Aurora: northern lights over a frozen lake, ice in columns on its shores.
#include "columns.h"

namespace {

float top(int x, int z) {  // steep islands of ice, none in the way of the lake
    const float shore = 4.5f + 3 * noise({float(z) * 0.11f, x > 0 ? 5.f : 9.f}, 3), out = std::fabs(float(x) + 0.5f) - shore;
    const float island = noise({float(x) * 0.16f, float(z) * 0.16f}, 12);
    if (out < 0) return 0;
    return std::max(0.f, (1.2f + 4.5f * smooth(0, 9, out)) * (0.35f + 1.1f * island + 0.8f * chance(x, z, 7)));
}

constexpr float HORIZON = 560;

Image heaven() {
    Image sky(1920, int(HORIZON));
    struct Curtain {
        float line, rays, strength;
    };  // worked out once for each column of pixels
    std::vector<std::array<Curtain, 3>> curtains(1920);
    for (int px = 0; px < 1920; ++px)
        for (int i = 0; i < 3; ++i) {
            const float k = float(i), x = float(px) / 620 + k * 3.7f;
            curtains[size_t(px)][size_t(i)] = {0.26f + 0.13f * k + 0.16f * noise({x, k}, 21) + 0.05f * noise({x * 3.1f, k}, 22),
                                               float(px) / 13 + 30 * noise({x * 2, 1}, 23), smooth(-0.5f, 0.4f, noise({x * 0.8f, 7 + k}, 25))};
        }
    sky.paint(sky.all(), [&](V2 p) {
        const float up = 1 - p.y / HORIZON;
        Col c = ramp({{0, hex(0x5aa0b8) * 0.42f}, {0.2f, hex(0x22506e) * 0.45f}, {0.6f, hex(0x0c2040) * 0.7f}, {1, hex(0x060e22)}}, up);
        for (int i = 0; i < 3; ++i) {  // northern lights: a wavering line, rays above it
            const Curtain& it = curtains[size_t(p.x)][size_t(i)];
            const float above = up - it.line, strength = above < 0 ? fall(-above * 70) : fall(above * (5.5f - float(i)));
            if (strength < 0.02f) continue;
            const float ray = 0.55f + 0.45f * noise({it.rays, up * 1.5f}, 24);
            c = c + mix(hex(0x2affa0), hex(0x7a4aff), smooth(0, 0.32f, above)) * (0.42f * strength * ray * it.strength);
        }
        return solid(c);
    });
    Random random{9};
    for (int i = 0; i < 700; ++i) {
        const V2 at{random(0, 1920), random(0, 430)};
        const float shine = 0.7f * power(random(), 4) * smooth(430, 200, at.y);
        sky.paint(around(at, 4), [&](V2 p) { return light(hex(0xdfeaff), shine * halo(length(p - at), 0.7f)); });
    }
    return sky;
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const Columns ice(top, 0.5f);
    const V3 eye{0, -1.5f, 0.2f};
    const Image night = heaven();
    const auto sky = [&](V3 d) { return night.sample({960 + 1000 * d.x / std::max(d.z, 0.05f), HORIZON + 1000 * d.y / std::max(d.z, 0.05f)}); };
    const Col air = night.at(960, 500);
    const auto seen = [&](V3 from, V3 d, uint32_t& id) {
        const Met met = ice.cast(from, d);
        id = met.side();
        if (met.id == 0) return met.nothing() ? sky(d) : Col{0, 0, 0, -met.far};  // the lake is painted later
        const V3 n = met.normal;
        const float lamp = met.lamp(1, 0.36f, 0.11f, 0.16f), low = clamp01(-met.at.y / met.height);
        const float grain = cloud(n.y < 0 ? V2{met.at.x * 3, met.at.z * 3} : V2{(met.at.x + met.at.z) * 6, met.at.y * 0.9f}, 2, 8);
        const Col body = mix(hex(0x0c5a98), hex(0x8fe4ff), n.y < 0 ? 1 : low * low) * (lamp * (0.65f + met.tone(0.25f) + 0.45f * grain));
        // Light that passes through the ice.
        const Col inner = mix(hex(0x1464c8), hex(0x22d0c0), low) * (0.05f + 0.10f * low * (0.7f + 0.6f * grain));
        const Col edge = hex(0xd8fbff) * (0.5f * lamp * met.edge(0.01f));
        return mix(body + inner + edge, air, met.haze(42));
    };
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const V3 d = ray(p, HORIZON);
        Col c = seen(eye, d, id);
        if (c.a >= 0) return solid(c);
        const float far = -c.a;
        const V3 at = eye + d * far;
        const float snow = smooth(0.0f, 0.35f, cloud({at.x * 0.35f, at.z * 0.22f}, 4, 31)),
                    crack = smooth(0.026f, 0.006f, cell({at.x * 0.5f + 0.2f * noise({at.x, at.z}, 33), at.z * 0.4f}, 32).edge);
        const V3 n = unit({0.006f * noise({at.x * 3, at.z * 3}, 34), -1, 0.012f * noise({at.x * 3, at.z * 3}, 35)}), away = d - n * (2 * dot(d, n));
        uint32_t other = 0;
        const Col mirror = seen(at, away, other);
        c = mix(mirror * 0.62f + hex(0x0a3048) * 0.25f, hex(0x9ac8dc) * 0.30f, 0.55f * snow) + hex(0xbfeaff) * (0.14f * crack * fall(far / 9));
        return solid(mix(c, air, 1 - fall(power(far / 42, 1.5f))));
    });
    picture.bloom(0.4f, 70, 0.5f);
    develop(picture, {.exposure = 1, .vignette = 0.45f});
    save(picture, argv[2]);
}
