// What all painters of the animated background share. A particle's position is computed from the clock and from random
// numbers, which scatter() makes from the particle's index, the same in every frame.
#pragma once
#include "platform/drawing/canvas.h"
#include <algorithm>

inline float part_of(double value) { return float(value - std::floor(value)); }
// The fixed random number of particle `i`, 0 to 1; each `salt` gives another one
inline float scatter(int i, double salt) { return part_of(std::sin(double(i) * 12.9898 + salt) * 43758.5453); }

struct SceneBrush {
    Canvas& c;
    const float w, h;        // size of the whole background
    const double t;          // seconds of the background's clock
    const double scrolled;   // how far the floor grid has scrolled
    const float flare, energy;

    float wave(double speed, double shift = 0) const { return float(std::sin(t * speed + shift)); }
    float pulse(double speed, double shift = 0) const { return 0.5f + 0.5f * wave(speed, shift); }
    void floor_grid(float strength) const;   // a grid that moves from the horizon toward the player
    float horizon() const { return 0.46f * h; }
};

// The bouncing ball of the theme "Amigo": its top left corner and its width
struct BallPlace {
    Vec2 at;
    float side;
};
BallPlace ball_place(Vec2 background, double t);

void draw_theme_overlay(const SceneBrush&, std::string_view theme, float strength);
bool draw_demo_scene(const SceneBrush&, std::string_view theme);   // false: that theme has none
