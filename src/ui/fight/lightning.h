// Lightning: the way that it takes, and how it looks.
#pragma once
#include "platform/drawing/canvas.h"
#include <vector>

std::vector<Vec2> lightning_way(Vec2 from, Vec2 to, int halvings, float wander);   // wander: to the sides, as a part of its length
void draw_lightning(Canvas&, std::span<const Vec2>, Color, float width);
inline float lightning_light(float part) { return (1 - part) * (part > 0.45f && part < 0.6f ? 0.45f : 1); }   // it flickers once; part: of its life
