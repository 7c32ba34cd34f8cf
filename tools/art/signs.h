// Signs as flat shapes, in a square from -0.65 to 0.65: stamped from metal on badges, cut from plastic on cards.
#pragma once
#include "toys.h"

using Flat = float (*)(V2);

inline float star(V2 p, float r, int points, float deep) {
    // All points of the star are alike: k is the angle within one of them.
    const float step = PI / float(points), a = angle({-p.y, p.x}), k = std::fabs(fract(a / (2 * step) + 0.5f) - 0.5f) * 2 * step;
    const V2 q = V2{cosine(k), sine(k)} * length(p), tip{r, 0}, in{r * deep * cosine(step), r * deep * sine(step)}, e = in - tip;
    return (e.x * (q.y - tip.y) - e.y * (q.x - tip.x)) / length(e) * -1;
}
inline float bolt(V2 p) {
    return polygon(p, {{0.14f, -0.62f}, {-0.34f, 0.10f}, {-0.04f, 0.10f}, {-0.16f, 0.62f}, {0.34f, -0.14f}, {0.05f, -0.14f}}) - 0.03f;
}
inline float shield(V2 p) {
    return polygon(p, {{0, -0.58f}, {0.50f, -0.42f}, {0.46f, 0.14f}, {0, 0.62f}, {-0.46f, 0.14f}, {-0.50f, -0.42f}}) - 0.02f;
}
inline float flame(V2 p) {
    const float body = join(circle(p - V2{0, 0.24f}, 0.36f), polygon(p, {{0.08f, -0.66f}, {0.34f, 0.16f}, {-0.34f, 0.12f}}), 0.14f);
    return join(body, polygon(p, {{-0.36f, -0.26f}, {-0.04f, 0.2f}, {-0.36f, 0.3f}}), 0.10f);
}
inline float gem(V2 p) { return polygon(p, {{-0.32f, -0.42f}, {0.32f, -0.42f}, {0.60f, -0.10f}, {0, 0.56f}, {-0.60f, -0.10f}}) - 0.02f; }
inline float cloud_shape(V2 p) {
    return join(join(circle(p - V2{-0.30f, -0.16f}, 0.23f), circle(p - V2{0.04f, -0.32f}, 0.30f), 0.06f),
                join(circle(p - V2{0.36f, -0.14f}, 0.21f), box(p - V2{0.02f, -0.08f}, {0.42f, 0.14f}, 0.1f), 0.06f), 0.06f);
}
inline float mountain(V2 p) {
    return std::min(polygon(p, {{-0.16f, -0.46f}, {0.38f, 0.46f}, {-0.66f, 0.46f}}), polygon(p, {{0.30f, -0.12f}, {0.66f, 0.46f}, {-0.1f, 0.46f}})) -
           0.01f;
}
inline float sun_rays(V2 p, V2 at) {
    const V2 q = p - at;
    const float step = PI / 6, a = whole(angle(q) / step + 0.5f) * step;
    const V2 r = turn(q, -a);
    return std::min(circle(q, 0.24f), box(r - V2{0.42f, 0}, {0.09f, 0.045f}, 0.02f));
}
inline float cells(V2 p, std::initializer_list<V2> at, float side) {
    float d = 9;
    for (const V2 c : at) d = std::min(d, box(p - c * side, {side / 2 - 0.015f, side / 2 - 0.015f}, 0.03f));
    return d;
}
inline float heart(V2 p) {
    const V2 m{std::fabs(p.x), p.y};
    return join(circle(m - V2{0.28f, -0.20f}, 0.33f), polygon(p, {{-0.56f, -0.04f}, {0, -0.30f}, {0.56f, -0.04f}, {0, 0.62f}}), 0.06f);
}
inline float stopwatch(V2 p) {
    return std::min({circle(p - V2{0, 0.10f}, 0.50f), box(p - V2{0, -0.50f}, {0.09f, 0.12f}, 0.03f),
                     box(turn(p - V2{0, 0.10f}, -0.75f) - V2{0, -0.56f}, {0.07f, 0.08f}, 0.02f)});
}
inline float speech(V2 p) {
    return std::min(box(p - V2{0, -0.10f}, {0.62f, 0.42f}, 0.16f), polygon(p, {{-0.36f, 0.26f}, {0.02f, 0.26f}, {-0.42f, 0.62f}}));
}
inline float hourglass(V2 p) {
    const V2 m{std::fabs(p.x), std::fabs(p.y)};
    return std::min(box(m - V2{0, 0.56f}, {0.44f, 0.08f}, 0.03f),
                    polygon(m, {{-0.1f, -0.1f}, {0.07f, -0.1f}, {0.07f, 0.04f}, {0.36f, 0.36f}, {0.36f, 0.6f}, {-0.1f, 0.6f}}));
}
