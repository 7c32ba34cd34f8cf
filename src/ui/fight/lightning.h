// Lightning: the points that a bolt passes, and how the bolt looks.
#pragma once
#include "platform/drawing/canvas.h"
#include <vector>

// wander: how far the bolt strays sideways, as a part of its length
std::vector<Vec2> lightning_way(Vec2 from, Vec2 to, int halvings, float wander);
void draw_lightning(Canvas&, std::span<const Vec2>, Color, float width);
// How bright a bolt is, which flickers once; part: of its life, 0 to 1
inline float lightning_light(float part) { return (1 - part) * (part > 0.45f && part < 0.6f ? 0.45f : 1); }
