// Tools for solid toys: parts with different surfaces, crowns, and rotations.
#pragma once
#include "painter.h"

// The nearest of several parts: Nearest(0, head).or_part(1, hat)
struct Nearest {
    int part;
    float distance;
    Nearest(int number, float d) : part(number), distance(d) {}
    Nearest or_part(int number, float d) const { return d < distance ? Nearest(number, d) : *this; }
};

inline float head(V3 p, V3 half = {0.98f, 0.80f, 0.74f}, float round = 0.36f) { return brick(p, half, round); }
inline V3 mirrored(V3 p) { return {std::fabs(p.x), p.y, p.z}; }
inline V3 turned_y(V3 p, float angle) {  // about the upright axis
    const V2 q = turn({p.x, p.z}, angle);
    return {q.x, p.y, q.y};
}

inline float crown(V2 p) {  // a flat crown, one unit wide
    const V2 m{std::fabs(p.x), p.y};
    const float body = polygon(m, {{-0.2f, -0.42f}, {0, -0.42f}, {0.26f, 0.02f}, {0.62f, -0.30f}, {0.50f, 0.42f}, {-0.2f, 0.42f}});
    return std::min({body, circle(m - V2{0, -0.47f}, 0.095f), circle(m - V2{0.63f, -0.33f}, 0.085f)}) - 0.02f;
}
inline float crown_around(V3 p) {  // a solid crown, seen from below its edge; about one unit wide
    const float r = length(V2{p.x, p.z}), turn_of = angle({p.x, p.z}) / (2 * PI) * 8, zig = std::fabs(fract(turn_of) - 0.5f) * 2;
    const float top = -0.12f - 0.30f * zig;
    const float ring = std::max({std::fabs(r - 0.60f - 0.10f * (0.2f - p.y)) - 0.055f, top - p.y, p.y - 0.24f}) * 0.7f;
    return ring - 0.02f;
}
