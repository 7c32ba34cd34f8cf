// Sunny: a bay at the golden hour. The sun stands low at the left, palms at both sides, kites over the water.
#include "pieces.h"

namespace {

constexpr float SHORE = 590;
const V2 SUN{610, 468};

Col sky(V2 p) {
    const float up = clamp01((SHORE - p.y) / SHORE), near = length((p - SUN) * (1 / 900.f));
    Col c = ramp({{0, hex(0xff8a3a) * 0.62f}, {0.18f, hex(0xff5048) * 0.42f}, {0.45f, hex(0xb02a70) * 0.34f}, {1, hex(0x3a1658) * 0.5f}},
                 up + 0.10f * near);
    const V2 q{p.x / 430, p.y / 62 + 0.4f * noise({p.x / 300, 1}, 2)};
    // Clouds are lit from below, on the sun's side.
    const float here = cloud(q, 5, 3), below = cloud(q + V2{-0.05f, 0.22f}, 4, 3);
    const float mass = smooth(0.02f, 0.5f, here + 0.15f * up) * smooth(0.02f, 0.12f, up);
    c = mix(c, hex(0x5a1a50) * 0.30f + hex(0xff7a4a) * (0.85f * smooth(0.30f, -0.35f, below - 0.25f * here) * fall(near * 1.6f) + 0.05f),
            0.80f * mass);
    const float d = circle(p - SUN, 56);
    return c + hex(0xffe08a) * (1.3f * cover(d, 2) + 0.35f * halo(d, 34)) + hex(0xff8a3a) * (0.34f * halo(d, 210));
}

void palm(Image& picture, V2 foot, float tall, float lean, uint32_t seed, float soft, Col ink) {
    Image layer(picture.w, picture.h);
    const auto trunk = [&](float t) { return foot + V2{lean * t * t * tall, -t * tall}; };
    for (int i = 0; i < 40; ++i) {
        const float t = float(i) / 40;
        const V2 a = trunk(t), b = trunk(t + 1 / 40.f);
        const float wide = tall * mix(0.040f, 0.020f, t) * (i % 2 ? 1.f : 1.14f);
        layer.paint(around(a, wide + tall / 30), [&](V2 p) { return solid(ink) * cover(stroke(p, a, b, wide)); });
    }
    const V2 crown = trunk(1);
    for (int i = 0; i < 13; ++i) {  // each leaf is a bent rib with blades that hang from it
        const float start = -PI / 2 + (float(i) - 6) * 0.40f + 0.3f * (chance(i, 1, seed) - 0.5f),
                    reach = tall * mix(0.42f, 0.62f, chance(i, 2, seed));
        V2 at = crown, d{cosine(start), sine(start)};
        const int steps = 38;
        for (int k = 0; k < steps; ++k) {
            const float t = float(k) / steps;
            const V2 next = at + d * (reach / steps);
            d = d + V2{0, 0.055f + 0.075f * t};
            d = d * (1 / length(d));
            // Blades are longest near the trunk.
            const float blade = reach * 0.25f * smooth(-0.06f, 0.22f, t) * power(1 - t, 0.75f);
            for (const float side : {-1.f, 1.f}) {
                const V2 tip = at + (V2{-d.y * side, d.x * side} * 0.55f + d * 0.55f + V2{0, 0.55f}) * blade;
                layer.paint(around(at, blade * 1.3f + 6), [&](V2 p) {
                    return solid(ink) * cover(rod({p.x, p.y}, {at.x, at.y}, {tip.x, tip.y}, tall * 0.0055f, 0.3f));
                });
            }
            layer.paint(around(at, 12), [&](V2 p) { return solid(ink) * cover(stroke(p, at, next, tall * mix(0.011f, 0.003f, t))); });
            at = next;
        }
    }
    if (soft > 0.3f) layer.blur(soft);
    picture.put(layer, {0, 0});
}

// A kite of four cells, with bows on its tail.
void kite(Image& picture, V2 at, float side, float lean, int piece, Col ink) {
    for (int i = 0; i < 44; ++i) {
        const auto tail = [&](int k) {
            return at +
                   turn(V2{side * (1 + 0.4f * sine(float(k) * 0.36f) * float(k) / 44), side * (2 + float(k) * 0.11f)}, lean * (1 + float(k) / 30));
        };
        const V2 a = tail(i), b = tail(i + 1);
        picture.paint(around(a, 7), [&](V2 p) {
            return solid(i % 11 > 8 ? ink * 0.8f : hex(0xffe0b0) * 0.5f) * (0.85f * cover(stroke(p, a, b, i % 11 > 8 ? side * 0.22f : 1.2f)));
        });
    }
    drop_piece(picture, {piece, at, side, ink, lean, 0, 0.6f});
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    std::array<std::array<float, 1920>, 3> ridges;  // headlands, the far ones longer
    for (int i = 0; i < 3; ++i)
        for (int x = 0; x < 1920; ++x) {
            const float near = float(i) / 2, out = i == 1   ? smooth(900, 1920, float(x))
                                                   : i == 0 ? smooth(1500, 1000, std::fabs(float(x) - 1500) + 900) * 0.7f
                                                            : smooth(560, 0, float(x));
            ridges[size_t(i)][size_t(x)] = SHORE + 4 -
                                           out * mix(120, 230, near) * (0.8f + 0.45f * cloud({float(x) / (210 - 60 * near), float(i)}, 5, 30)) -
                                           (out > 0.1f ? near * 4 * noise({float(x) / 6, 2}, 50) : 0);
        }
    picture.paint({0, 0, 1920, SHORE}, [&](V2 p) {
        Col c = sky(p);
        for (int i = 0; i < 3; ++i) {
            const float near = float(i) / 2, ridge = ridges[size_t(i)][size_t(p.x)];
            const Col land =
                mix(hex(0xa83a5a) * 0.32f, hex(0x1c0a1c) * 0.6f, near) + hex(0xff9a5a) * (0.16f * (1 - near) * smooth(ridge, SHORE, p.y));
            c = mix(c, land, cover(ridge - p.y));
            if (i == 1) {  // a village of blocks on the slope
                const V2 g{p.x / 11, (p.y - ridge) / 11};
                const int gx = int(g.x), gy = int(g.y);
                if (p.y > ridge && gy < 5 && p.x > 1290 && chance(gx, gy, 61) > 0.55f) {
                    c = mix(c, hex(0xff9a6a) * (0.14f + 0.22f * smooth(0.5f, 0, fract(g.x))), 0.8f);
                    if (chance(gx, gy, 62) > 0.5f && std::fabs(fract(g.x) - 0.5f) < 0.17f && std::fabs(fract(g.y) - 0.5f) < 0.2f)
                        c = c + hex(0xffd070) * 0.55f;
                }
            }
        }
        return solid(c);
    });
    Image far = picture.scaled(960, 540);
    far.blur(1.5f);
    picture.paint({0, SHORE, 1920, 1080}, [&](V2 p) {
        const float down = p.y - SHORE, near = down / (1080 - SHORE);
        const float wave =
            noise({p.x / (30 + 210 * near), down / (1.6f + 17 * near)}, 8) + 0.5f * noise({p.x / (11 + 80 * near), down / (1 + 7 * near)}, 18);
        const Col seen = far.sample(V2{p.x + wave * (3 + 14 * near), std::max(SHORE - down * 0.9f - 3 + wave * (5 + 46 * near), 2.f)} * 0.5f);
        // The sun's path on the water.
        const float path = fall(std::fabs(p.x - SUN.x) / (30 + 130 * near)) * smooth(0.05f, 0.75f, wave + 0.12f);
        Col c = seen * mix(0.75f, 0.42f, near) + hex(0x2a1a4a) * (0.10f + 0.05f * wave) + hex(0xffa048) * (1.1f * path * mix(1, 0.35f, near));
        const float beach = 985 - 30 * sine((p.x - 260) / 560) + 7 * noise({p.x / 45, 3}, 9) - p.y;  // wet sand in front
        if (beach < 16) {
            const Col sand =
                mix(seen * 0.30f, hex(0x8a4a3a) * 0.12f, smooth(2, -60, beach)) + hex(0xff9a5a) * (0.015f * noise({p.x / 2, p.y / 2}, 5));
            c = mix(c, sand, cover(beach, 3)) + hex(0xffe0b8) * (0.38f * fall(std::fabs(beach - 4) / 3) + 0.16f * fall(std::fabs(beach - 13) / 1.6f));
        }
        return solid(c);
    });
    kite(picture, {1130, 190}, 27, 0.35f, 2, hex(0xff4a5a));
    kite(picture, {860, 120}, 17, 0.3f, 4, hex(0x2ac8d8));
    kite(picture, {1420, 150}, 14, 0.45f, 3, hex(0xffd04a));
    const Col ink = hex(0x1a0814) * 0.5f;
    palm(picture, {1650, 1010}, 470, -0.14f, 4, 0.4f, hex(0x2a0c1c) * 0.6f);
    palm(picture, {1800, 1110}, 800, -0.16f, 5, 1.2f, ink);
    palm(picture, {90, 1120}, 900, 0.16f, 8, 1.6f, ink);
    picture.bloom(0.5f, 80, 0.6f);
    develop(picture, {.exposure = 0.9f, .vignette = 0.45f});
    save(picture, argv[2]);
}
