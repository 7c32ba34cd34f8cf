// Slides of the star trials: four before the trials, five after them. The hero stands in front, under a large sky.
// Nothing happens in the outer 60 rows, which bars cover, and at y 640 to 690, where a line of text stands.
#include "columns.h"
#include "hero.h"
#include "pieces.h"
#include "places/poster.h"
#include "stars.h"

namespace {

constexpr int W = 1376, H = 768;
constexpr float HORIZON = 530, FOCUS = 1000;
const Col GOLD = hex(0xffd07a), PALE = hex(0xc8d8ff), INKS[] = {hex(0xff8a4a), hex(0x6ab8ff), hex(0xffd04a), hex(0xb06aff), hex(0x5affb0)};

void night(Image& picture, Col low, Col high, float stars, uint32_t seed) {
    picture.paint(picture.all(), [&](V2 p) {
        const float up = clamp01((HORIZON - p.y) / HORIZON);
        const float way = fall(power(std::fabs(p.y - 210 + (p.x - 688) * 0.22f + 50 * noise({p.x / 220, 1}, seed)) / 120, 2));
        return solid(mix(low, high, smooth(0, 0.8f, up)) +
                     hex(0x7a8aff) * (0.13f * stars * way * clamp01(0.5f + cloud({p.x / 170, p.y / 120}, 5, seed + 2))));
    });
    Random random{seed};
    for (int i = 0; i < int(1100 * stars); ++i) {
        const V2 at{random(0, W), random(0, HORIZON)};
        const float size = power(random(), 9);
        picture.paint(around(at, 4 + 34 * size), [&](V2 p) {
            const V2 q = p - at;
            const float rays = size > 0.5f ? twinkle(q, 1.6f, 5 * size) : 0;
            return light(PALE, (0.12f + size) * halo(length(q), 0.7f + size) + 0.7f * size * rays);
        });
    }
}

// ---- The land: blocks down to the far hills, and a rock to stand on ----

constexpr float ROCK = 1.7f, EYE = 2.25f;
const V2 FOOT{688, HORIZON + (EYE - ROCK) / 6.6f * FOCUS};  // where the figure stands

float hills(int x, int z) {
    const float out = std::fabs(float(x));
    if (out < 1 && (z == 6 || z == 7)) return ROCK;
    if (out < 3 && z > 3 && z < 10) return ROCK - 0.25f * (out + whole(3 * chance(x, z, 4))) - (z < 6 ? 0.5f : 0);
    const float far = smooth(20, 90, float(z)), rise = power(std::max(out - 4 - 10 * far, 0.f), 1.1f) * 0.11f;
    return 0.2f + 0.5f * chance(x, z, 5) + rise * (0.5f + chance(x >> 1, z >> 1, 6)) +
           far * 5 * clamp01(0.6f + cloud({float(x) * 0.06f, float(z) * 0.05f}, 3, 9));
}
float stair(int x, int z) {  // blocks stacked up to the sky
    if (std::abs(x) < 2 && z > 5 && z < 45) return ROCK + 0.31f * float(z - 6);
    return std::min(hills(x, z), 1.1f + 0.1f * float(z));
}

struct Land {
    Col stone, air, shine;  // shine: light from the sky on edges and tops
    bool steps = false;
};
void land(Image& picture, const Land& l) {
    const Columns ground(l.steps ? stair : hills, 0.485f);
    const int top = l.steps ? 250 : 400;
    Image low = picture.cut(0, top, W, H - top);
    const Image sky = low;
    paint_sharp(low, [&](V2 q, uint32_t& id) {
        const V2 p = q + V2{0, float(top)};
        const Met met = ground.cast({0.5f, -EYE, 0.2f}, unit({(p.x - W / 2) / FOCUS, (p.y - HORIZON) / FOCUS, 1}));
        const V3 n = met.normal;
        id = met.side();
        if (met.nothing()) return solid(sky.sample(q));
        const int x = int(whole(met.at.x - n.x * 0.1f)), z = int(whole(met.at.z - n.z * 0.1f));
        const bool step = l.steps && std::abs(x) < 2 && z > 5 && z < 45;
        const Col stone = step ? mix(l.stone, INKS[hash((x + z) >> 1, (z - x) >> 2, 8) % 5], 0.55f) : l.stone;
        const float lamp = met.lamp(0.62f, 0.13f, 0.13f, 0.17f), rough = noise({(met.at.x + met.at.z) * 3, (met.at.y + met.at.z) * 3}, 8);
        const float edge = cover(met.rim - 0.014f - 0.0007f * met.far, 0.02f + 0.0016f * met.far);
        Col c = stone * (lamp * (0.65f + met.tone(0.4f) + 0.35f * rough));
        c = c + l.shine * (edge * (n.y < 0 ? 0.26f : 0.07f) * fall(met.far / 14));
        if (const float out = std::fabs(met.at.x - 0.5f); n.y < 0)  // a path of light, brightest around the feet
            c = c + l.shine * (0.12f * halo(length(V2{out, met.at.z - 7}), 1.1f) + 0.05f * fall(out / (0.4f + 0.09f * met.far)));
        c = c * (met.id ? 1 : 0.4f) * mix(1, 0.35f, smooth(600, 700, p.y));
        return solid(mix(c, l.air, met.haze(42, 1.4f)));
    });
    picture.put(low, {0, float(top)});
}

// The hero in the sky's light.
void hero(Image& picture, const std::string& slide, uint32_t shine) {
    Hero figure;
    figure.shine = shine;
    stand(picture, figure, {.who = {}, .feet = FOOT, .tall = 290, .state = slide, .light = mix(Col{1, 1, 1, 1}, hex(shine), 0.3f) * 0.86f, .rim = hex(shine)});
}

// ---- The sky ----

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

// The wheel of the twelve gods with their signs.
void wheel(Image& picture, V2 middle, float radius, float strength, float broken = 0) {
    picture.paint(around(middle, radius * 1.5f), [&](V2 p) {
        const V2 q = p - middle;
        const float a = angle(q) / (2 * PI) * 12 + 12.3f, r = length(q) + broken * 60 * (chance(int(a * 2), 1, 5) - 0.3f);
        if (broken > 0 && chance(int(a * 2), 2, 5) < broken * 0.45f) return Col{0, 0, 0, 0};
        const auto line = [&](float at, float width) { return cover(std::fabs(r - at) - width, 1.4f) + 0.22f * halo(std::fabs(r - at) - width, 8); };
        const float cells = std::fabs(fract(a * 8) - 0.5f), band = r > radius * 0.93f && r < radius * 0.98f ? 0.30f * cover((cells - 0.40f) * 20) : 0;
        return light(GOLD, strength * (line(radius, 1.8f) + 0.7f * line(radius * 0.91f, 1.1f) + band));
    });
    if (broken > 0) return;
    for (int i = 0; i < 12; ++i) {
        const float a = PI / 6 * (float(i) + 0.5f), size = radius * 0.095f;
        const V2 at = middle + V2{cosine(a), sine(a)} * (radius * 0.76f);
        picture.paint(around(at, size * 2), [&](V2 p) {
            const float d = star_sign(i, (p - at) * (1 / size)) * size;
            return light(GOLD, strength * (1.1f * cover(d - size * 0.07f) + 0.16f * halo(d, 7)));
        });
    }
}

void star(Image& picture, V2 at, float size) {  // the first star
    picture.paint(around(at, size * 9), [&](V2 p) {
        const V2 q = (p - at) * (1 / size);
        const float rays = fall(std::fabs(q.x) * 5.5f + std::fabs(q.y) * 0.75f) + fall(std::fabs(q.y) * 5.5f + std::fabs(q.x) * 0.75f);
        return light(GOLD, (1.6f * halo(length(q), 0.10f) + 1.1f * rays + 0.16f * halo(length(q), 1.5f)) * smooth(9, 6, length(q)));
    });
}

void meteors(Image& picture, int count, uint32_t seed, float lean) {
    for (int i = 0; i < count; ++i) {
        const float near = power(chance(i, 1, seed), 2);
        const V2 at{W * chance(i, 3, seed), 40 + 430 * chance(i, 4, seed)};
        drop_piece(picture, {int(hash(i, 2, seed) % 7), at, mix(6, 25, near), INKS[hash(i, 5, seed) % 5], lean, 3.2f, 1.2f});
    }
}

void burst(Image& picture, V2 at, float strength, float reach) {
    picture.paint(picture.all(), [&](V2 p) {
        const V2 q = p - at;
        const float ray = smooth(0, 0.8f, noise({angle(q) * 7, 2}, 6)) * fall(length(q) / reach) * smooth(0, reach * 0.3f, length(q));
        return light(hex(0xffd898), strength * (1.1f * halo(length(q), 26) + 0.30f * halo(length(q), reach * 0.5f) + 0.34f * ray));
    });
}

void draw(Image& picture, const std::string& name) {
    const V2 sky{688, 240};
    if (name == "intro_1") {  // one star in a dark sky
        night(picture, hex(0x2a3a7a) * 0.34f, hex(0x080a1c) * 0.8f, 0.12f, 3), star(picture, {688, 200}, 58);
        land(picture, {hex(0x4a5aa0), hex(0x2a3a7a) * 0.30f, GOLD * 0.8f}), hero(picture, name, 0xffd07a);
    } else if (name == "intro_2") {  // twelve signs wake around it
        night(picture, hex(0x4a2a8a) * 0.34f, hex(0x08061c) * 0.9f, 0.8f, 5), wheel(picture, sky, 180, 0.9f), star(picture, sky, 36);
        land(picture, {hex(0x5a4aa0), hex(0x4a2a8a) * 0.30f, GOLD}), hero(picture, name, 0xffd07a);
    } else if (name == "intro_3") {  // the gods' words fall on the world as blocks
        night(picture, hex(0xb83a3a) * 0.36f, hex(0x14081c) * 0.9f, 0.5f, 7), wheel(picture, {688, 20}, 250, 0.8f), meteors(picture, 34, 15, 0.42f);
        land(picture, {hex(0x8a3a4a), hex(0xb83a3a) * 0.32f, hex(0xff9a5a)}), hero(picture, name, 0xff9a5a);
    } else if (name == "intro_4") {  // the fallen blocks are stacked to a stair
        night(picture, hex(0x3a4aa0) * 0.36f, hex(0x070a20) * 0.9f, 0.9f, 9), wheel(picture, {688, 165}, 150, 1), burst(picture, {688, 165}, 0.6f, 300);
        land(picture, {hex(0x5a6ac0), hex(0x3a4aa0) * 0.32f, GOLD, true}), hero(picture, name, 0xffd07a);
    } else if (name == "ending_1") {  // the wheel breaks
        night(picture, hex(0x5a2a8a) * 0.36f, hex(0x0a0620) * 0.9f, 0.8f, 11), wheel(picture, sky, 215, 1.2f, 1), meteors(picture, 16, 31, 0.1f);
        burst(picture, sky, 1.2f, 420);
        land(picture, {hex(0x6a4aa0), hex(0x5a2a8a) * 0.32f, hex(0xffe0a8) * 1.2f}), hero(picture, name, 0xffe0a8);
    } else if (name == "ending_2") {  // quiet: a still sea with all the stars in it
        night(picture, hex(0x2a4a9a) * 0.5f, hex(0x070a20) * 0.9f, 1, 13);
        for (int i = 0; i < 12; ++i)
            constellation(picture, i, {90 + 109 * float(i), 340 - 190 * sine(PI * (float(i) + 0.5f) / 12)}, 44, 1, i % 3 ? PALE : GOLD);
        const Image above = picture;
        picture.paint({0, 480, W, H}, [&](V2 p) {
            const float down = p.y - 480, wave = noise({p.x / (20 + down * 0.7f), down / (2 + down * 0.07f)}, 5);
            return solid(above.sample({p.x + wave * (1 + down * 0.05f), std::max(480 - down * 1.6f + wave * 5, 2.f)}) * 0.62f + hex(0x0a1a3a) * 0.3f) *
                   mix(1, 0.6f, smooth(600, 700, p.y));
        });
        picture.paint({0, 380, W, 560}, [](V2 p) { return light(hex(0x6a9aff), 0.16f * halo(std::fabs(p.y - 480), 16)); });
        for (int i = 0; i < 4; ++i)  // the hero drifts on a long piece
            picture.paint(around({688 + 62 * (float(i) - 1.5f), FOOT.y + 8}, 60), [&](V2 p) {
                const V2 q = p - V2{688 + 62 * (float(i) - 1.5f), FOOT.y + 8};
                return solid(hex(0x6a8ae0) * (q.y < -3 ? 0.50f : 0.13f) + PALE * (0.5f * cover(std::fabs(q.y + 14) - 1))) * cover(box(q, {30, 15}, 3));
            });
        hero(picture, name, 0xc8d8ff);
    } else if (name == "ending_3") {  // the fallen blocks rise back to the sky
        night(picture, hex(0x2a8a8a) * 0.36f, hex(0x0a1030) * 0.9f, 0.8f, 15), meteors(picture, 30, 41, PI + 0.12f);
        land(picture, {hex(0x3a7a8a), hex(0x2a8a8a) * 0.32f, hex(0x8affe0)}), hero(picture, name, 0x8affe0);
    } else if (name == "ending_4") {  // a new sign stands among the old ones
        night(picture, hex(0x4a4aa8) * 0.36f, hex(0x070a20) * 0.9f, 1, 17);
        for (int i = 0; i < 12; ++i)
            if (i != 5 && i != 6) constellation(picture, i, {120 + 103 * float(i), 150 + 60 * sine(float(i) * 2)}, 36, 0.55f, PALE);
        for (const V2 c : PIECES[2])
            picture.paint(around(V2{688, 250} + (c - V2{1, 0.5f}) * 92, 130), [&](V2 p) {
                const V2 q = p - V2{688, 250} - (c - V2{1, 0.5f}) * 92, m{std::fabs(q.x) - 43, std::fabs(q.y) - 43};
                const float d = std::fabs(box(q, {43, 43}));
                return light(GOLD, 0.55f * cover(d - 0.6f) + 0.10f * halo(d, 9) + 1.3f * halo(length(m), 4) + 0.05f * cover(box(q, {43, 43})));
            });
        land(picture, {hex(0x5a5ab0), hex(0x4a4aa8) * 0.32f, GOLD}), hero(picture, name, 0xffd07a);
    } else {  // morning
        const V2 sun{688, 470};
        night(picture, hex(0xff9a5a) * 0.62f, hex(0x4a4a9a) * 0.5f, 0.15f, 19), burst(picture, sun, 0.8f, 560);
        picture.paint(around(sun, 140), [&](V2 p) { return solid(hex(0xffe8a8) * 1.6f) * cover(circle(p - sun, 128), 2); });
        land(picture, {hex(0xc87a7a), hex(0xff9a5a) * 0.50f, hex(0xffd898) * 1.3f}), hero(picture, name, 0xffe0b0);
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
