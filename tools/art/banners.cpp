// Banners of player profiles. The player's card darkens their lower half, so the bright parts are in the upper half.
#include "pieces.h"

namespace {

constexpr int W = 1200, H = 400;

// ---- Storm Front: lightning inside a wall of cloud over dark land ----

struct Bolt {
    V2 a, b;
    float width;
};
void strike(std::vector<Bolt>& bolts, V2 from, V2 to, float width, int seed) {  // midpoints leave the straight line, some grow branches
    std::vector<V2> path{from, to};
    for (float spread = 0.16f; path.size() < 66; spread *= 0.94f) {
        std::vector<V2> finer{path[0]};
        for (size_t i = 1; i < path.size(); ++i) {
            const V2 d = path[i] - path[i - 1], middle = (path[i] + path[i - 1]) * 0.5f;
            finer.push_back(middle + V2{-d.y, d.x} * ((chance(int(i), int(path.size()), uint32_t(seed)) - 0.5f) * 2.2f * spread));
            finer.push_back(path[i]);
        }
        path = finer;
    }
    for (size_t i = 1; i < path.size(); ++i) {
        bolts.push_back({path[i - 1], path[i], width * (1 - 0.5f * float(i) / float(path.size()))});
        if (width > 1.2f && chance(int(i), 5, uint32_t(seed)) > 0.93f) {
            const V2 d = turn(path[i] - path[i - 1], chance(int(i), 6, uint32_t(seed)) > 0.5f ? 0.7f : -0.7f);
            strike(bolts, path[i],
                   path[i] + (d * (0.5f / std::max(length(d), 0.1f)) + (to - from) * (0.8f / length(to - from))) *
                                 (30 + 70 * chance(int(i), 7, uint32_t(seed))),
                   width * 0.36f, seed * 7 + int(i));
        }
    }
}
float puffs(V2 p) {  // round clouds with sharp creases between them: the absolute value of noise
    V2 q{p.x / 210, p.y / 125};
    float sum = 0, k = 0.55f;
    for (uint32_t i = 0; i < 5; ++i, k *= 0.45f) {
        sum += k * std::fabs(noise(q, 40 + i));
        q = V2{1.7f * q.x + 1.1f * q.y, 1.7f * q.y - 1.1f * q.x} + V2{3.3f, 1.7f};
    }
    return sum;
}
void storm(Image& picture) {
    const float ground = 330;
    const V2 source{780, 96};
    picture.paint(picture.all(), [&](V2 p) {
        const float up = 1 - p.y / ground, near = length((p - source) * (1 / 300.f));
        Col c = ramp({{0, hex(0x7a9aa8) * 0.55f}, {0.3f, hex(0x2c4460) * 0.6f}, {1, hex(0x0c1428)}}, up);
        const float here = puffs(p), e = 3;
        const V3 n = unit({(puffs(p - V2{e, 0}) - here) * 52 / e, (puffs(p - V2{0, e}) - here) * 52 / e, 1.1f});
        const float edge = 205 + 70 * noise({p.x / 160, 4}, 51) - 90 * here, thick = smooth(edge + 26, edge - 26, p.y);
        const float lit = clamp01(dot(n, LAMP)), inner = clamp01(dot(n, unit({(source.x - p.x) / 120, (source.y - p.y) / 120, 0.5f})));
        const Col flash =
            mix(hex(0xf0ecff), hex(0x6a4aff), smooth(0, 0.9f, near)) * (1.25f * fall(near * 2.1f) * (0.12f + inner * inner) * (0.35f + 1.3f * here));
        c = mix(c, mix(hex(0x0a1020), hex(0x6a86b0) * 0.55f, lit * lit * (0.35f + here)) + flash, thick);
        const float rain =
            noise({(p.x + p.y * 0.18f) / 2.2f, p.y / 90}, 21) * smooth(0.1f, 0.8f, noise({(p.x + p.y * 0.18f) / 150, 2}, 22)) * smooth(170, 300, p.y);
        c = c * (1 - 0.3f * clamp01(rain)) + hex(0x8ab0d8) * (0.08f * clamp01(rain));
        const float hill = ground - 12 - 26 * cloud({p.x / 210, 1}, 5, 31);
        return solid(mix(c, hex(0x05080f) + hex(0x4a3aa8) * (0.10f * fall(std::fabs(p.x - 800) / 160)), cover(hill - p.y)));
    });
    std::vector<Bolt> bolts;
    strike(bolts, {source.x - 10, source.y + 10}, {842, 338}, 3.2f, 8);
    strike(bolts, {600, 100}, {330, 190}, 1.25f, 32);
    for (const Bolt& b : bolts)
        picture.paint({std::min(b.a.x, b.b.x) - 16, std::min(b.a.y, b.b.y) - 16, std::max(b.a.x, b.b.x) + 16, std::max(b.a.y, b.b.y) + 16},
                      [&](V2 p) {
                          const float d = stroke(p, b.a, b.b, b.width);
                          return light(hex(0xf2eeff), 1.6f * cover(d)) + light(hex(0x8a6aff), 0.07f * b.width / 3 * halo(d, 4) * smooth(16, 8, d));
                      });
}

// ---- Clockwork: wheels of brass, one behind the other ----

void clockwork(Image& picture) {
    const Studio studio = even_light(hex(0xffe8c0) * 1.9f, hex(0x8a9ac8) * 0.5f, hex(0x5a2a1a) * 0.5f);
    picture.paint(picture.all(), [](V2 p) {
        return solid(mix(hex(0x3a1c0c), hex(0x0c0608), clamp01(length(V2{(p.x - 700) / 640, (p.y - 120) / 260}))) *
                     (0.4f + 0.15f * cloud(p * (1 / 90.f), 3, 5)));
    });
    const struct {
        V2 at;
        float r;
        int teeth;
        Col metal;
        float depth;
        int spokes;
    } wheels[] = {{{180, 90}, 150, 30, hex(0x6a3a1c), 0.28f, 6},  {{1010, 300}, 190, 38, hex(0x6a3a1c), 0.28f, 8},
                  {{560, 330}, 120, 24, hex(0x8a4a20), 0.40f, 5}, {{1090, 60}, 110, 22, hex(0x8a4a20), 0.42f, 5},
                  {{400, 110}, 112, 22, hex(0xc88a3a), 0.68f, 5}, {{750, 150}, 165, 33, hex(0xffb84a), 1.0f, 6},
                  {{950, 205}, 52, 11, hex(0xd8d0c8), 0.95f, 0},  {{566, 172}, 48, 10, hex(0xe08a5a), 0.95f, 0},
                  {{60, 300}, 96, 19, hex(0xb87a34), 0.7f, 5},    {{240, 330}, 100, 20, hex(0xd09a44), 0.82f, 5}};
    for (const auto& g : wheels) {
        const auto flat = [&](V2 p) {
            const V2 q = p - g.at;
            const float a = angle(q) / (2 * PI) * float(g.teeth), tooth = smooth(0.16f, 0.30f, std::fabs(fract(a) - 0.5f)), r = length(q);
            float d = r - g.r + g.r * 0.11f * (1 - tooth);
            if (g.spokes) {
                const float s = angle(turn(q, 0.3f)) / (2 * PI) * float(g.spokes), arm = std::fabs(fract(s) - 0.5f) * 2 * PI * r / float(g.spokes);
                d = std::max(d, std::min({g.r * 0.74f - r, r - g.r * 0.30f, arm - g.r * 0.085f}));
            }
            return std::max(d, g.r * 0.09f - r);
        };
        const auto height = [&](V2 p) {
            const float t = 1 - clamp01(-flat(p) / 7), r = length(p - g.at);
            return 7 * std::sqrt(1 - t * t) + 0.5f * sine(r * 1.1f) * smooth(8, 14, -flat(p)) + (std::fabs(r - g.r * 0.22f) < 2 ? -2.f : 0.f);
        };
        const float reach = g.r + 40;
        picture.paint(around(g.at, reach), [&](V2 p) { return Col{0, 0, 0, 1} * (0.62f * smooth(16, -10, flat(p - V2{9, 15}))); });
        picture.paint(around(g.at, reach), [&](V2 p) {
            const float d = flat(p);
            if (d > 1) return Col{0, 0, 0, 0};
            return solid(studio.lit(relief(height, p, 1), {0, 0, 1}, {g.metal, 0.7f, 0.75f, 0.05f}, 1, 1) * g.depth) * cover(d);
        });
    }
    drop_piece(picture, {2, {905, 62}, 17, hex(0x4ae0ff), 0.2f, 0, 1.6f});
}

// ---- Dragon's Hoard: a hill of coins and gems in a cave, one eye awake ----

float hill(float x) { return 300 - 150 * fall(power(std::fabs(x - 440) / 300, 2)) - 52 * fall(power(std::fabs(x - 1010) / 260, 2)); }
void sleeper(Image& picture) {  // a dragon with one eye open, its chin on the gold
    const V2 middle{930, 158}, eye_at = middle + V2{-8, -20};
    picture.paint({690, 0, 1200, 400}, [&](V2 p) {
        const V2 q = p - middle;
        const float skull = polygon(q, {{-198, 42},
                                        {-190, 14},
                                        {-164, 8},
                                        {-138, 22},
                                        {-84, 4},
                                        {-44, -26},
                                        {-12, -56},
                                        {40, -62},
                                        {84, -46},
                                        {108, -14},
                                        {112, 30},
                                        {84, 56},
                                        {20, 52},
                                        {-60, 60},
                                        {-130, 64},
                                        {-190, 64}}) -
                            7,
                    jaw = polygon(q, {{-178, 84}, {-60, 80}, {30, 70}, {100, 50}, {122, 84}, {76, 116}, {-20, 112}, {-130, 106}, {-172, 100}}) - 5,
                    neck = polygon(q, {{60, -20}, {120, -34}, {200, -22}, {290, -40}, {290, 260}, {40, 260}, {70, 90}}) - 8;
        float horns = 9e3f, spikes = 9e3f, frill = 9e3f, teeth = 9e3f;
        for (int i = 0; i < 2; ++i)
            for (int k = 0; k < 10; ++k) {
                const auto at = [&](float t) { return V2{50 + 24 * float(i) + 165 * t, -58 + 24 * float(i) - 62 * sine(t * 2.3f)}; };
                horns = std::min(horns, stroke(q, at(float(k) / 10), at(float(k + 1) / 10), 30 - 2.8f * float(k)));
            }
        for (int i = 0; i < 4; ++i) {
            const V2 on{158 + 38 * float(i), -26 - 3 * float(i)}, cheek{94 - 3 * float(i * i), -4 + 34 * float(i)};
            spikes = std::min(spikes, polygon(q - on, {{-18, 12}, {18, 12}, {26, -34}}) - 2);
            if (i < 3) frill = std::min(frill, polygon(q - cheek, {{-10, -18}, {-10, 18}, {82 - 10 * float(i), -16 + 14 * float(i)}}) - 4);
        }
        for (int i = 0; i < 7; ++i) {
            const V2 root{-186 + 30 * float(i), 66 - 0.9f * float(i)};
            teeth = std::min(teeth, polygon(q - root, {{-7, 0}, {7, 0}, {1, i % 3 ? 15.f : 24.f}}) - 1);
        }
        const float d = std::min({skull, jaw, neck, horns, spikes, frill, teeth});
        if (d > 2) return Col{0, 0, 0, 0};
        // Moonlight from above, and gold light from the hoard below.
        const float moon = clamp01(0.62f - q.x / 520 - q.y / 130), gold = smooth(20, 150, q.y);
        const auto red = [&](float strength, float edge) {  // skin, lighter along its upper edge
            return mix(hex(0x5a0c2c), hex(0xf0483a), moon) * (strength * (0.22f + 0.8f * moon)) + hex(0xff9a30) * (0.16f * gold) +
                   hex(0xffb070) * (0.5f * smooth(-6, 0, edge) * smooth(70, -40, q.y));
        };
        const V2 g{q.x / 21 + (int(whole((q.y + 400) / 14)) % 2 ? 0.5f : 0.f), (q.y + 400) / 14};
        const float scale = smooth(0.02f, 0.16f, std::fabs(length(V2{fract(g.x) - 0.5f, fract(g.y)}) - 0.62f));
        Col c = hex(0xffb04a) * (0.24f + 0.3f * moon);  // spikes
        if (neck < 0) c = red(0.30f + 0.30f * scale, neck) + hex(0xe0303a) * ((0.16f + 0.20f * scale) * smooth(130, -30, q.y) * smooth(60, 150, q.x));
        if (frill < 0)
            c = mix(hex(0x8a1c3a), hex(0xffa04a), smooth(90, 190, q.x)) * (0.20f + 0.5f * moon) + hex(0xffb070) * (0.35f * smooth(-4, 0, frill));
        if (horns < 0) c = mix(hex(0x6a4030), hex(0xffe0b0), clamp01(0.2f + moon)) * (0.50f + 0.09f * sine(q.x * 0.38f));
        if (jaw < 0) c = red(0.45f, jaw + 4) * mix(0.45f, 1, smooth(66, 92, q.y));
        if (teeth < 0) c = hex(0xfff0d0) * 0.75f;
        if (skull < 0) {
            const float seam = smooth(0, 3, std::fabs(fract((q.x + 0.4f * q.y) / 27) - 0.5f) * 27), plates = mix(seam, 1, smooth(-30, -34, skull));
            const float cheek = smooth(10, 60, q.x) * (1 - scale), socket = halo(length(V2{q.x + 8, 1.3f * (q.y + 20)}) - 26, 13);
            c = red((0.95f - 0.35f * cheek) * mix(0.72f, 1, plates) * (1 - 0.6f * socket), skull);
            c = c * (1 - 0.85f * cover(circle({(q.x + 180) * 0.8f, q.y - 30}, 7), 3));  // nostril
            c = mix(c, red(1.25f, -9), cover(stroke(q, {-62, -14}, {28, -52}, 13), 3));    // a heavy brow
        }
        const V2 e = turn(p - eye_at, 0.16f);
        const float eye = std::max(length(e - V2{0, 21}) - 36, length(e + V2{0, 21}) - 36);
        c = mix(c, hex(0x14040a), cover(eye - 4, 2));
        if (eye < 0)
            c = std::fabs(e.x + 1) < 3.4f * (1 - std::fabs(e.y) / 20) ? hex(0x0c0206) : mix(hex(0xffe04a), hex(0xff6a1a), length(e) / 30) * 1.5f;
        return solid(c) * cover(d, 2);
    });
    picture.paint(around(eye_at, 120), [&](V2 p) { return light(hex(0xff9a2a), 0.20f * halo(length(p - eye_at) - 20, 20)); });
}

void treasure(Image& picture) {  // coins, the near ones last, and some gems
    Random random{11};
    for (int i = 0; i < 1700; ++i) {
        const float near = float(i) / 1700, x = random(-20, 1220), top = hill(x), y = top + near * (420 - top) + random(-4, 4),
                    r = mix(8, 21, near) * random(0.85f, 1.1f), tilt = random(0.42f, 0.85f), lean = random(-0.5f, 0.5f);
        const float shine = power(random(), 5), kind = random();
        const Col metal = kind < 0.08f ? hex(0xd8e4f4) : mix(hex(0xffb824), hex(0xe0861c), random());
        if (kind > 0.975f) {  // a gem of square cells instead of a coin
            const Col ink = kind > 0.992f ? hex(0xff2a6a) : kind > 0.983f ? hex(0x2ad0ff) : hex(0x3aff8a);
            picture.paint(around({x, y - r}, r * 4.5f), [&](V2 p) {
                const V2 q = turn(p - V2{x, y - r}, lean);
                const float d = box(q, {r * 0.9f, r * 0.9f}, 3);
                const float cut = box(q, {r * 0.45f, r * 0.45f});
                return light(ink, 0.20f * halo(d, r * 0.6f) * (1 - cover(d))) +
                       solid(ink * (cut < 0 ? 0.95f : flank(q, 1.5f, 0.65f, 0.35f, 0.65f))) * cover(d);
            });
            continue;
        }
        picture.paint(around({x, y}, r + 4), [&](V2 p) {
            const V2 q = turn(p - V2{x, y}, lean), face{q.x, q.y / tilt}, under{q.x, (q.y - r * 0.17f) / tilt};
            const float d = (length(face) - r) * tilt, low = (length(under) - r) * tilt;
            const float lit =
                0.30f + 0.50f * clamp01(0.5f - q.x / r * 0.4f) + 1.8f * shine * smooth(0.7f, 0, length(face - V2{-r * 0.3f, -r * 0.3f}) / r);
            const float rim = smooth(0.72f, 0.80f, length(face) / r);
            const float mark = std::fabs(box(face, {r * 0.30f, r * 0.30f})) < r * 0.09f ? 0.55f : 1.f;
            const Col edge = metal * (0.16f + 0.12f * smooth(-r, r, -q.x));
            return mix(solid(edge) * cover(low), solid(metal * (lit * (0.80f + 0.35f * rim) * mark * mix(0.75f, 1, near))), cover(d));
        });
    }
}

void hoard(Image& picture) {
    picture.paint(picture.all(), [&](V2 p) {
        const float rock = cloud(p * (1 / 75.f), 5, 4), ray = fall(std::fabs(p.x - 620 + (p.y - 60) * 0.4f) / 150) * smooth(380, 0, p.y);
        return solid(mix(hex(0x1c0a14), hex(0x4a2a2a), 0.4f + 0.5f * rock) * (0.22f + 0.5f * ray) +
                     hex(0xffb04a) * (0.10f * halo(hill(p.x) - p.y, 70) + 0.06f * ray));
    });
    sleeper(picture);
    treasure(picture);
}

// ---- Trees, for the woods ----

void trunk(Image& picture, float x, float foot, float wide, Col ink, float lean, Col lit, uint32_t seed) {
    picture.paint({x - wide * 2 - std::fabs(lean) * foot, 0, x + wide * 2 + std::fabs(lean) * foot, foot}, [&](V2 p) {
        const float up = (foot - p.y) / foot, middle = x + lean * (foot - p.y) + wide * 0.25f * noise({p.y / 90, 1}, seed),
                    half = wide * (0.5f + 0.35f * fall(up * 14)) * (1 - 0.35f * up), off = (p.x - middle) / half;
        const float bark = noise({off * 4, p.y / 26}, seed + 1);
        return solid(mix(ink, lit, clamp01(0.15f - off * 0.85f) * (0.7f + 0.5f * bark))) * cover((std::fabs(off) - 1) * half);
    });
}

// ---- Autumn Woods ----

void autumn(Image& picture) {
    const V2 sun{760, 120};
    picture.paint(picture.all(), [&](V2 p) {
        const float near = length(V2{(p.x - sun.x) / 420, (p.y - sun.y) / 230}), haze = cloud({p.x / 170, p.y / 90}, 5, 3);
        // More tree trunks in the haze far away.
        const float stems = smooth(0.10f, 0.28f, noise({p.x / 13 + 0.6f * noise({p.y / 120, 4}, 6), 1}, 21));
        const Col far = mix(hex(0xffd080) * 0.95f, hex(0xb84a1c) * 0.48f, smooth(0, 1.25f, near + 0.25f * haze));
        return solid(mix(far, hex(0x7a2c14) * 0.42f, 0.55f * stems * smooth(0.25f, 0.9f, near)) + hex(0xffa850) * (0.20f * halo(262 - p.y, 45)));
    });
    Random random{7};
    for (int row = 0; row < 4; ++row) {
        const float near = float(row) / 3, foot = mix(268, 392, near);
        const Col air = hex(0xe08a3a) * 0.5f, ink = mix(air, hex(0x1c0a08), 0.30f + 0.7f * near);
        picture.paint({0, foot - 40, W, H}, [&](V2 p) {
            const float top = foot - 12 - 15 * cloud({p.x / 150, float(row)}, 4, 9);
            return solid(mix(mix(air, hex(0xb8481c) * 0.45f, 0.4f + 0.6f * near), hex(0x3a1408) * 0.5f, smooth(top, top + 80, p.y)) *
                             (0.9f + 0.4f * noise({p.x * 0.1f, p.y * 0.3f}, 5)) +
                         hex(0xffa850) * ((1 - near) * 0.28f * halo(p.y - top, 26) * fall(std::fabs(p.x - sun.x) / 420))) *
                   cover(top - p.y, mix(16, 2, near));
        });
        for (int i = 0; i < 13 - row * 3; ++i) {
            const float x = random(-20, 1220);
            if (std::fabs(x - sun.x) < 40 + 95 * near) continue;
            trunk(picture, x, foot, mix(9, 46, near), ink, random(-0.07f, 0.07f),
                  mix(ink, hex(0xffb060), x > sun.x ? 0.55f * (1 - 0.4f * near) : 0.10f), uint32_t(i + row * 20));
        }
        const int leaves = 900 + row * 900;
        for (int i = 0; i < leaves; ++i) {  // crowns of square leaves, and some on their way down
            const float x = random(-10, 1210), bunch = noise({x / mix(45, 110, near), float(row) * 3}, 14),
                        y = i % 40 == 0 ? random(0, 390) : random() * random() * mix(150, 120, near) + 40 * bunch - 16,
                        side = mix(3.0f, 9, near) * random(0.6f, 1.2f), lean = random(0, 3);
            if (i % 40 && bunch < -0.25f - 0.2f * near) continue;
            const float hue = random(), lit = fall(length(V2{(x - sun.x) / 330, (y - sun.y) / 190}));
            const Col ink2 = (hue < 0.3f ? hex(0xffc03a) : hue < 0.7f ? hex(0xf0741c) : hex(0xc8321c)) * (mix(0.62f, 0.26f, near) + 0.55f * lit);
            picture.paint(around({x, y}, side * 1.5f), [&](V2 p) {
                return solid(ink2) * cover(box(turn(p - V2{x, y}, lean), {side / 2, side / 2}, side * 0.2f));
            });
        }
    }
    picture.paint(picture.all(), [&](V2 p) {
        const V2 q = p - sun;
        const float a = angle(q), ray = smooth(0.0f, 0.7f, noise({a * 7, 2}, 17) + 0.35f * noise({a * 19, 3}, 18)) * fall(length(q) / 260);
        return light(hex(0xffc878), 0.30f * ray + 0.35f * halo(length(q), 60));
    });
}

// ---- Desert Dusk ----

void desert(Image& picture) {
    const V2 sun{820, 205};
    picture.paint(picture.all(), [&](V2 p) {
        const float up = 1 - p.y / 265, streak = cloud({p.x / 260, p.y / 17}, 4, 3);
        Col c = ramp({{0, hex(0xffa04a) * 0.85f}, {0.3f, hex(0xf0527a) * 0.55f}, {0.65f, hex(0x6a2a98) * 0.42f}, {1, hex(0x1c1450) * 0.6f}}, up);
        c = c + hex(0xff9a7a) * (0.25f * smooth(0.1f, 0.5f, streak) * smooth(0.95f, 0.3f, up));
        const V2 g{p.x / 19, p.y / 19};
        const int x = int(g.x), y = int(g.y);
        const V2 star{fract(g.x) - 0.2f - 0.6f * chance(x, y, 5), fract(g.y) - 0.2f - 0.6f * chance(x, y, 6)};
        if (chance(x, y, 4) > 0.55f && up > 0.5f)
            c = c + hex(0xffe8ff) * (1.1f * power(chance(x, y, 7), 3) * smooth(0.5f, 1, up) * halo(length(star) * 19, 0.9f));
        return solid(c + hex(0xffe090) * (1.3f * cover(circle(p - sun, 46), 2) + 0.35f * halo(circle(p - sun, 46), 45)));
    });
    for (int i = 0; i < 5; ++i) {  // far table mountains, then dunes with sharp crests
        const float near = float(i) / 4;
        const auto crest = [&](float x) {
            if (i == 0) {
                const float at = x / 130, step = chance(int(whole(at)), 3, 8);
                return 252 - (step > 0.45f ? 62 * step * smooth(0, 0.16f, std::min(fract(at), 1 - fract(at))) : 3.f) - 3 * noise({x / 9, 1}, 5);
            }
            const float wide = 240 + 110 * near, at = x / wide + 0.37f * float(i * 5), n = whole(at), f = fract(at),
                        tall = mix(22, 74, near) * (0.6f + 0.6f * chance(int(n), i, 6));
            return mix(258, 398, near) - (f < 0.68f ? tall * smooth(0, 0.68f, f) : tall * smooth(1, 0.68f, f));
        };
        picture.paint({0, 150, W, H}, [&](V2 p) {
            // The crest winds down toward the front.
            const float top = crest(p.x), ridge = p.x - 0.9f * (p.y - top) - 9 * sine((p.y - top) / 17);
            const float slope = crest(ridge + 3) - crest(ridge - 3), ripple = i ? noise({p.x / 40 + p.y / 9, p.y / 3.2f}, 12) : 0;
            if (p.y < top - 1) return Col{0, 0, 0, 0};
            const bool lee = slope > 0.4f;  // the side away from the sun
            const Col ink = i == 0
                                ? hex(0x7a2a5a) * 0.42f
                                : mix(lee ? hex(0x5a1c5a) * 0.34f : hex(0xff8a4a) * 0.62f, lee ? hex(0x1c0a30) * 0.6f : hex(0xa8405a) * 0.35f, near);
            return solid(ink * (1 + 0.10f * ripple) * mix(1.1f, 0.55f, smooth(top, top + 110, p.y)) +
                         hex(0xffd090) * (0.30f * fall((p.y - top) / 1.6f) * (i ? 1.f : 0.3f))) *
                   cover(top - p.y);
        });
    }
    for (int i = 0; i < 5; ++i) {  // a caravan of blocks on the crest
        const V2 at{505 + 34 * float(i), 303 - 5.f * float(i) + 2.0f * float(i * i) * 0.3f};
        picture.paint(around(at, 22), [&](V2 p) {
            const V2 q = p - at;
            const float d = std::min({box(q, {8, 5}, 2), box(q - V2{-1, -6}, {3, 4}, 1), box(q - V2{10, -7}, {3, 3}, 1),
                                      stroke(q, {7, -1}, {10, -6}, 2.6f), box({std::fabs(q.x) - 6, q.y - 9}, {1, 6})});
            return solid(hex(0x14060f)) * cover(d);
        });
    }
    drop_piece(picture, {2, {330, 60}, 12, hex(0xffc04a), 0.45f, 3});
    drop_piece(picture, {3, {1040, 46}, 9, hex(0xff6aa8), 0.45f, 3});
}

// ---- Rainforest ----

void frond(Image& picture, V2 at, float lean, float reach, Col ink, float soft) {  // a banana leaf, torn along some of its ribs
    picture.paint(around(at, reach * 1.1f), [&](V2 p) {
        const V2 q = turn(p - at, -lean) * (1 / reach);  // coordinates along the leaf
        if (q.x < 0 || q.x > 1) return Col{0, 0, 0, 0};
        const float off = q.y - 0.22f * q.x * q.x, side = std::fabs(off), half = 0.62f * power(q.x, 0.65f) * power(1 - q.x, 0.8f) + 0.008f,
                    rib = q.x * 9 - side * 6, between = 0.5f - std::fabs(fract(rib) - 0.5f), out = side / half;
        const bool torn = chance(int(whole(rib + 0.5f)) + 9, int(at.x) + (off < 0 ? 1 : 0), 3) > 0.45f;
        const float tear = torn ? 0.45f * (out - 0.35f) - between : -1, d = std::max(side - half, tear / 11) * reach;
        const float fold = off < 0 ? 1.25f : 0.80f, vein = halo(side * reach, 1.8f) + 0.30f * halo(between * reach / 11, 1.2f);
        return solid(ink * (fold * mix(0.65f, 1.15f, q.x) + 0.25f * between + 0.6f * vein + 0.5f * halo(-d, 1.5f))) * cover(d, soft);
    });
}
void jungle(Image& picture) {
    const V2 sun{610, 70};
    picture.paint(picture.all(), [&](V2 p) {
        const float near = length(V2{(p.x - sun.x) / 400, (p.y - sun.y) / 240}), mist = cloud({p.x / 150, p.y / 70}, 5, 3);
        return solid(mix(hex(0xe0ffa0) * 0.70f, hex(0x0a4a3a) * 0.45f, smooth(0, 1.15f, near + 0.25f * mist)));
    });
    picture.paint({480, 60, 900, 400}, [](V2 p) {  // a cliff in the haze, built of blocks, lower where the water has cut it
        const float at = (p.x - 668) / 34, step = whole(std::fabs(at)),
                    top = 138 - 16 * std::min(step, 3.f) + 20 * std::max(step - 3, 0.f) * chance(int(whole(at)), 2, 7);
        const float in = std::min(fract(at), 1 - fract(at)), seam = std::min(in * 34, std::fabs(fract((p.y - top) / 34 + 0.5f) - 0.5f) * 34);
        const Col rock = hex(0x7aa86a) * (0.42f + 0.16f * halo(p.y - top, 5) - 0.08f * smooth(2.5f, 0, seam));
        return solid(rock) * (cover(top - p.y) * smooth(400, 180, p.y) * smooth(210, 120, std::fabs(p.x - 668)) * 0.8f);
    });
    picture.paint({560, 120, 760, 400}, [](V2 p) {  // a waterfall between the rocks
        const float wide = 17 + (p.y - 130) * 0.07f, off = p.x - 668, thread = 0.6f + 0.5f * noise({off / 3, p.y / 60}, 6);
        return solid(hex(0xd8fff0) * (0.60f * thread)) * (0.85f * smooth(wide, wide * 0.5f, std::fabs(off)) * smooth(120, 150, p.y));
    });
    Random random{19};
    for (int row = 0; row < 4; ++row) {
        const float near = float(row) / 3;
        const Col ink = mix(hex(0x3a9a5a) * 0.42f, hex(0x020c0a), 0.15f + 0.85f * near);
        for (int i = 0; i < 10 - 2 * row; ++i) {
            const float x = random(-20, 1220);
            if (std::fabs(x - 640) < 60 + 90 * near) continue;
            trunk(picture, x, 400, mix(10, 44, near), ink, random(-0.05f, 0.05f), mix(ink, hex(0xb8ff8a), x > sun.x ? 0.30f : 0.06f),
                  uint32_t(i + row * 30));
        }
        for (int i = 0; i < 34; ++i) {
            const float x = random(0, 1200), out = std::fabs(x - 640) / 600, top = i % 2 ? 1 : 0;
            const V2 at{x, top ? random(-30, 30) + 30 * near * out : random(350, 420) - 60 * out * near};
            if (near > 0.5f && out < 0.42f) continue;
            const float lean = top ? random(0.4f, PI - 0.4f) : -random(0.4f, PI - 0.4f),
                        lit = fall(length(V2{(x - sun.x) / 330, (at.y - sun.y) / 260}));
            frond(picture, at, lean, mix(50, 170, near) * random(0.7f, 1.1f),
                  mix(hex(0x2a9a4a) * 0.45f, hex(0x0e5a3a) * 0.42f, near) * (0.7f + 1.2f * lit), 1 + near);
        }
    }
    picture.paint(picture.all(), [&](V2 p) {
        const V2 q = p - sun;
        const float a = angle(q), ray = smooth(0.05f, 0.7f, noise({a * 8, 2}, 27) + 0.35f * noise({a * 21, 3}, 28)) * fall(length(q) / 210);
        return light(hex(0xd0ff8a), 0.26f * ray);
    });
    drop_piece(picture, {4, {420, 84}, 15, hex(0xff5a8a), 0.3f, 0});  // a flower of four
    drop_piece(picture, {0, {860, 130}, 11, hex(0xffb03a), 0.3f, 0});
}

// ---- Candy Land ----

void candy(Image& picture) {
    picture.paint(picture.all(), [](V2 p) {
        const float up = 1 - p.y / 300, a = (angle(p - V2{600, 330}) / PI) * 12;
        return solid(ramp({{0, hex(0xffd0e8) * 0.80f}, {0.5f, hex(0xff8ac8) * 0.62f}, {1, hex(0x8a5aff) * 0.50f}}, up) *
                     ((int(whole(a)) & 1) ? 1.07f : 0.97f));
    });
    const auto puff = [&](V2 at, float size) {
        picture.paint(around(at, size * 2.4f), [&](V2 p) {
            const V2 q = (p - at) * (1 / size);
            const float d =
                std::max(std::min({circle(q - V2{-0.95f, 0.1f}, 0.5f), circle(q - V2{-0.1f, -0.2f}, 0.72f), circle(q - V2{0.8f, 0.05f}, 0.58f)}),
                         q.y - 0.5f) *
                size;
            return solid(mix(hex(0xffffff), hex(0xffb0d8), smooth(-0.6f, 0.5f, q.y)) * 0.82f) * cover(d, 2);
        });
    };
    puff({230, 86}, 44), puff({960, 66}, 52), puff({560, 46}, 30);
    for (int i = 0; i < 4; ++i) {  // hills of cream with sprinkles
        const float near = float(i) / 3;
        const Col creams[] = {hex(0xb8a0ff), hex(0x8ae8e0), hex(0xffb8d8), hex(0xfff0d0)};
        const auto top = [&](float x) {
            const float at = x / (260 + 60 * near) + 0.41f * float(i * 2), f = (fract(at) - 0.5f) * 2;
            return mix(262, 372, near) -
                   mix(60, 74, near) * std::sqrt(std::max(1 - f * f * 0.9f, 0.f)) * (0.6f + 0.5f * chance(int(whole(at)), i, 5));
        };
        if (i < 3)
            for (int k = 0; k < 5; ++k) {  // lollies and canes behind each hill
                const float x = 70 + 250 * float(k) + 90 * chance(k, i, 7), size = mix(18, 40, near) * (0.8f + 0.4f * chance(k, i, 8)),
                            y = top(x) - size * 1.7f;
                const Col ink = k % 3 == 0 ? hex(0xff3a6a) : k % 3 == 1 ? hex(0x2ab8e8) : hex(0xffa82a);
                picture.paint({x - size * 1.5f, y - size * 1.5f, x + size * 1.5f, top(x) + 30}, [&](V2 p) {
                    const V2 q{p.x - x, p.y - y};
                    const float r = length(q) / size, stick = std::max(std::fabs(q.x) - size * 0.08f, -q.y),
                                swirl = fract(angle(q) / (2 * PI) * 4 + r * 1.5f);
                    Col c = solid(hex(0xffffff) * 0.75f) * cover(stick);
                    const Col face = mix(swirl < 0.5f ? ink : hex(0xffffff), hex(0xffffff),
                                         0.55f * smooth(0.34f, 0.1f, length(V2{q.x / size + 0.4f, q.y / size + 0.45f}))) *
                                     mix(0.92f, 0.5f, smooth(-0.4f, 1, (q.x + q.y) / size));
                    return mix(c, solid(face), cover((r - 1) * size));
                });
            }
        picture.paint({0, 130, W, H}, [&](V2 p) {
            const float edge = top(p.x), down = p.y - edge;
            if (down < -1) return Col{0, 0, 0, 0};
            Col c = creams[i] * mix(0.86f, 0.42f, smooth(0, 120, down)) + hex(0xffffff) * (0.12f * fall(down / 6));
            const V2 g{p.x / 21, p.y / 17};
            const uint32_t h = hash(int(g.x), int(g.y), 30 + uint32_t(i));
            const V2 off = turn(V2{(fract(g.x) - 0.5f) * 21, (fract(g.y) - 0.5f) * 17}, float(h & 255) / 40);
            if (h % 3 == 0 && down > 9 && box(off, {4.6f, 1.7f}, 1.7f) < 0)
                c = (h & 4096 ? hex(0xff3a8a) : h & 8192 ? hex(0x2ab0ff) : hex(0xffc02a)) * 0.85f;
            return solid(c) * cover(-down);
        });
    }
    drop_piece(picture, {2, {700, 92}, 26, hex(0xff5aa8), 0.25f, 0, 0.5f});  // jelly pieces
    drop_piece(picture, {4, {395, 70}, 20, hex(0x3ac8ff), -0.3f, 0, 0.5f});
    drop_piece(picture, {0, {1085, 130}, 20, hex(0xffb82a), 0.2f, 0, 0.5f});
}

// ---- Balloon Festival ----

void balloon(Image& picture, V2 at, float size, uint32_t seed, float air) {
    static const Col INKS[] = {hex(0xff3a5a), hex(0xffb02a), hex(0x2ab8ff), hex(0x8a4aff), hex(0x2ad88a), hex(0xff6ab8), hex(0xfff0d8)};
    const Col a = INKS[seed % 7], b = INKS[(seed / 7) % 7 == seed % 7 ? 6 : (seed / 7) % 7];
    picture.paint({at.x - size * 1.5f, at.y - size * 1.4f, at.x + size * 1.5f, at.y + size * 2.3f}, [&](V2 p) {
        const V2 q = (p - at) * (1 / size);
        const float wide = q.y < 0 ? std::sqrt(std::max(1 - q.y * q.y, 0.f)) : std::max(1 - 0.62f * smooth(0, 1.45f, q.y) - 0.12f * q.y, 0.f),
                    d = std::max((std::fabs(q.x) - wide) * 0.8f, q.y - 1.35f) * size;
        const float around_it = std::clamp(q.x / std::max(wide, 0.05f), -1.f, 1.f),
                    longitude = angle({std::sqrt(1 - around_it * around_it), around_it}) / PI * 10;
        const V2 g{longitude, q.y * 4.2f};  // squares sewn together
        const bool even = (int(whole(g.x)) + (seed % 3 ? int(whole(g.y)) : 0)) % 2 == 0;
        const float lit = clamp01(0.85f - 0.55f * q.x - 0.35f * q.y), burner = 0.55f * fall(length(V2{q.x, q.y - 1.1f}) * 1.7f);
        Col c = (even ? a : b) * (0.22f + 0.70f * lit * lit) * (0.9f + 0.12f * smooth(0.5f, 0, std::fabs(fract(g.x) - 0.5f))) +
                hex(0xffa040) * burner * 0.8f;
        c = mix(c, hex(0xffb0a0) * 0.6f, air);
        Col out = solid(c) * cover(d);
        const float ropes = std::max(std::min(std::fabs(std::fabs(q.x) - 0.30f + 0.16f * (q.y - 1.3f)), std::fabs(q.x) * 9) * size - 0.5f,
                                     std::max(1.3f - q.y, q.y - 1.72f) * size);
        out = mix(out, solid(mix(hex(0x2a1410), hex(0xffb0a0) * 0.6f, air)),
                  std::max(cover(ropes) * 0.8f, cover(box(q - V2{0, 1.83f}, {0.18f, 0.13f}, 0.03f) * size)));
        return out;
    });
}
void balloons(Image& picture) {
    const V2 sun{300, 215};
    picture.paint(picture.all(), [&](V2 p) {
        const float up = 1 - p.y / 330, streak = cloud({p.x / 240, p.y / 36}, 5, 3);
        Col c = ramp({{0, hex(0xffc88a) * 0.85f}, {0.35f, hex(0xff9a8a) * 0.62f}, {0.7f, hex(0x8a8ae0) * 0.48f}, {1, hex(0x3a5ab8) * 0.5f}}, up) +
                hex(0xfff0e0) * (0.28f * smooth(0.0f, 0.5f, streak));
        c = c + hex(0xfff0b0) * (1.0f * cover(circle(p - sun, 30), 2) + 0.40f * halo(circle(p - sun, 30), 55));
        for (int i = 0; i < 3; ++i) {
            const float top = 300 + 28 * float(i) - (36 - 6 * float(i)) * cloud({p.x / (190 - 30 * float(i)) + 4 * float(i), 1}, 5, 8) - 14;
            c = mix(c, mix(hex(0xd89ab0) * 0.5f, hex(0x3a2a5a) * 0.45f, float(i) / 2) + hex(0xffc0a0) * (0.10f * smooth(top, top + 50, p.y)),
                    cover(top - p.y));
        }
        return solid(c);
    });
    Random random{25};
    for (int i = 0; i < 17; ++i) {
        const float near = power(float(i) / 16, 2);
        balloon(picture, {fract(0.07f + 0.381966f * float(i)) * 1180 + 10, mix(190, 120, near) + random(-90, 70) * (1 - 0.5f * near)},
                mix(9, 62, near), hash(i, 3, 5), 0.62f * (1 - near));
    }
}

}  // namespace

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    const struct {
        const char* name;
        void (*draw)(Image&);
    } banners[] = {{"storm", storm},   {"clockwork", clockwork}, {"hoard", hoard}, {"autumn", autumn},
                   {"desert", desert}, {"jungle", jungle},       {"candy", candy}, {"balloons", balloons}};
    Image picture(W, H);
    for (const auto& b : banners)
        if (name == b.name) b.draw(picture);
    picture.bloom(0.5f, 50, 0.7f);
    develop(picture, {.exposure = 1.1f, .vignette = 0.35f});
    save(picture, argv[2]);
}
