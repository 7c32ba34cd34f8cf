// The jagged stars of a comic, and cells that fly apart, drawn with ink.
#pragma once
#include "campaign/soldier.h"

// Begins a part without shadows or a coloured rim.
inline void flat(Sketch& s, float line) { s.part(), s.line = line, s.shade = 0, s.cast = 0, s.rim_width = 0; }
// Adds a glowing shape to a part that flat() has begun.
inline void glow(Sketch& s, Path path, uint32_t colour, bool outline) {
    s.rim = colour;
    outline ? s.fill(std::move(path), colour) : s.patch(std::move(path), colour);
}

inline Path spikes(int n, float reach, float waist, float angle, uint32_t seed) {
    Path out;
    for (int i = 0; i < 2 * n; ++i) {
        const float far = i % 2 ? waist : reach * mix(0.72f, 1, chance(i, 1, seed));
        out.push_back(turn({far, 0}, angle + PI * (float(i) + 0.5f * (chance(i, 2, seed) - 0.5f)) / float(n)));
    }
    return out;
}

// A star of several colours, the outermost first. `waist`: how far out the valleys between its tips lie; at 1 there are
// no valleys.
inline void star(Sketch& s, const Place& at, int n, float reach, float waist, std::initializer_list<uint32_t> colours, uint32_t seed) {
    float k = 1;
    for (const uint32_t c : colours) glow(s, at(spikes(n, reach * k, reach * k * waist, 0, seed)), c, k == 1), k *= 0.72f;
}

inline float rise(float frame, float from, float to) {  // 0 to 1, fast at first
    const float left = 1 - clamp01((frame - from) / (to - from));
    return 1 - left * left;
}

// Square pictures side by side, each drawn around the origin.
inline Image strip(int frames, int side, void (*draw)(Sketch&, float frame), float zoom = 1) {
    Image all(side * frames, side);
    Sketch s(side, side, Place{{float(side) / 2, float(side) / 2}}.scaled(zoom), 3);
    for (int i = 0; i < frames; ++i) {
        draw(s, float(i));
        all.put(s.finish(), {float(side * i), 0});
    }
    return all;
}

struct Spray {
    int count;
    float reach, half, from, to;  // how far the cells fly, how large they are, in which frames
    std::initializer_list<uint32_t> colours;
    float fall = 0;
    uint32_t seed = 3;
};
inline void fly(Sketch& s, float frame, const Spray& spray) {
    const float t = (frame - spray.from) / (spray.to - spray.from);
    if (t < 0 || t >= 1) return;
    for (int i = 0; i < spray.count; ++i) {
        const auto any = [&](int k) { return chance(i, k, spray.seed); };
        const float angle = 2 * PI * (float(i) + 0.6f * any(1)) / float(spray.count), far = spray.reach * mix(0.62f, 1, any(2));
        const V2 at = turn({far * mix(0.25f, 1, rise(t, 0, 1)), 0}, angle) + V2{0, spray.fall * t * t};
        const float half = spray.half * mix(0.7f, 1.15f, any(3)) * smooth(1.05f, 0.45f, t);
        if (half < 1.5f) continue;
        flat(s, std::min(2.f, half * 0.3f)), s.shade = half * 0.3f, s.rim = 0xfff4c0;
        draw_block(s, Place{at}.turned(any(4) * 3 + (any(5) - 0.5f) * 7 * t), half, steel(spray.colours.begin()[size_t(i) % spray.colours.size()]));
    }
}
