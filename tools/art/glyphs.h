// The signs of the special blocks, one family for sheets, icons and capsules. Unit: the sign's radius, y downward.
#pragma once
#include "painter.h"

inline float arrow(V2 p, V2 a, V2 b, float w) {
    const V2 d = (b - a) * (1 / length(b - a)), n{-d.y, d.x}, back = b - d * 0.62f;
    return std::min({stroke(p, a, b, w), stroke(p, b, back + n * 0.46f, w), stroke(p, b, back - n * 0.46f, w)});
}

inline float glyph(int code, V2 p) {  // distance to the sign of a special block, 6 to 21
    const float w = 0.34f;
    const auto line = [&](V2 a, V2 b, float k = 1) { return stroke(p, a, b, w * k); };
    switch (code) {
        case 6:
            return std::min(line({-0.9f, 0}, {0.9f, 0}), line({0, -0.9f}, {0, 0.9f}));
        case 7:
            return line({-0.85f, 0}, {0.85f, 0}, 1.5f);
        case 8:
            return std::min({line({-0.95f, 0}, {0.95f, 0}), line({-0.48f, -0.82f}, {0.48f, 0.82f}), line({0.48f, -0.82f}, {-0.48f, 0.82f})});
        case 9:
            return std::min(circle({std::fabs(p.x) - 0.62f, std::fabs(p.y) - 0.62f}, 0.29f), circle(p, 0.29f));
        case 10:
            return std::min(arrow(p, {-0.95f, -0.48f}, {0.95f, -0.48f}, 0.28f), arrow(p, {0.95f, 0.48f}, {-0.95f, 0.48f}, 0.28f));
        case 11:
            return std::min(std::fabs(circle(p, 0.84f)) - w / 2, line({-0.55f, 0.55f}, {0.55f, -0.55f}));
        case 12:
            return arrow(p, {0, -0.95f}, {0, 0.9f}, w);
        case 13:
            return std::min({line({-1, 0.55f}, {-0.5f, -0.55f}), line({-0.5f, -0.55f}, {0, 0.55f}), line({0, 0.55f}, {0.5f, -0.55f}),
                             line({0.5f, -0.55f}, {1, 0.55f})});
        case 14:
            return std::min(
                {circle(p - V2{-0.08f, 0.25f}, 0.70f), line({0.3f, -0.35f}, {0.55f, -0.65f}, 0.8f), circle(p - V2{0.68f, -0.78f}, 0.22f)});
        case 15:
            return std::min({line({-0.68f, -0.8f}, {-0.68f, 0.8f}), line({0, -0.8f}, {0, 0.8f}), line({0.68f, -0.8f}, {0.68f, 0.8f})});
        case 16:
            return arrow(p, {0.95f, 0}, {-0.9f, 0}, w);
        case 17: {  // most of a ring, its end an arrow
            const float ring = std::max(std::fabs(circle(p, 0.78f)) - w * 0.45f, std::min(0.2f - p.y, -p.x));
            return std::min({ring, line({-0.78f, 0.1f}, {-1.12f, 0.5f}, 0.8f), line({-0.78f, 0.1f}, {-0.40f, 0.45f}, 0.8f)});
        }
        case 18:
            return std::min({std::max(std::fabs(circle(p - V2{0, 0.55f}, 1.02f)) - 0.14f, p.y),
                             std::max(std::fabs(circle(p - V2{0, -0.55f}, 1.02f)) - 0.14f, -p.y), circle(p, 0.26f),
                             line({-0.8f, 0.8f}, {0.8f, -0.8f}, 0.7f)});
        case 19:
            return std::min({line({-0.9f, -0.85f}, {0.9f, -0.85f}, 0.7f), line({-0.9f, 0}, {0.9f, 0}, 0.7f),
                             line({-0.9f, 0.85f}, {0.9f, 0.85f}, 0.7f), line({0.25f, -0.85f}, {0.25f, 0}, 0.7f),
                             line({-0.35f, 0}, {-0.35f, 0.85f}, 0.7f)});
        case 20:
            return std::fabs(polygon(p, {{0, -0.86f}, {0.76f, -0.64f}, {0.72f, 0.12f}, {0, 0.94f}, {-0.72f, 0.12f}, {-0.76f, -0.64f}})) - w * 0.42f;
        case 21: {
            const float a = std::min({box(p - V2{-0.62f, 0.06f}, {0.27f, 0.27f}, 0.05f), box(p - V2{0, 0.06f}, {0.27f, 0.27f}, 0.05f),
                                      box(p - V2{0, 0.68f}, {0.27f, 0.27f}, 0.05f)});
            return std::min(a, std::fabs(box(p - V2{0.62f, -0.56f}, {0.22f, 0.22f}, 0.05f)) - 0.08f);
        }
    }
    return 1;
}

inline Col special_ink(int code) {  // the game's own colours of the special blocks
    static const Col INKS[] = {tint(0.4f, 1, 0.5f),      tint(0.5f, 0.8f, 1),       tint(1, 0.3f, 0.3f),    tint(1, 0.6f, 0.2f),
                               tint(0.9f, 0.4f, 1),      tint(0.7f, 0.7f, 0.8f),    tint(0.3f, 0.9f, 0.9f), tint(1, 0.8f, 0.3f),
                               tint(1, 0.45f, 0.1f),     tint(0.95f, 0.95f, 1),     tint(0.6f, 1, 1),       tint(1, 0.5f, 0.85f),
                               tint(0.55f, 0.5f, 0.75f), tint(0.62f, 0.66f, 0.72f), tint(0.4f, 0.9f, 1),    tint(0.7f, 1, 0.35f)};
    return INKS[code - 6];
}
