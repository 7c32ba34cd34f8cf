// Pixel: a wood at night in dots of six pixels and sixteen colours; the moon stands at the right, over a lake.
#include "dots.h"

namespace {

constexpr int W = 320, H = 180;
const V2 MOON{226, 44};

void tree(Image& scene, float x, float foot, float tall, Col body, Col lit, uint32_t seed) {  // a fir in ragged tiers
    scene.paint({x - tall * 0.4f, foot - tall * 1.05f, x + tall * 0.4f, foot}, [&](V2 p) {
        const float up = (foot - p.y) / tall, off = p.x - x;
        if (up < 0.14f) return std::fabs(off) < std::max(1.f, tall * 0.028f) ? solid(body * 0.8f) : Col{0, 0, 0, 0};
        const float tiers = 7, tier = fract((1 - up) * tiers),
                    wide = tall * 0.30f * (1.04f - up) * (0.55f + 0.55f * tier) + 1.2f * noise({p.y * 0.9f, off > 0 ? 1.f : 5.f}, seed);
        if (std::fabs(off) > wide) return Col{0, 0, 0, 0};
        return solid(off > wide * 0.25f && tier > 0.35f && chance(int(p.x), int(p.y), seed) > 0.35f ? lit : body);  // the moon's side
    });
}

}  // namespace

