// The jagged stars of a comic, drawn with ink.
#pragma once
#include "campaign/soldier.h"

inline void flat(Sketch& s, float line) { s.part(), s.line = line, s.shade = 0, s.cast = 0, s.rim_width = 0; }  // the next part has no dark side
inline void glow(Sketch& s, Path path, uint32_t colour, bool outline) {                                         // nor a rim of another colour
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

// Layers of colour from the rim to the heart; `waist`: how far its valleys lie out, 1 as far as its tips.
inline void star(Sketch& s, const Place& at, int n, float reach, float waist, std::initializer_list<uint32_t> colours, uint32_t seed) {
    float k = 1;
    for (const uint32_t c : colours) glow(s, at(spikes(n, reach * k, reach * k * waist, 0, seed)), c, k == 1), k *= 0.72f;
}
