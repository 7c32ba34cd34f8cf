// Areas of any form, in pixels.
#pragma once
#include "platform/drawing/strokes.h"
#include <span>

struct PolygonCorner {
    Vec2 at;
    uint16_t u, v;
    PackedColor paint;
};

inline float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline Vec2 unit(Vec2 v) {
    const float length = v.length();
    return length > 0 ? v * (1 / length) : Vec2{};
}

float area_of(std::span<const PolygonCorner>);   // below 0 when they run the other way
void fill_polygon(Strokes&, std::span<const PolygonCorner>);
// Its edge fades over one pixel, half of it outside
void fill_smooth_polygon(Strokes&, std::vector<PolygonCorner>);

// out: to the outline that lies 1 further out
struct RimPoint {
    Vec2 at, out;
};
// Clockwise from the left end of the top left corner
std::vector<RimPoint> round_outline(const Rect&, const Corners&, float pixels_a_unit);