int main(int, char** argv) {
    const Col colours[] = {hex(0x080a1a), hex(0x0c1024), hex(0x131a38), hex(0x1c2850), hex(0x283a68), hex(0x3a5480), hex(0x0e2428), hex(0x14383a),
                           hex(0x1e5248), hex(0x3a8a5a), hex(0x6a8a9a), hex(0xffe08a), hex(0xc89a5a), hex(0x7a3a4a), hex(0xe85a6a), hex(0xa0c8b0)};
    Image scene(W, H);
    const float shore = 118;
    scene.paint(scene.all(), [&](V2 p) {
        const float far = length(p - MOON);
        Col c = ramp({{0, hex(0x0c1024)}, {0.6f, hex(0x1c2850)}, {1, hex(0x3a5480)}}, p.y / shore) * (1 + 0.9f * fall(far / 30));
        if (chance(int(p.x), int(p.y), 3) > 0.9935f && p.y < 95 && far > 34) c = chance(int(p.x), int(p.y), 4) > 0.6f ? hex(0xa0c8b0) : hex(0x6a8a9a);
        const float streak = cloud({p.x / 70, p.y / 9}, 3, 5);
        if (streak > 0.16f && p.y > 26 && p.y < 84) c = mix(c, hex(0x283a68), 0.9f);
        if (far < 20)
            c = std::min({length(p - MOON + V2{6, 5}) - 4, length(p - MOON - V2{6, 6}) - 5, length(p - MOON + V2{4, -9}) - 2.5f}) < 0 ? hex(0xc89a5a)
                                                                                                                                      : hex(0xffe08a);
        for (int i = 0; i < 2; ++i) {  // mountains
            const float ridge = shore - 14 - (i ? 12 : 26) * (0.5f + 0.9f * std::fabs(noise({p.x / (i ? 46.f : 60.f) + 3 * float(i), 1}, 8))) -
                                12 * std::fabs(p.x - 170) / 160;
            if (p.y > ridge) c = i ? hex(0x131a38) : p.y < ridge + 5 + 3 * noise({p.x / 4, 2}, 6) && p.x > 60 ? hex(0x3a5480) : hex(0x1c2850);
        }
        return solid(c);
    });
    for (int i = 0; i < 46; ++i) {  // the far wood around the lake
        const float x = float(i) * 7.2f + 3 * chance(i, 1, 9), out = std::fabs(x - 165) / 160;
        if (out > 0.25f) tree(scene, x, shore + 2, 13 + 20 * out * chance(i, 2, 9) + 7 * out, hex(0x0e2428), hex(0x14383a), uint32_t(i));
    }
    const Image above = scene;
    scene.paint({0, shore, W, H}, [&](V2 p) {  // the lake: a mirror of the land whose rows are pushed to and fro
        const float down = p.y - shore, slip = whole(2.4f * noise({p.x / 40, whole(down / 2) * 0.9f}, 11) * (0.5f + down / 14) + 0.5f);
        Col c = above.at(std::clamp(int(p.x + slip), 0, W - 1), std::clamp(int(shore - 1 - down * 1.5f), 0, H - 1)) * 0.62f;
        if (std::fabs(p.x + slip * 2 - MOON.x) < 7 + down * 0.2f && int(down + slip) % 3 == 0) c = hex(0xc89a5a);
        return solid(c);
    });
    scene.paint({0, shore, W, H}, [&](V2 p) {  // the near bank with a path of blocks
        const float bank = 157 - 17 * power(std::fabs(p.x - 150) / 160, 2) + 3 * noise({p.x / 17, 3}, 12);
        if (p.y < bank) return Col{0, 0, 0, 0};
        const int x = int(p.x), y = int(p.y);
        Col c = p.y < bank + 2 ? hex(0x1e5248) : hex(0x0e2428);
        if (chance(x, y, 13) > 0.93f) c = hex(0x14383a);
        if (chance(x, y / 2, 14) > 0.988f && p.y > bank + 3) c = chance(x, y, 15) > 0.5f ? hex(0xe85a6a) : hex(0xffe08a);  // flowers
        if (p.y < bank + 4 && chance(x, 5, 16) > 0.55f) c = hex(0x3a8a5a) * 0.7f;
        return solid(c);
    });
    const auto block = [&](int x, int y, int side, Col face) {
        scene.paint({float(x), float(y), float(x + side), float(y + side)}, [&](V2 p) {
            const int i = int(p.x) - x, j = int(p.y) - y;
            return solid(i == side - 1 || j == side - 1 ? face * 0.28f : i == 0 || j == 0 ? mix(face, hex(0xffe0b0), 0.45f) : face);
        });
    };
    const struct {
        int piece, x, y, side;
        Col ink;
    } falling[] = {{2, 122, 40, 6, hex(0xe85a6a)}, {4, 178, 22, 5, hex(0x3a8a5a)}, {0, 84, 66, 4, hex(0xc89a5a)}};
    for (const auto& f : falling) {
        for (const V2 c : PIECES[f.piece]) block(f.x + int(c.x) * f.side, f.y + int(c.y) * f.side, f.side, f.ink);
        for (int k = 0; k < 7; ++k)
            scene.paint(
                {float(f.x + (k * 5) % (f.side * 2)), float(f.y - 4 - k * 3), float(f.x + (k * 5) % (f.side * 2) + 1), float(f.y - 2 - k * 3)},
                [&](V2) { return solid(f.ink * (0.8f - 0.09f * float(k))); });
    }
    for (int i = 0; i < 16; ++i) {  // the near trees, dark, at both sides
        const float out = 0.62f + 0.42f * float(i / 2) / 7, side = i % 2 ? 1.f : -1.f;
        tree(scene, 160 + side * out * 160, 172 + float(i) * 0.6f, 74 + 62 * chance(i, 3, 17), mix(hex(0x0c1024), hex(0x080a1a), float(i) / 15),
             i < 8 ? hex(0x0e2428) : hex(0x0c1024), 60 + uint32_t(i));
    }
    for (int i = 0; i < 5; ++i) {  // eyes in the wood
        const int x = i % 2 ? 276 + 9 * i : 20 + 8 * i, y = 96 + 11 * i;
        for (const int off : {0, 3})
            scene.paint({float(x + off), float(y), float(x + off + 1), float(y + 1)}, [](V2) { return solid(hex(0xffe08a)); });
    }
    Image picture = in_dots(scene, colours, 6, 0.75f);
    develop(picture, {.exposure = 0.95f, .vignette = 0.35f, .grain = 0, .ink = true});
    save(picture, argv[2]);
}
