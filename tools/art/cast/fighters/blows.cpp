#include "blows.h"

#include <stdexcept>

#include "bursts.h"

namespace {

constexpr int SIDE = 256, FRAMES = 8;
constexpr float FADES[FRAMES]{0.9f, 1, 0.94f, 0.8f, 0.58f, 0.36f, 0.18f, 0.06f};  // size of each picture's burst

float any(int i, int k, uint32_t seed, float from = 0, float to = 1) { return mix(from, to, chance(i, k, seed)); }

// A hammer on hot iron: the print of four cells, and sparks that fall.
void anvil(Sketch& s, float f) {
    const float k = FADES[int(f)], half = 58 * k, apart = 0.54f * half + 8 * f;
    if (f < 4) flat(s, 2.6f), star(s, Place{}.turned(0.1f * f), 12, 118 * k - 14 * f, 0.66f, {0xe0482a, 0xff9a2a, 0xffe07a}, 6);
    for (int i = 0; i < 15; ++i) {
        const float angle = any(i, 1, 5, -2.7f, 0.9f), tall = any(i, 3, 5, 26, 54) * k;
        const V2 out = turn({1, 0}, angle), tip = out * (any(i, 2, 5, 74, 122) * mix(0.75f, 1, rise(f, -1, 5))) + V2{0, 2.4f * f * f},
                 back = way(out + V2{0, 0.1f * f * f}) * -tall;
        if (tall > 5) flat(s, 1.8f), glow(s, tube({{tip + back, 1}, {tip, 9 * k + 2}}), i % 3 ? 0xffd23a : 0xff8a2a, true);
    }
    if (f < 5)
        for (const V2 c : {V2{-1, -1}, V2{1, -1}, V2{1, 1}, V2{-1, 1}}) {
            flat(s, 2.6f), s.rim = 0xfff4c0;
            draw_block(s, Place{c * apart}.turned(0.07f * f * c.x), half * 0.52f,
                       f < 1 ? Steel{0xfffbe0, 0xffffff, 0xfff4c0, 0xffd23a, 0xffb02a} : GOLD);
        }
}

Path bolt(V2 from, V2 to, float wide, uint32_t seed) {  // jagged, and pointed at its end
    Path there, back;
    const V2 along = to - from, side = V2{-along.y, along.x} * (1 / length(along));
    constexpr int corners = 5;
    for (int i = 0; i < corners; ++i) {
        const float t = (float(i) + (i % 2 ? 0.25f : 0)) / corners, off = (i % 2 ? 1.f : -1.f) * any(i, 7, seed, 0.7f, 1.3f) * wide;
        const V2 at = from + along * t + side * off;
        there.push_back(at + side * (wide * (1 - 0.6f * t))), back.push_back(at - side * (wide * (1 - 0.6f * t)));
    }
    there.push_back(to), there.insert(there.end(), back.rbegin(), back.rend());
    return there;
}
// Current that looks for the ground, another way in each picture.
void jolt(Sketch& s, float f) {
    const float k = FADES[int(f)];
    for (int i = 0; i < 8 && f < 7; ++i) {
        const float angle = float(i) * PI / 4 + any(i, int(f), 3, -0.35f, 0.35f), start = f < 3 ? 14 : 30 + 9 * f,
                    end = start + any(i, int(f), 4, 66, 108) * k;
        if (f > 2 && (i + int(f)) % 2) continue;
        const V2 out = turn({1, 0}, angle);
        flat(s, 2.2f);
        glow(s, bolt(out * start, out * end, 10 * k + 3, uint32_t(i + 9 * int(f))), i % 3 ? 0xffd84a : 0x4ae0ff, true);
    }
    if (f < 4) flat(s, 2.4f), star(s, Place{}.turned(0.7f * f), 6, 70 * k - 9 * f, 0.42f, {0xffd23a, 0xfff4a0, 0xffffff}, 4 + uint32_t(f));
}

// VEX: a breaking mirror with a piece of her picture in each splinter.
void vex(Sketch& s, float f) {
    const float k = FADES[int(f)];
    for (int i = 0; i < 11; ++i) {
        const float angle = 2 * PI * (float(i) + any(i, 1, 2, -0.3f, 0.3f)) / 11, far = any(i, 2, 2, 40, 84) * mix(0.7f, 1.35f, rise(f, -1, 6)),
                    size = any(i, 3, 2, 17, 30) * mix(0.3f, 1, k);
        const V2 at = turn({far, 0}, angle) + V2{0, 1.3f * f * f};
        const Place piece = Place{at}.turned(angle + any(i, 4, 2, -0.6f, 0.6f) * (1 + f)).scaled(size);
        const Path glass = piece({{1.35f, 0}, {-0.2f, 0.62f}, {-0.8f, 0.1f}, {-0.15f, -0.55f}});
        flat(s, 2), glow(s, glass, i % 3 ? 0xa8ecff : 0xff6ab4, true);
        s.mark(piece({{0.5f, 0.05f}, {0.1f, 0.3f}, {-0.45f, -0.02f}, {-0.2f, -0.2f}}), 0xffffff);
    }
    if (f >= 4) return;
    flat(s, 2.4f);  // a flash, mirrored by the glass
    const Place at = Place{}.turned(0.12f * f).scaled(k - 0.16f * f);
    for (const auto& [c, r] : {std::pair(0xff4a9au, 1.f), {0xffc0e0u, 0.78f}, {0xffffffu, 0.56f}})
        glow(s, at.scaled(r)({{0, -112}, {12, -14}, {92, 0}, {12, 14}, {0, 112}, {-12, 14}, {-92, 0}, {-12, -14}}), c, c == 0xff4a9a);
}

Path gust(V2 at, float radius, float from, float long_, float wide) {  // a gust of wind, thin at both ends
    std::vector<Rib> ribs;
    for (int i = 0; i <= 6; ++i) {
        const float t = float(i) / 6;
        ribs.push_back({at + turn({radius * mix(0.82f, 1.1f, t), 0}, from + long_ * t), wide * sine(PI * mix(0.04f, 0.98f, t)) + 1});
    }
    return tube(ribs);
}
// The print of a sole, and a wind that turns around it.
void kite(Sketch& s, float f) {
    const float k = FADES[int(f)], out = rise(f, -1, 7);
    for (int i = 0; i < 5; ++i) {
        const float radius = mix(62, 112, out) * any(i, 1, 6, 0.7f, 1), turned = 2 * PI * float(i) / 5 - 0.62f * f;
        flat(s, 2), glow(s, gust({0, -2.5f * f}, radius, turned, 1.6f * smooth(8, 2, f), 24 * k), i % 2 ? 0xeafffb : 0x38d8c8, true);
    }
    if (f < 4) {
        flat(s, 2.6f), star(s, Place{}.turned(0.2f * f), 7, 74 * k - 9 * f, 0.56f, {0xff4a6a, 0xffb0a8, 0xffffff}, 8);
        for (int i = 0; i < 6 && f < 2; ++i) draw_block(s, Place{V2{float(i % 2) * 20 - 10, float(i / 2) * 20 - 20}}, 8, steel(0xff4a6a));
    }
    fly(s, f, {6, 104, 9, 1, 7, {0xffb02a, 0x38d8c8, 0xffffff}, -10, 12});
}

// BULWARK: a wall that hits everywhere at once.
void bulwark(Sketch& s, float f) {
    const float k = FADES[int(f)];
    for (int i = 0; i < 16; ++i) {  // four rows of four bricks
        const V2 home{float(i % 4) * 27 - 44 + (i / 4 % 2 ? 13.f : 0.f), float(i / 4) * 32 - 48};
        const V2 at = home + V2{any(i, 1, 3, 30, 84), home.y * any(i, 2, 3, 0.4f, 1)} * (rise(f, 0.6f, 8)) + V2{0, 1.1f * std::max(0.f, f - 2) * f};
        const Place brick = Place{at}.turned(any(i, 3, 3, -0.5f, 0.5f) * std::max(0.f, f - 1) * 0.6f);
        const float w = 12.5f * mix(0.25f, 1, k), h = 14.5f * mix(0.25f, 1, k);
        flat(s, 2), s.rim = 0xffffff;
        const Steel c = f < 1 ? steel(0xfffbf0) : steel(any(i, 4, 3) < 0.35f ? 0x4a90ff : 0xe8dcc0);
        s.fill(brick({{-w, -h}, {w, -h}, {w, h}, {-w, h}}), c.face);
        s.patch(brick({{-w, -h}, {w, -h}, {w * 0.7f, -h * 0.66f}, {-w, -h * 0.66f}}), c.top);
        s.patch(brick({{-w, h * 0.6f}, {w, h * 0.6f}, {w, h}, {-w, h}}), c.bottom);
    }
    if (f < 3)  // air that is pressed out above and below the wall
        for (const float up : {-1.f, 1.f})
            for (int i = 0; i < 3; ++i) {
                const Place ray = Place{V2{float(i) * 26 - 20, up * 66}}.turned(0.25f * float(i - 1) * -up);
                flat(s, 2), glow(s, ray({{-8, 0}, {0, up * (46 - 8 * f) * (i == 1 ? 1.2f : 0.9f)}, {8, 0}}), 0xffe08a, true);
            }
}

// HAVOC: an arm that knocks everything to the right and leaves little stars.
void havoc(Sketch& s, float f) {
    const float k = FADES[int(f)];
    for (int i = 0; i < 7; ++i) {
        const float y = float(i - 3) * 15, long_ = any(i, 1, 7, 60, 118) * k, from = -74 + any(i, 2, 7, 0, 40) + 24 * f;
        if (long_ > 10) flat(s, 1.8f), glow(s, {{from, y - 4 * k}, {from + long_, y}, {from, y + 4 * k}}, i % 2 ? 0xd8ff4a : 0xff5ab0, true);
    }
    if (f < 5)
        flat(s, 2.6f), star(s, Place{V2{6 * f, 0}}.turned(0.06f * f).scaled(1.25f, 0.74f), 10, 88 * k - 8 * f, 0.6f,
                            {0x6a2ad8, 0xc8f03a, 0xf4ffb0, 0xffffff}, 17);
    for (int i = 0; i < 6 && f > 0; ++i) {  // stars that circle
        const V2 at = turn({mix(50, 102, rise(f, 0, 5)), 0}, PI / 3 * float(i) + 0.34f * f);
        flat(s, 1.8f),
            star(s, Place{V2{at.x, at.y * 0.5f - 10}}.turned(0.5f * f), 5, 19 * smooth(8, 3, f), 0.5f, {i % 2 ? 0xffd23au : 0xff5ab0u, 0xffffff}, 3);
    }
}

// Claws.
void lynx(Sketch& s, float f) {
    const float k = FADES[int(f)];
    for (const int lane : {0, 1, 2}) {
        const float from = mix(-118, -20, rise(f, 1.5f, 8)), to = mix(96, 118, rise(f, -1, 3)) - (lane == 1 ? 0.f : 14.f),
                    wide = (lane == 1 ? 30.f : 23.f) * k;
        const Place tear = Place{V2{float(lane - 1) * 50, 0}}.turned(0.5f);
        const auto claw = [&](float part) {
            const float in = (1 - part) * 34;
            return tube({{tear({-9, from + in}), 0.6f},
                         {tear({7, mix(from, to, 0.36f)}), 0.8f * wide * part},
                         {tear({8, mix(from, to, 0.64f)}), wide * part},
                         {tear({-6, to - in}), 0.6f}});
        };
        if (wide > 3) flat(s, 2.6f), glow(s, claw(1), 0xff6a2a, true), glow(s, claw(0.72f), 0xffd86a, false), glow(s, claw(0.46f), 0xffffff, false);
    }
    fly(s, f, {7, 104, 9, 1, 8, {0xff9a4a, 0xfff4e0, 0x2ab8a8}, 26, 21});  // fur
}

// DREAD: fire that comes up from the ground.
void dread(Sketch& s, float f) {
    const float k = FADES[int(f)], up = 14 * f;
    const auto flame = [&](float x, float low, float tall, float wide, float sway) {
        return curve({{x - wide, low - 0.2f * tall},
                      {x - 0.62f * wide + sway, low - 0.62f * tall},
                      {x + 1.2f * sway, low - tall, 0},
                      {x + 0.7f * wide + sway, low - 0.5f * tall},
                      {x + wide, low - 0.14f * tall},
                      {x, low}});
    };
    if (k > 0.1f)
        for (int i = 0; i < 5; ++i) {
            const float x = (float(i) - 2) * 26 * mix(1, 0.8f, rise(f, 0, 7)),
                        tall = (i % 2    ? 128.f
                                : i == 2 ? 196.f
                                         : 92.f) *
                               k,
                        sway = 9 * sine(1.7f * f + 2.1f * float(i)), low = 74 - up - (i == 2 ? 0 : 8);
            flat(s, 2.4f);
            glow(s, flame(x, low, tall, 25 * k, sway), 0xe0342a, true), glow(s, flame(x, low - 4, tall * 0.7f, 17 * k, sway), 0xff9a2a, false),
                glow(s, flame(x, low - 8, tall * 0.42f, 9 * k, sway), 0xfff0a0, false);
        }
    if (f < 3) flat(s, 2.4f), star(s, Place{V2{0, 6}}.turned(0.2f * f), 8, 62 * k - 10 * f, 0.55f, {0xff7a2a, 0xffd23a, 0xfffbe0}, 9);
    fly(s, f, {8, 112, 9, 1, 8, {0xff6a2a, 0xffd23a}, -44, 31});
}

}  // namespace

Image blow(const std::string& fighter) {
    constexpr std::pair<const char*, void (*)(Sketch&, float)> ALL[]{{"anvil", anvil}, {"bulwark", bulwark}, {"dread", dread}, {"havoc", havoc},
                                                                     {"jolt", jolt},   {"kite", kite},       {"lynx", lynx},   {"vex", vex}};
    for (const auto& [name, draw] : ALL)
        if (name == fighter) return strip(FRAMES, SIDE, draw);
    throw std::runtime_error("nobody strikes like " + fighter);
}
