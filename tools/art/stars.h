// The twelve star signs, from Aries to Pisces: as symbols, and as stars joined by lines.
#pragma once
#include "painter.h"

// The twelve signs as pens draw them, in a square from -1 to 1.
inline float arc(V2 p, V2 c, float r, float from, float to) {  // angles clockwise from the right
    const V2 q = turn(p - c, -(from + to) / 2);
    const float half = (to - from) / 2, a = std::fabs(angle(q));
    if (a < half) return std::fabs(length(q) - r);
    const V2 end{r * cosine(half), r * sine(half)};
    return length(V2{q.x, std::fabs(q.y)} - end);
}
inline float pen(V2 p, std::initializer_list<V2> path) {
    float d = 9;
    for (const V2* b = path.begin() + 1; b != path.end(); ++b) d = std::min(d, stroke(p, b[-1], *b, 0));
    return d;
}
inline float star_sign(int number, V2 p) {
    const V2 m{std::fabs(p.x), p.y};
    switch (number) {
        case 0:
            return std::min(arc(m, {0.40f, -0.40f}, 0.40f, -PI, 0.5f), pen(p, {{0, -0.4f}, {0, 0.85f}}));
        case 1:
            return std::min(arc(p, {0, 0.35f}, 0.48f, -PI, PI), arc(p, {0, -0.75f}, 0.62f, 0.1f, PI - 0.1f));
        case 2:
            return std::min(pen(m, {{0.32f, -0.7f}, {0.32f, 0.7f}}),
                            std::min(arc(p, {0, -1.9f}, 1.25f, 1.0f, PI - 1.0f), arc(p, {0, 1.9f}, 1.25f, -PI + 1.0f, -1.0f)));
        case 3: {  // two claws, one of them turned upside down
            const auto claw = [](V2 q) { return std::min(arc(q, {-0.48f, -0.22f}, 0.24f, -PI, PI), arc(q, {0.01f, 0.36f}, 1, -2.27f, -0.75f)); };
            return std::min(claw(p), claw(p * -1));
        }
        case 4:
            return std::min({arc(p, {-0.42f, 0.22f}, 0.25f, -PI, PI), arc(p, {0.05f, -0.30f}, 0.46f, -PI - 0.3f, 0.5f),
                             pen(p, {{0.46f, -0.08f}, {0.22f, 0.55f}}), arc(p, {0.45f, 0.60f}, 0.23f, 0.2f, PI)});
        case 5:
            return std::min({pen(p, {{-0.75f, -0.6f}, {-0.75f, 0.6f}}), pen(p, {{-0.25f, -0.5f}, {-0.25f, 0.6f}}),
                             pen(p, {{0.25f, -0.5f}, {0.25f, 0.55f}, {0.7f, 0.85f}}), arc(p, {-0.5f, -0.5f}, 0.25f, -PI, 0),
                             arc(p, {0, -0.5f}, 0.25f, -PI, 0), arc(p, {0.42f, 0.05f}, 0.30f, -1.9f, 1.9f)});
        case 6:
            return std::min(
                {pen(p, {{-0.85f, 0.6f}, {0.85f, 0.6f}}), pen(m, {{0.85f, 0.2f}, {0.28f, 0.2f}}), arc(p, {0, -0.15f}, 0.44f, -PI - 0.9f, 0.9f)});
        case 7:
            return std::min({pen(p, {{-0.75f, -0.6f}, {-0.75f, 0.6f}}), pen(p, {{-0.25f, -0.5f}, {-0.25f, 0.6f}}),
                             pen(p, {{0.25f, -0.5f}, {0.25f, 0.55f}, {0.8f, 0.65f}, {0.6f, 0.4f}}), arc(p, {-0.5f, -0.5f}, 0.25f, -PI, 0),
                             arc(p, {0, -0.5f}, 0.25f, -PI, 0)});
        case 8:
            return std::min(pen(p, {{-0.7f, 0.7f}, {0.7f, -0.7f}}),
                            std::min(pen(p, {{0.05f, -0.7f}, {0.7f, -0.7f}, {0.7f, -0.05f}}), pen(p, {{-0.55f, 0.0f}, {0.05f, 0.6f}})));
        case 9:
            return std::min({pen(p, {{-0.8f, -0.6f}, {-0.45f, 0.5f}, {-0.1f, -0.6f}, {0.15f, 0.3f}}), arc(p, {0.42f, 0.20f}, 0.28f, -PI, PI),
                             pen(p, {{0.15f, 0.3f}, {0.0f, 0.85f}})});
        case 10:
            return std::min(pen({p.x, p.y + 0.3f}, {{-0.8f, 0.15f}, {-0.4f, -0.15f}, {0, 0.15f}, {0.4f, -0.15f}, {0.8f, 0.15f}}),
                            pen({p.x, p.y - 0.3f}, {{-0.8f, 0.15f}, {-0.4f, -0.15f}, {0, 0.15f}, {0.4f, -0.15f}, {0.8f, 0.15f}}));
        default:
            return std::min({arc(m, {1.15f, 0}, 0.8f, PI - 1.1f, PI + 1.1f), pen(p, {{-0.55f, 0}, {0.55f, 0}})});
    }
}

// Stars of each sign, joined by thin lines.
inline const std::vector<std::vector<V2>> FIGURES{{{-0.8f, 0.1f}, {-0.2f, -0.25f}, {0.5f, -0.1f}, {0.8f, 0.3f}},
                                                  {{-0.9f, -0.6f}, {-0.2f, 0}, {0.1f, 0.25f}, {0.5f, 0.1f}, {0.9f, -0.5f}},
                                                  {{-0.4f, -0.8f}, {-0.5f, 0.1f}, {-0.7f, 0.8f}, {0.5f, 0.7f}, {0.4f, 0}, {0.3f, -0.8f}},
                                                  {{-0.7f, -0.5f}, {0, 0}, {0.1f, 0.7f}, {0, 0}, {0.7f, -0.3f}},
                                                  {{-0.8f, 0.5f}, {0.2f, 0.4f}, {0.5f, -0.1f}, {0.3f, -0.6f}, {0.7f, -0.8f}},
                                                  {{-0.8f, -0.4f}, {-0.2f, -0.1f}, {0.2f, -0.5f}, {0.2f, 0.2f}, {0.8f, 0.6f}},
                                                  {{-0.6f, 0.6f}, {-0.5f, -0.3f}, {0.1f, -0.7f}, {0.6f, 0}, {-0.5f, -0.3f}},
                                                  {{-0.8f, -0.7f}, {-0.3f, -0.3f}, {-0.1f, 0.3f}, {0.3f, 0.7f}, {0.8f, 0.4f}},
                                                  {{-0.8f, 0}, {-0.2f, -0.4f}, {0.3f, 0}, {0.1f, 0.6f}, {-0.4f, 0.4f}, {-0.2f, -0.4f}},
                                                  {{-0.8f, -0.5f}, {0.8f, -0.4f}, {0.2f, 0.6f}, {-0.8f, -0.5f}},
                                                  {{-0.9f, -0.2f}, {-0.3f, -0.5f}, {0.2f, -0.1f}, {0.4f, 0.6f}, {0.9f, 0.3f}},
                                                  {{-0.8f, -0.7f}, {-0.3f, 0.6f}, {0.2f, 0.2f}, {0.9f, 0.4f}}};
