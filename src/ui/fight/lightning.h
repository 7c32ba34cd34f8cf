// Lightning: the way that it takes, and how it looks.
#pragma once
#include "platform/drawing/canvas.h"
#include <vector>

// wander: to the sides, as a part of its length
std::vector<Vec2> lightning_way(Vec2 from, Vec2 to, int halvings, float wander);
void draw_lightning(Canvas&, std::span<const Vec2>, Color, float width);
// It flickers once; part: of its life
inline float lightning_light(float part) { return (1 - part) * (part > 0.45f && part < 0.6f ? 0.45f : 1); }
