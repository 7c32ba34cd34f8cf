// Pictures in large dots and few colours: draw a small picture, one pixel for each dot; in_dots() then gives it the few
// colours and enlarges it.
#pragma once
#include "pieces.h"

inline float order(int x, int y) {  // thresholds from -0.5 to 0.5 for a dither pattern of four by four dots
    static const int GRID[] = {0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5};
    return (float(GRID[(y & 3) * 4 + (x & 3)]) + 0.5f) / 16 - 0.5f;
}

inline Image in_dots(const Image& scene, std::span<const Col> colours, int side, float mixing) {
    Image matched(scene.w, scene.h);
    for (int y = 0; y < scene.h; ++y)
        for (int x = 0; x < scene.w; ++x) {
            const Col c = scene.at(x, y);
            const float k = 1 + mixing * order(x, y);
            float best = 1e9f;
            for (const Col& o : colours) {
                const float r = std::sqrt(c.r * k) - std::sqrt(o.r), g = std::sqrt(c.g * k) - std::sqrt(o.g), b = std::sqrt(c.b * k) - std::sqrt(o.b);
                if (const float d = 2 * r * r + 4 * g * g + 3 * b * b; d < best) best = d, matched.at(x, y) = solid(o);
            }
        }
    Image out(scene.w * side, scene.h * side);
    out.paint(out.all(), [&](V2 p) { return matched.at(int(p.x) / side, int(p.y) / side); });
    return out;
}
