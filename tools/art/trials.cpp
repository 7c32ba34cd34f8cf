// Slides of the star trials: four before them, five after. One small figure of blocks walks through all of them.
#include "pieces.h"
#include "stars.h"

namespace {

constexpr int W = 1376, H = 768;
const Col GOLD = hex(0xffd07a), PALE = hex(0xc8d8ff);

void night(Image& picture, Col low, Col high, float stars, uint32_t seed) {
    picture.paint(picture.all(), [&](V2 p) {
        const float up = 1 - p.y / H, way = fall(power(std::fabs(p.y - 210 + (p.x - 688) * 0.22f + 50 * noise({p.x / 220, 1}, seed)) / 120, 2));
        return solid(mix(low, high, smooth(0, 0.8f, up)) +
                     hex(0x7a8aff) * (0.13f * stars * way * clamp01(0.5f + cloud({p.x / 170, p.y / 120}, 5, seed + 2))));
    });
    Random random{seed};
    for (int i = 0; i < int(1100 * stars); ++i) {
        const V2 at{random(0, W), random(0, 0.8f * H)};
        const float size = power(random(), 9);
        picture.paint(around(at, 4 + 34 * size), [&](V2 p) {
            const V2 q = p - at;
            const float rays =
                size > 0.5f ? fall(std::fabs(q.x) * 1.6f + std::fabs(q.y) / (5 * size)) + fall(std::fabs(q.y) * 1.6f + std::fabs(q.x) / (5 * size))
                            : 0;
            return light(PALE, (0.12f + size) * halo(length(q), 0.7f + size) + 0.7f * size * rays);
        });
    }
}

float hill(float x, float near, uint32_t seed) {  // in steps, as everything here
    const float side = mix(9, 26, near), at = (whole(x / side) + 0.5f) * side;
    return whole((mix(560, 690, near) - mix(120, 90, near) * cloud({at / mix(210, 330, near), near * 7}, 4, seed) -
                  50 * near * std::fabs(at - 688) / 688) /
                 side) *
           side;
}
void land(Image& picture, Col far, Col close, Col rim, uint32_t seed) {
    for (int i = 0; i < 3; ++i) {
        const float near = float(i) / 2, side = mix(9, 26, near);
        picture.paint({0, 300, W, H}, [&](V2 p) {
            const float top = hill(p.x, near, seed), down = p.y - top;
            if (down < 0) return Col{0, 0, 0, 0};
            const float seam = std::min({fract(p.x / side), 1 - fract(p.x / side), fract(down / side), 1 - fract(down / side)}) * side;
            const Col body = mix(far, close, near) * (0.75f + 0.4f * chance(int(p.x / side), int(down / side), seed + uint32_t(i))) *
                             mix(0.65f, 1, smooth(0.3f, 1.3f, seam));
            return solid(body + rim * (mix(0.35f, 0.7f, near) * fall(down / mix(1.2f, 2.6f, near))));
        });
    }
}

void figure(Image& picture, V2 foot, float size, float facing, Col rim, bool arms = false) {
    size *= 1.7f;
    picture.paint(around(foot - V2{0, size}, size * 2.2f), [&](V2 p) {
        const V2 q{(p.x - foot.x) / size * facing, (p.y - foot.y) / size};
        const auto body = [&](V2 a) {
            float d = std::min({box(a - V2{0.02f, -1.55f}, {0.25f, 0.24f}, 0.05f), box(a - V2{0, -0.95f}, {0.27f, 0.34f}, 0.05f),
                                box(a - V2{-0.14f, -0.30f}, {0.11f, 0.32f}, 0.02f), box(a - V2{0.15f, -0.30f}, {0.11f, 0.32f}, 0.02f)});
            d = std::min(d, polygon(a, std::array<V2, 4>{{{-0.10f, -1.26f}, {-0.26f, -1.24f}, {-0.78f, -0.30f}, {-0.30f, -0.36f}}}));  // a short cape
            return arms ? std::min(d, stroke({std::fabs(a.x), a.y}, {0.28f, -1.15f}, {0.52f, -1.75f}, 0.15f))
                        : std::min(d, stroke(a, {0.2f, -1.15f}, {0.34f, -0.72f}, 0.15f));
        };
        const float d = body(q) * size, lit = clamp01((body(q - V2{0.05f, 0.07f}) - body(q)) * 9);
        const Col cloth = q.y < -1.30f   ? hex(0xffe0b8) * (std::fabs(q.y + 1.56f) < 0.055f && q.x > 0.02f ? 0.05f : 0.55f)
                          : q.x < -0.26f ? hex(0xe8304a) * 0.60f
                          : q.y < -0.60f ? hex(0x3a6ae0) * 0.42f
                                         : hex(0x2a2a5a) * 0.45f;
        return light(rim, 0.10f * halo(d, 16) * (1 - cover(d))) + solid(cloth + rim * (0.6f * lit * smooth(-0.10f * size, 0, d))) * cover(d);
    });
}

void constellation(Image& picture, int sign, V2 at, float size, float strength, Col ink) {
    const auto& path = FIGURES[size_t(sign)];
    picture.paint(around(at, size * 1.4f), [&](V2 p) {
        const V2 q = (p - at) * (1 / size);
        float threads = 9, shine = 0;
        for (size_t i = 1; i < path.size(); ++i) threads = std::min(threads, stroke(q, path[i - 1], path[i], 0));
        for (const V2 s : path) shine += halo(length(q - s) * size, 2.6f);
        return light(ink, strength * (0.30f * cover(threads * size - 0.5f) + 1.3f * shine));
    });
}

void ring(Image& picture, V2 middle, float radius, float strength, float broken) {  // the gods' wheel
    picture.paint(around(middle, radius * 1.5f), [&](V2 p) {
        const V2 q = p - middle;
        const float a = angle(q) / (2 * PI) * 12 + 12.3f, r = length(q) + broken * 60 * (chance(int(a * 2), 1, 5) - 0.3f);
        if (broken > 0 && chance(int(a * 2), 2, 5) < broken * 0.45f) return Col{0, 0, 0, 0};
        const auto line = [&](float at, float width) { return cover(std::fabs(r - at) - width, 1.4f) + 0.22f * halo(std::fabs(r - at) - width, 8); };
        const float cells = std::fabs(fract(a * 8) - 0.5f);
        const float band = r > radius * 0.90f && r < radius * 0.98f ? 0.30f * cover((cells - 0.40f) * 20) : 0;
        return light(GOLD, strength * (line(radius, 1.8f) + 0.7f * line(radius * 0.88f, 1.1f) + band));
    });
}

void meteors(Image& picture, int count, uint32_t seed, float lean, float up = 1) {
    static const Col INKS[] = {hex(0xff8a4a), hex(0x6ab8ff), hex(0xffd04a), hex(0xb06aff), hex(0x5affb0)};
    for (int i = 0; i < count; ++i) {
        const float near = power(chance(i, 1, seed), 2);
        drop_piece(picture, {int(hash(i, 2, seed) % 7),
                             {W * chance(i, 3, seed), (60 + 430 * chance(i, 4, seed)) * up},
                             mix(6, 25, near),
                             INKS[hash(i, 5, seed) % 5],
                             lean,
                             3.2f,
                             1.2f});
    }
}

void sunrise(Image& picture, V2 at, float strength) {
    picture.paint(picture.all(), [&](V2 p) {
        const V2 q = p - at;
        const float ray = smooth(0, 0.8f, noise({angle(q) * 7, 2}, 6)) * fall(length(q) / 420);
        return light(hex(0xffc878),
                     strength * (0.9f * cover(circle(q, 52), 2) + 0.45f * halo(circle(q, 52), 60) + 0.28f * halo(length(q), 420) + 0.30f * ray));
    });
}

void draw(Image& picture, const std::string& name) {
    const V2 sky{688, 270};
    if (name == "intro_1") {  // a dark sky with a single star
        night(picture, hex(0x1c2450) * 0.5f, hex(0x04050f) * 0.8f, 0.05f, 3);
        picture.paint(around({860, 190}, 260), [](V2 p) {
            const V2 q = p - V2{860, 190};
            return light(GOLD, 1.4f * halo(length(q), 4) +
                                   0.9f * (fall(std::fabs(q.x) * 1.1f + std::fabs(q.y) / 34) + fall(std::fabs(q.y) * 1.1f + std::fabs(q.x) / 34)) +
                                   0.10f * halo(length(q), 60));
        });
        land(picture, hex(0x1c2a52) * 0.5f, hex(0x0a0c20) * 0.7f, hex(0x8a9ae0) * 0.6f, 8), figure(picture, {470, hill(470, 1, 8) + 2}, 42, 1, GOLD);
    } else if (name == "intro_2") {  // twelve wake
        night(picture, hex(0x2a1a5a) * 0.5f, hex(0x06061c) * 0.9f, 1, 5), ring(picture, sky, 235, 0.75f, 0);
        for (int i = 0; i < 12; ++i) {
            const float a = PI / 6 * float(i) + 0.26f;
            constellation(picture, i, sky + V2{cosine(a) * 455, sine(a) * 225}, 52, 1, i % 3 ? PALE : GOLD);
        }
        picture.paint(around(sky, 400), [&](V2 p) { return light(GOLD, 0.35f * halo(length(p - sky), 60)); });
        land(picture, hex(0x2a2a62) * 0.5f, hex(0x0c0a20) * 0.7f, GOLD * 0.5f, 12), figure(picture, {690, hill(690, 1, 12) + 2}, 40, 1, GOLD, true);
    } else if (name == "intro_3") {  // and their quarrel falls on the world
        night(picture, hex(0x7a2a3a) * 0.45f, hex(0x0c0820) * 0.9f, 0.6f, 7), ring(picture, {688, -120}, 330, 0.9f, 0),
            meteors(picture, 34, 15, 0.42f);
        land(picture, hex(0x5a1c34) * 0.5f, hex(0x12060e) * 0.8f, hex(0xff8a4a) * 0.8f, 17),
            figure(picture, {910, hill(910, 1, 17) + 2}, 42, -1, hex(0xff9a5a));
    } else if (name == "intro_4") {  // a stair of blocks leads up to them
        night(picture, hex(0x2a3a7a) * 0.5f, hex(0x070a20) * 0.9f, 0.9f, 9), ring(picture, {980, 170}, 118, 1, 0);
        picture.paint(around({980, 170}, 330), [](V2 p) { return light(GOLD, 0.50f * halo(length(p - V2{980, 170}) - 60, 46)); });
        land(picture, hex(0x22305c) * 0.5f, hex(0x0a0c20) * 0.7f, GOLD * 0.5f, 21);
        for (int i = 0; i < 27; ++i) {
            const float t = float(i) / 26, side = mix(50, 9, t);
            const V2 at{mix(250, 975, power(t, 0.8f)), mix(652, 215, power(t, 0.9f))};
            picture.paint(around(at, side * 2), [&](V2 p) {
                const V2 q = p - at;
                const float d = box(q, {side * 0.62f, side * 0.26f}, 2);
                return light(GOLD, 0.10f * halo(d, side * 0.3f) * (1 - cover(d))) +
                       solid(mix(hex(0x5a6ac8), GOLD, t) * (q.y < -side * 0.14f ? 1.0f : 0.34f)) * cover(d);
            });
        }
        figure(picture, {352, 588}, 40, 1, GOLD);
    } else if (name == "ending_1") {  // the wheel breaks
        night(picture, hex(0x3a1a5a) * 0.5f, hex(0x0a0620) * 0.9f, 0.8f, 11), ring(picture, {688, 300}, 240, 1.2f, 1), meteors(picture, 16, 31, 0.1f);
        picture.paint(around({688, 300}, 500), [](V2 p) {
            const V2 q = p - V2{688, 300};
            return light(hex(0xfff0c0), 1.1f * halo(length(q), 30) + 0.35f * smooth(0.1f, 0.8f, noise({angle(q) * 9, 1}, 8)) * fall(length(q) / 170));
        });
        land(picture, hex(0x3a245a) * 0.5f, hex(0x0e081c) * 0.7f, GOLD * 0.7f, 23), figure(picture, {600, hill(600, 1, 23) + 2}, 42, 1, GOLD, true);
    } else if (name == "ending_2") {  // the twelve bow to the one who came; the sea lies still
        night(picture, hex(0x2a4a8a) * 0.5f, hex(0x070a20) * 0.9f, 1, 13);
        for (int i = 0; i < 12; ++i)
            constellation(picture, i, {90 + 109 * float(i), 330 - 190 * sine(PI * (float(i) + 0.5f) / 12)}, 44, 1, i % 3 ? PALE : GOLD);
        const Image above = picture;
        picture.paint({0, 520, W, H}, [&](V2 p) {
            const float down = p.y - 520, wave = noise({p.x / (20 + down * 0.7f), down / (2 + down * 0.07f)}, 5);
            return solid(above.sample({p.x + wave * (1 + down * 0.08f), std::max(520 - down * 1.9f + wave * 6, 2.f)}) * 0.62f + hex(0x0a1a3a) * 0.3f);
        });
        for (int i = 0; i < 9; ++i)
            picture.paint(around({688 + 62 * (float(i) - 4), 690}, 60), [&](V2 p) {
                const float d = box(p - V2{688 + 62 * (float(i) - 4), 690}, {29, 9}, 2);
                return solid(hex(0x3a4a8a) * (p.y < 686 ? 0.8f : 0.25f)) * cover(d);
            });
        figure(picture, {688, 682}, 48, 1, PALE);
    } else if (name == "ending_3") {  // what fell rises again
        night(picture, hex(0x2a6a7a) * 0.45f, hex(0x0a1030) * 0.9f, 0.8f, 15), meteors(picture, 30, 41, PI + 0.12f);
        land(picture, hex(0x1c4a5a) * 0.5f, hex(0x081420) * 0.7f, hex(0x8affe0) * 0.6f, 27),
            figure(picture, {760, hill(760, 1, 27) + 2}, 42, -1, hex(0x8affe0), true);
    } else if (name == "ending_4") {  // a new sign stands among the old ones
        night(picture, hex(0x3a3a8a) * 0.5f, hex(0x070a20) * 0.9f, 1, 17);
        for (int i = 0; i < 12; ++i)
            if (i != 5 && i != 6) constellation(picture, i, {120 + 103 * float(i), 130 + 70 * sine(float(i) * 2)}, 36, 0.55f, PALE);
        for (const V2 c : PIECES[2])
            picture.paint(around(V2{688, 250} + (c - V2{1, 0.5f}) * 92, 130), [&](V2 p) {
                const V2 q = p - V2{688, 250} - (c - V2{1, 0.5f}) * 92, m{std::fabs(q.x) - 43, std::fabs(q.y) - 43};
                const float d = std::fabs(box(q, {43, 43}));
                return light(GOLD, 0.55f * cover(d - 0.6f) + 0.10f * halo(d, 9) + 1.3f * halo(length(m), 4) + 0.05f * cover(box(q, {43, 43})));
            });
        land(picture, hex(0x2a2a6a) * 0.5f, hex(0x0a0a20) * 0.7f, GOLD * 0.6f, 29), figure(picture, {640, hill(640, 1, 29) + 2}, 40, 1, GOLD),
            figure(picture, {735, hill(735, 1, 29) + 2}, 33, -1, GOLD);
    } else {  // morning
        night(picture, hex(0xff9a5a) * 0.55f, hex(0x3a3a8a) * 0.45f, 0.2f, 19), sunrise(picture, {900, 430}, 1);
        land(picture, hex(0xb85a5a) * 0.42f, hex(0x2a1430) * 0.6f, hex(0xffd090) * 0.9f, 33),
            figure(picture, {520, hill(520, 1, 33) + 2}, 44, 1, hex(0xffd8a0));
    }
}

}  // namespace

int main(int, char** argv) {
    Image picture(W, H);
    draw(picture, stem(argv[1]));
    picture.bloom(0.55f, 60, 0.55f);
    develop(picture, {.exposure = 1.05f, .vignette = 0.45f});
    save(picture, argv[2]);
}
