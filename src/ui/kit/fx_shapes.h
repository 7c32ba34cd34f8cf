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
// Two arms at each corner, along the rectangle's edges; arms below 0 point away from the rectangle
void corner_marks(Canvas&, Rect, float arm, Color, float width);
void soft_light(Canvas&, Vec2 center, float radius, Color);   // brightest in the middle, gone at the radius
// A pool of light on the ground, or a shadow if the colour is dark
void soft_ellipse(Canvas&, Vec2 center, Vec2 radius, Color);
void draw_cloud(Canvas&, Rect, Rect inside, Color);   // the cloud is cut off at the edges of `inside`

// A block that flies loose, with the same lit edges as the blocks of a field.
void loose_block(Canvas&, Vec2 center, float half, float angle, Color);

// A line whose width and colour change from point to point, without seams.
struct TrailPoint {
    Vec2 at;
    float width;
    Color color;
};
void trail(Canvas&, std::span<const TrailPoint>);
// Fades from its middle line to both sides, and is twice as wide as a plain trail
void glowing_trail(Canvas&, std::span<const TrailPoint>);
