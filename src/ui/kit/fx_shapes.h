// Shapes that several effects draw, and the clock by which they pulse.
#pragma once
#include "platform/drawing/canvas.h"
#include <array>

inline Vec2 at_angle(float angle, float distance = 1) {
    return {std::cos(angle) * distance, std::sin(angle) * distance};
}
float swing(double per_ms, double phase = 0);   // -1 to 1 and back, as time passes

std::array<Vec2, 4> turned_square(Vec2 center, float half, float angle);
void turned_outline(Canvas&, const std::array<Vec2, 4>& square, Color, float width);
void ring(Canvas&, Vec2 center, float radius, Color, float width);
// Along its edges; an arm below 0 points away from it
void corner_marks(Canvas&, Rect, float arm, Color, float width);
void soft_light(Canvas&, Vec2 center, float radius, Color);   // brightest in the middle, gone at the radius
// On the ground: a pool of light, or with a dark colour a shadow
void soft_ellipse(Canvas&, Vec2 center, Vec2 radius, Color);
void draw_cloud(Canvas&, Rect, Rect inside, Color);   // what lies outside is cut off

// A cell of a field that has come loose, its edges lit like those of every solid block.
void loose_block(Canvas&, Vec2 center, float half, float angle, Color);

// A line whose width and colour change on the way, without seams where its parts meet.
struct TrailPoint {
    Vec2 at;
    float width;
    Color color;
};
void trail(Canvas&, std::span<const TrailPoint>);
// Fades from its middle to both sides, so it reaches twice as far
void glowing_trail(Canvas&, std::span<const TrailPoint>);
