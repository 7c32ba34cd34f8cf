// Frost: towers of ice under snow stand in blue morning mist; a pale sun at the left.
#include "columns.h"
#include "pieces.h"

namespace {

constexpr float HORIZON = 640;
const V2 SUN{705, 235};

float top(int x, int z) {  // towers in groups of three by three, the valley between them open
    const float out = std::fabs(float(x) + 0.5f + 3 * noise({float(z) * 0.06f, 2}, 3));
    const int gx = int(whole(float(x) / 3)), gz = int(whole(float(z) / 3));
    const float tall = chance(gx, gz, 6), shoulder = chance(x, z, 7);
    const float rise = power(std::max(out - 3.5f, 0.f), 1.1f) * (0.28f + 0.9f * tall * tall * tall) * smooth(2, 14, float(z));
    return 0.1f + 0.14f * chance(x >> 1, z >> 1, 4) + std::max(0.f, rise - 1.4f * shoulder) + (out > 3 ? 0.5f * shoulder : 0);
}

Col sky(V2 p, bool disc) {
    const float up = (HORIZON - p.y) / HORIZON, far = length((p - SUN) * (1 / 1000.f));
    const Col c = ramp({{0, hex(0x7ad8ff) * 0.32f}, {0.35f, hex(0x2a88d8) * 0.26f}, {1, hex(0x0c2c68) * 0.50f}},
                       up + 0.05f * cloud({p.x / 500, p.y / 70}, 4, 4));
    return c +
           hex(0xd8f0ff) * ((disc ? 1.1f * cover(circle(p - SUN, 46), 3) : 0.f) + 0.16f * halo(far * 1000 - 46, 40) + 0.04f * halo(far * 1000, 340)) +
           hex(0xff9ac8) * (0.07f * halo(far * 1000, 260)) + hex(0xa07ae8) * (0.05f * smooth(0.45f, 0, up));  // morning
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const Columns ice(top, 0.5f);
    const V3 eye{0, -2.6f, 0.2f};
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const Met met = ice.cast(eye, ray(p, HORIZON));
        id = met.side();
        const Col air = sky({p.x, std::min(p.y, HORIZON - 40)}, met.nothing());
        if (met.nothing()) return solid(air);
        const V3 n = met.normal;
        const V2 face = met.wrapped();
        const float from_top = met.height + met.at.y, rough = cloud(n.y < 0 ? face * 1.5f : V2{face.x * 4, face.y * 0.8f}, 3, 8);
        const float drift = 0.16f + 0.13f * noise({face.x * 2.2f, 3}, 17) + 0.05f * noise({face.x * 7, 5}, 18);  // snow hangs over the edges
        const bool snow = n.y < 0 || from_top < drift;
        const float lamp = n.y < 0 ? 0.60f : n.x < 0 ? 0.0f : n.x > 0 ? 0.52f : 0.20f;  // the sun stands left: faces that look left are lit
        const float lit = n.x < 0 ? 0.50f : n.x > 0 ? 0.10f : lamp;
        Col c = snow ? mix(hex(0x3a88e0), hex(0xc0ecff), 0.5f + 0.5f * rough) *
                               (n.y < 0 ? 0.48f - 0.18f * smooth(5, 1, std::fabs(met.at.x)) : lit * 1.3f) +
                           hex(0x1c48b8) * 0.08f
                     : mix(hex(0x1a5a9a), hex(0x9ae0ff), clamp01(0.25f + 0.5f * rough + 0.25f * fall(from_top))) * (lit * 0.60f + 0.03f) +
                           hex(0x2a7ad8) * (0.04f + 0.12f * fall(from_top * 0.8f));
        if (!snow) c = c + hex(0xe8faff) * (0.35f * lit * met.edge());
        const float mist = 1 - fall(power(met.far / 38, 1.5f) + 0.014f * met.far * fall(std::max(-met.at.y, 0.f) * 0.9f));  // lies in the valleys
        return solid(mix(c * mix(0.38f, 1, smooth(2, 15, met.far)), air, mist));  // the nearest ice stands in shade
    });
    constexpr struct {
        int piece;
        V2 at;
        float side;
    } FALLING[]{{6, {1290, 210}, 26}, {2, {930, 130}, 13}, {0, {1560, 330}, 17}};
    for (const auto& f : FALLING) {  // falling pieces of ice, each with a thread of snow
        const V2 at = f.at;
        const float side = f.side;
        for (const V2 c : PIECES[f.piece])
            picture.paint({at.x + c.x * side - 40, at.y + c.y * side - 130, at.x + c.x * side + 60, at.y + c.y * side + 60}, [&](V2 p) {
                const V2 q = p - at - c * side;
                const float d = box(q, {side / 2 - 0.7f, side / 2 - 0.7f}, 2), in = -d;
                const Col body = mix(mix(hex(0x3a8ac8), hex(0xc8f4ff), clamp01(0.5f - (q.x + q.y) / side)) * 0.55f,
                                     hex(0xf4fdff) * (q.x + q.y < 0 ? 0.9f : 0.3f), 1 - smooth(side * 0.08f, side * 0.13f, in));
                const float tail =
                    q.y < 0 ? cover(std::fabs(q.x) - side / 2 + 2, 3) * fall(-q.y / (side * 1.6f)) * (0.5f + 0.5f * noise({p.x / 3, p.y / 40}, 9))
                            : 0;
                return light(hex(0xd8f4ff), (0.20f * tail + 0.05f * halo(d, 8)) * (1 - cover(d))) + solid(body) * (0.92f * cover(d));
            });
    }
    picture.bloom(0.4f, 80, 0.6f);
    develop(picture, {.exposure = 0.71f, .vignette = 0.45f});
    save(picture, argv[2]);
}
