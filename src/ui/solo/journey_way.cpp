#include "ui/solo/journey_way.h"
#include "ui/kit/fx_shapes.h"
#include <algorithm>

JourneyWay::JourneyWay(int stage) : _window(Game->journey.window(stage, 7)) {}

static void draw_stars(Canvas& c, Color accent, float t, float energy) {
    const Vec2 view = c.size();
    for (int i = 0; i < 90; ++i) {
        const Vec2 at{std::fmod(float(i) * 0.618034f, 1.f), std::fmod(float(i) * 0.324718f, 1.f)};
        const float phase = 0.9f * float(i % 7), sway = float(3 + 3 * (i % 4)),
                    twinkle = 0.35f + 0.65f * std::abs(std::sin((1.1f + 0.45f * float(i % 5)) * t + phase));
        c.disc({at.x * view.x + std::sin(0.15f * t + phase) * sway, at.y * view.y}, 0.6f + 0.7f * float(i % 3),
            (i % 4 ? Color() : accent).alpha(0.5f * twinkle * energy));
    }
}

void JourneyWay::draw(Canvas& c, Color accent, float t, float energy, float advance) const {
    constexpr float LONGEST_LEG = 132;
    if (energy <= 0.001f || _window.points.empty()) return;
    const Vec2 view = c.size();
    draw_stars(c, accent, t, energy);
    Vec2 least = _window.points[0], most = least;
    for (const Vec2 p : _window.points) {
        least = {std::min(least.x, p.x), std::min(least.y, p.y)};
        most = {std::max(most.x, p.x), std::max(most.y, p.y)};
    }
    const Rect room{0.09f * view.x, 0.54f * view.y, 0.82f * view.x, 0.36f * view.y};   // below the card
    const float scale = std::min(
        {LONGEST_LEG, room.w / std::max(0.001f, most.x - least.x), room.h / std::max(0.001f, most.y - least.y)});
    std::vector<Vec2> points;
    for (const Vec2 p : _window.points) points.push_back(room.center() + (p - (least + most) * 0.5f) * scale);

    const size_t here = size_t(_window.cur_index);
    const Vec2 traveller = here ? points[here - 1] + (points[here] - points[here - 1]) * advance : points[0];
    c.line(points, accent.alpha(0.16f * energy), 3, Edge::smooth);
    if (here) {
        std::vector<Vec2> travelled(points.begin(), points.begin() + int(here));
        travelled.push_back(traveller);
        c.line(travelled, accent.alpha(0.32f * energy), 8, Edge::smooth);
        c.line(travelled, Color().mix(accent, 0.35f).alpha(0.85f * energy), 3, Edge::smooth);
    }
    for (size_t i = 0; i < points.size(); ++i) {
        const Vec2 at = points[i];
        if (i == here) {
            const float radius = 20 + 4 * (0.5f + 0.5f * std::sin(4 * t));
            c.disc(at, radius + 8, accent.alpha(0.18f * energy));
            ring(c, at, radius, accent.alpha(energy), 3);
            c.disc(at, 13, accent.alpha(0.9f * energy));
        } else if (i < here) c.disc(at, 12, accent.alpha(0.85f * energy));
        else ring(c, at, 11, accent.alpha(0.35f * energy), 2);
        const Ink ink{.size = 15,
            .color = Color().alpha((i <= here ? 0.95f : 0.5f) * energy),
            .outline = 3,
            .outline_color = {0, 0, 0, 0.7f * energy}};
        c.text(at + Vec2{0, 5}, std::to_string(_window.first_stage + int(i)), ink, Align::center);
    }
    if (!here) return;
    const float half = 9 + 2 * (0.5f + 0.5f * std::sin(6 * t));
    const Vec2 above = traveller - Vec2{0, 34};   // above the node, whose number stays legible
    const Vec2 diamond[] = {above - Vec2{0, half}, above + Vec2{half, 0}, above + Vec2{0, half}, above - Vec2{half, 0},
        above - Vec2{0, half}};
    soft_light(c, above, half + 14, Color().alpha(0.4f * energy));
    c.polygon(std::span(diamond, 4), Color().alpha(energy), Edge::smooth);
    c.line(diamond, accent.alpha(energy), 2, Edge::smooth);
}

void draw_journey_rush(Canvas& c, Color accent, float t, float energy) {
    if (energy <= 0.001f) return;
    const Vec2 view = c.size(), middle = view * 0.5f;
    const float far = 0.55f * (view.x + view.y);
    soft_light(c, middle, far * (0.65f + 0.35f * energy), accent.alpha(0.35f * energy));
    for (int i = 0; i < 54; ++i) {
        const float angle = TAU * float(i) / 54 + 0.11f * float(i % 9), start = float(20 + 37 * i % 130),
                    length = float(70 + 53 * i % 190), speed = float(230 + 17 * i % 300);
        const float reach = std::fmod(speed * t + 3 * start, far), base = start + reach * (0.55f + 0.7f * energy);
        const float alpha = std::min(0.9f, 0.9f * (1 - reach / far) * energy);
        const Color color = accent.lighter(0.6f * std::min(1.f, 1.3f * base / far)).alpha(alpha);
        c.line(middle + at_angle(angle, base), middle + at_angle(angle, base + length * energy), color,
            (1.5f + float(i % 3)) * (0.6f + 0.9f * energy), Edge::smooth);
    }
    soft_light(c, middle, 3 * (7 + 12 * energy), Color().alpha(0.8f * energy));
}
