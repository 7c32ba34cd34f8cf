// What flies apart in the campaign: a muzzle flash, a hit on each side, an explosion. All of them end as flying cells.
#include "bursts.h"

#include <fstream>
#include <stdexcept>

namespace {

struct Burst {
    const char* name;
    int frames, fps, side;
    float zoom;                          // pixels to a unit
    void (*draw)(Sketch&, float frame);  // draws one frame around the origin
};

void flash(Sketch& s, float f) {
    constexpr float REACH[]{58, 78, 68, 42, 0};
    fly(s, f, {5, 70, 8, 1, 5, {0xffd23a, 0xfffbe0}});
    if (const float r = REACH[int(f)]; r > 0)
        flat(s, 2), star(s, Place{}.turned(0.5f * f), f < 2 ? 6 : 4, r, f < 2 ? 0.46f : 0.34f, {0xff8a2a, 0xffd23a, 0xfffbe0}, 4);
}

void hit_red(Sketch& s, float f) {  // a hit that hurts: points outward
    constexpr float REACH[]{50, 98, 118, 100, 66, 0, 0, 0};
    fly(s, f, {9, 112, 13, 1, 8, {0xff4a5a, 0xff8a3a, 0xc82a5a}, 18, 8});
    if (const float r = REACH[int(f)]; r > 0)
        flat(s, 2.4f), star(s, Place{}.turned(0.16f * f), 9, r, 0.52f, {0xe0284a, 0xff6a3a, 0xffd86a, 0xfffbe0}, 11);
}

void hit_blue(Sketch& s, float f) {  // a hit that is blocked: a square of cells springs open
    constexpr float HALF[]{22, 50, 62, 52, 0, 0, 0, 0};
    const float out = mix(40, 104, rise(f, 0, 5)), cell = 17 * smooth(8, 2.5f, f) * smooth(-1.5f, 1, f);
    if (cell > 2)
        for (int i = 0; i < 12; ++i) {  // three a side
            const Place side = Place{}.turned(PI / 2 * float(i / 3) + 0.09f * f);
            const V2 at = side({(float(i % 3) - 1) * out * 0.62f, -out * (i % 3 == 1 ? 1 : 0.86f)});
            flat(s, 2), s.shade = cell * 0.3f, s.rim = 0xe0fbff;
            draw_block(s, Place{at}.turned(0.25f * f * (chance(i, 4) - 0.5f)), cell * (i % 3 == 1 ? 1 : 0.72f), i % 3 == 1 ? AMMO : steel(0x3a8aff));
        }
    if (const float r = HALF[int(f)]; r > 0) {
        flat(s, 2.4f);
        const Place at = Place{}.turned(0.12f * f), cross = at.turned(PI / 4);
        float k = 1;
        for (const uint32_t c : {0x2a6aff, 0x4ae0ff, 0xf4feff})
            glow(s, at(square(r * k)), c, k == 1), glow(s, cross(square(r * k)), c, k == 1), k *= 0.7f;
    }
}

void explode(Sketch& s, float f) {
    constexpr float REACH[]{62, 118, 150, 152, 122, 0, 0, 0, 0, 0, 0, 0};
    constexpr float SMOKE[]{0, 0, 0, 0.7f, 1, 1, 0.9f, 0.76f, 0.6f, 0.42f, 0.2f, 0};
    if (const float size = SMOKE[int(f)]; size > 0) {
        flat(s, 3), s.shade = 12 * size;
        for (int i = 0; i < 9; ++i) {  // clouds of blocks: they begin as one cloud, part as they cool, and turn as they rise
            const float around = 2 * PI * float(i) / 9 + 0.5f * chance(i, 1), far = mix(44, 108, rise(f, 3, 10)) * mix(0.8f, 1.1f, chance(i, 2));
            const float half = 42 * size * mix(0.7f, 1.1f, chance(i, 3)), heat = 7.5f - f - 1.5f * chance(i, 4);
            const Place c = Place{turn({far, 0}, around) - V2{0, 2.5f * (f - 3)}}.turned(chance(i, 5) * 3 + 0.14f * f);
            const auto soft = [&](float k) { return c(curve({{-k, -k, 0.5f}, {k, -k, 0.5f}, {k, k, 0.5f}, {-k, k, 0.5f}})); };
            s.rim = heat > 0 ? 0xffe08a : 0xc8c0ee;
            s.fill(soft(half), heat > 1 ? 0xff7a2a : heat > 0 ? 0xc8506a : i % 2 ? 0x8a84b0 : 0xa8a2cc);
            if (heat > 0) s.patch(soft(half * 0.6f), heat > 1 ? 0xffd23a : 0xff8a3a);
        }
    }
    fly(s, f, {11, 146, 17, 2, 12, {0xff4a5a, 0xffb02a, 0x4ae0ff, 0xa86aff}, 34, 5});
    if (const float r = REACH[int(f)]; r > 0)
        flat(s, 3), star(s, Place{}.turned(0.12f * f), 11, r, 0.52f, {0xe0284a, 0xff7a2a, 0xffd23a, 0xfffbe0}, 21);
}

constexpr Burst BURSTS[]{{"flash", 5, 20, 160, 1, flash},
                         {"hit_red", 8, 20, 256, 1, hit_red},
                         {"hit_blue", 8, 20, 320, 1.25f, hit_blue},
                         {"explode", 12, 18, 320, 1, explode}};

void write_index(const std::string& path) {
    std::ofstream out(path);
    char before = '{';
    for (const Burst& b : BURSTS) {
        out << before << '"' << b.name << "\": {\"frames\": " << b.frames << ", \"fps\": " << b.fps << ", \"size\": " << b.side << '}';
        before = ',';
    }
    if (!(out << "}\n").flush()) throw std::runtime_error("cannot write " + path);
}

}  // namespace

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    if (name == "fx") return write_index(argv[2]), 0;
    for (const Burst& b : BURSTS)
        if (name == std::string("fx_") + b.name) save(strip(b.frames, b.side, b.draw, b.zoom), argv[2], Colours::flat);
}
