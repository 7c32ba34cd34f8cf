// Abyss: the steps of a sunken town. Light from the waves far above falls in shafts between the weeds.
#include "columns.h"
#include "nature.h"
#include "pieces.h"

namespace {

constexpr float HORIZON = 470;

float top(int x, int z) {  // terraces that rise to both sides, here and there a tower left standing
    const float out = std::fabs(float(x) + 0.5f + 2 * noise({float(z) * 0.08f, 2}, 3));
    const int gx = x >> 1, gz = z >> 1;
    const float step = whole(std::max(out - 3, 0.f) / 2.2f + 0.9f * noise({float(gx) * 0.3f, float(gz) * 0.3f}, 5));
    const bool tower = out > 5 && chance(int(whole(float(x) / 3)), int(whole(float(z) / 3)), 9) > 0.86f;
    return 0.05f + 0.10f * chance(x, z, 4) + 0.85f * std::max(step, 0.f) + (tower ? 4.5f + 4 * chance(x / 3, z / 3, 10) + chance(x, z, 11) : 0);
}

float shaft(V3 p) {
    const V3 sun = unit({0.30f, 0.94f, -0.08f});
    const V3 up = p - sun * ((p.y + 22) / sun.y);
    return rippled({up.x * 0.42f, up.z * 0.26f}) * fall(std::max(p.y + 16, 0.f) / 13);
}

void weed(Image& picture, V2 foot, float tall, float wide, float lean, uint32_t seed, Col ink, float soft) {
    const auto stem = [&](float t) { return foot + V2{lean * t * t * tall + 0.06f * tall * sine(t * 7 + float(seed)) * t, -t * tall}; };
    for (int i = 0; i < 34; ++i) {
        const float t = float(i) / 34;
        const V2 a = stem(t), b = stem(t + 1 / 34.f);
        picture.paint(around(a, wide * 3.2f + 20), [&](V2 p) {
            float d = stroke(p, a, b, wide * 0.20f * (1.2f - t));
            if (i % 3 == 1 && i > 2) {  // a long leaf that drifts upward
                const float side = (i / 3) % 2 ? 1.f : -1.f, reach = wide * 2.5f * (1.15f - 0.6f * t);
                const V2 q = turn(p - a, side * (-0.62f - 0.2f * sine(float(i + int(seed))))) + V2{0, reach / 2};
                // A leaf is where two large circles overlap.
                const float bow = 0.10f * reach * sine(q.y / reach * 5 + float(seed)), fat = 1.45f * reach;
                d = std::min(d, std::max(length(q - V2{fat + bow, 0}), length(q + V2{fat - bow, 0})) - std::sqrt(fat * fat + reach * reach / 4));
            }
            return solid(ink) * cover(d, soft);
        });
    }
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const Columns town(top, 0.5f);
    const V3 eye{0, -3.2f, 0.2f};
    const auto water = [](V2 p) {
        const float up = clamp01((1080 - p.y) / 1080), near = length(V2{(p.x - 860) / 900, (p.y + 60) / 640});
        return ramp({{0, hex(0x04123a) * 0.8f}, {0.45f, hex(0x0a3a74) * 0.45f}, {1, hex(0x0a7aa0) * 0.45f}}, up) +
               hex(0x7affe0) * (0.30f * fall(near * 2.4f));
    };
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const Met met = town.cast(eye, ray(p, HORIZON));
        id = met.side();
        const Col air = water(p);
        if (met.nothing()) return solid(air);
        const V3 n = met.normal;
        const V2 face = met.wrapped();
        const float lamp = met.lamp(0.55f, 0.26f, 0.09f, 0.13f), rough = cloud(face * 2.4f, 4, 8), from_top = met.height + met.at.y;
        const float coral = smooth(0.25f, 0.6f, cloud(face * 1.3f, 3, 33)) * (n.y < 0 ? 1.f : 0.5f);
        Col c = mix(mix(hex(0x0a2a5c), hex(0x4a9ac8), 0.45f + 0.55f * rough), mix(hex(0xff6a5a), hex(0xffb06a), chance(int(face.x), int(face.y), 3)),
                    0.75f * coral) *
                (lamp * (0.75f + met.tone(0.5f)));
        c = c * mix(0.45f, 1, smooth(0, 0.06f, met.rim + (met.id ? 0.f : 1.f)));
        if (n.y < 0)
            c = c + hex(0x8affe8) * (0.42f * rippled({met.at.x * 1.1f, met.at.z * 1.1f}) * fall(met.far / 22));
        else
            c = c + hex(0x2ad0c0) * (0.10f * fall(from_top * 1.4f));
        return solid(mix(c, air, met.haze(21, 1.4f)));
    });
    const Image shafts = beams(
        eye, HORIZON, [&](V3 d) { return town.cast(eye, d).far; }, [](V3 p) { return p.z > 4 ? shaft(p) : 0; }, 46);
    picture.paint(picture.all(), [&](V2 p) { return light(hex(0x7affe8), 0.024f * shafts.sample(p * 0.25f).r * smooth(1080, 500, p.y)); });

    constexpr struct {
        int piece;
        V2 at;
        float side, lean;
    } SINKING[]{{2, {1245, 250}, 25, 0.35f}, {3, {690, 170}, 16, -0.4f}, {1, {1040, 110}, 10, 0.2f}};
    for (int i = 0; i < 3; ++i) {  // sinking pieces, with bubbles that rise from them
        const V2 at = SINKING[i].at;
        const float side = SINKING[i].side, lean = SINKING[i].lean;
        for (const V2 c : PIECES[SINKING[i].piece])
            picture.paint(around(at + turn(c, lean) * side, side * 2 + 30), [&](V2 p) {
                const V2 q = turn(p - at, -lean) - c * side;
                const float d = box(q, {side / 2 - 0.7f, side / 2 - 0.7f}, 2), in = -d, flank = q.x + q.y < 0 ? 1.25f : 0.25f;
                const Col body = hex(0x3affd0) * mix(flank, 0.55f, smooth(side * 0.12f, side * 0.18f, in)) * 0.75f;
                return light(hex(0x5affe0), 0.14f * halo(d, 12) * (1 - cover(d))) + solid(body) * cover(d);
            });
        for (int k = 0; k < 9; ++k) {
            const V2 b = at + V2{side * (0.4f + 1.6f * chance(k, i, 5)), -side * (0.9f + 0.75f * float(k))};
            const float r = side * (0.07f + 0.13f * chance(k, i, 6));
            picture.paint(around(b, r + 4), [&](V2 p) {
                return light(hex(0xb8fff0),
                             0.35f * cover(std::fabs(length(p - b) - r) - 0.6f) + 0.3f * cover(circle(p - b + V2{r * 0.4f, r * 0.4f}, r * 0.2f)));
            });
        }
    }
    Random random{8};
    for (int i = 0; i < 26; ++i) {  // weeds at the sides, nearer and darker
        const float near = float(i) / 25, out = mix(0.52f, 0.98f, near) + random(-0.06f, 0.08f), side = i % 2 ? 1.f : -1.f;
        weed(picture, {960 + side * out * 960, mix(830, 1130, near)}, mix(190, 760, near) * random(0.7f, 1.1f), mix(10, 40, near),
             -side * random(0.02f, 0.16f), uint32_t(i), mix(hex(0x0a5a5a) * 0.35f, hex(0x010a12), near), mix(1.5f, 7, near));
    }
    picture.bloom(0.45f, 80, 0.5f);
    develop(picture, {.exposure = 0.62f, .vignette = 0.5f});
    save(picture, argv[2]);
}
