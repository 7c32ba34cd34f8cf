// What all painters of the animated background share. Positions follow from the clock and from fixed numbers that are
// scattered by a particle's number.
#pragma once
#include "platform/drawing/canvas.h"
#include <algorithm>

inline float part_of(double value) { return float(value - std::floor(value)); }
// 0 to 1
inline float scatter(int i, double salt) { return part_of(std::sin(double(i) * 12.9898 + salt) * 43758.5453); }

struct SceneBrush {
    Canvas& c;
    const float w, h;        // of the whole background
    const double t;          // seconds of its clock
    const double scrolled;   // of the floor grid
    const float flare, energy;

    float wave(double speed, double shift = 0) const { return float(std::sin(t * speed + shift)); }
    float pulse(double speed, double shift = 0) const { return 0.5f + 0.5f * wave(speed, shift); }
    void floor_grid(float strength) const;   // comes closer from the horizon
    float horizon() const { return 0.46f * h; }
};

// of the ball of "Amigo", from its top left corner
struct BallPlace {
    Vec2 at;
    float side;
};
BallPlace ball_place(Vec2 background, double t);

void draw_theme_overlay(const SceneBrush&, std::string_view theme, float strength);
bool draw_demo_scene(const SceneBrush&, std::string_view theme);   // false: that theme has none
