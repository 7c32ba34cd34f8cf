// Shapes that several effects draw.
#pragma once
#include "platform/canvas.h"
#include <array>

inline Vec2 at_angle(float angle, float distance = 1) { return {std::cos(angle) * distance, std::sin(angle) * distance}; }

inline std::array<Vec2, 4> turned_square(Vec2 center, float half, float angle) {
    const Vec2 p = at_angle(angle, half), q{-p.y, p.x};      // to the middles of two sides
    return {center - p - q, center + p - q, center + p + q, center - p + q};
}
inline void turned_outline(Canvas& canvas, const std::array<Vec2, 4>& square, Color color, float width) {
    const Vec2 closed[] = {square[0], square[1], square[2], square[3], square[0]};
    canvas.line(closed, color, width, Edge::smooth);
}
inline void ring(Canvas& canvas, Vec2 center, float radius, Color color, float width, int points = 0) {
    if (radius > 0) canvas.line(arc(center, radius, 0, TAU, points), color, width, Edge::smooth);
}
