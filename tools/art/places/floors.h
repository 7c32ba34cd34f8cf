// Patterns for grounds, so that each place can be told by its floor. For `Stuff::laid`, `more` and `wet`.
#pragma once
#include "scene.h"

// Rows of stones or planks along x, each row pushed on by chance.
inline Slab rows(V2 p, V2 size) {
    const int row = int(whole(p.y / size.y));
    const float x = p.x / size.x + chance(row, 1, 5);
    return {{fract(x) * size.x, p.y - float(row) * size.y}, size, chance(int(whole(x)), row, 6)};
}
inline Slab planks(V2 p, V2 size) {  // rows that lead away from us
    const Slab s = rows({p.y, p.x}, {size.y, size.x});
    return {{s.at.y, s.at.x}, size, s.tone};
}
inline Slab herringbone(V2 p, float side) {  // blocks of two squares, alternately across and along
    const int x = int(whole(p.x / side)), y = int(whole(p.y / side)), step = (x - y) & 3;
    const V2 in{p.x - float(x) * side, p.y - float(y) * side};
    if (step < 2) return {{in.x + float(step) * side, in.y}, {2 * side, side}, chance(x - step, y, 7)};
    return {{in.x, in.y + float(3 - step) * side}, {side, 2 * side}, chance(x, y + step, 8)};
}
inline Slab rings(V2 p, float side) {  // stones around a middle
    const float far = length(p) / side, ring = whole(far), stones = std::max(1.f, whole(5.2f * (ring + 0.5f)));
    const float round = (angle(p) / (2 * PI) + 0.5f) * stones, wide = 2 * PI * (ring + 0.5f) * side / stones;
    return {{fract(round) * wide, (1 - fract(far)) * side}, {wide, side}, chance(int(round), int(ring), 9)};
}

inline Cell hexagons(V2 p) {  // like `cell`, but in equal hexagons, each half a unit from its edge to its middle
    const V2 unit{1, 1.7320508f};
    Cell found{0, 9, 0};
    for (int k = 0; k < 2; ++k) {
        const V2 q{p.x / unit.x + 0.5f * float(k), p.y / unit.y + 0.5f * float(k)};
        const float x = std::fabs(fract(q.x) - 0.5f) * unit.x, y = std::fabs(fract(q.y) - 0.5f) * unit.y;
        if (const float far = length(V2{x, y}); far < found.middle)
            found = {0.5f - std::max(x, 0.5f * x + 0.8660254f * y), far, hash(int(whole(q.x)), int(whole(q.y)), uint32_t(k))};
    }
    return found;
}

// Brightness of a relief at p, lit from the upper left.
template <class F>
float embossed(F height, V2 p, float reach) {
    return 1 + height(p + V2{reach, 0}) - height(p - V2{reach, 0}) - height(p + V2{0, reach}) + height(p - V2{0, reach});
}
// Brightness of cobbles, one for each unit.
inline float cobbles(V2 p, uint32_t seed) {
    const Cell stone = cell(p, seed);
    const auto high = [seed](V2 q) { return 0.5f * smooth(0, 0.5f, cell(q, seed).edge); };
    return (0.72f + 0.5f * float(stone.id & 255) / 255) * mix(0.3f, 1, smooth(0.02f, 0.13f, stone.edge)) * embossed(high, p, 0.1f);
}
inline float puddles(V2 p, float much, uint32_t seed) { return smooth(0.12f, 0.2f, cloud({p.x * 0.42f, p.y * 0.6f}, 3, seed) + much); }
