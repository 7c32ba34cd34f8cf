// Shots, bursts and the words of a comic.
#include "base/random.h"
#include "core/i18n.h"
#include "ui/campaign/scene_colors.h"
#include "ui/campaign/scene_view.h"
#include "ui/kit/fx_shapes.h"

using SceneColors::INK;

void SceneView::_draw_shots(Canvas& c) const {   // the head arrives first, then the streak shrinks into the target
    for (const EpisodeScene::Shot& shot : _s.shots) {
        const float part = _s.age(shot.start) / EpisodeScene::SHOT_S;
        if (part < 0 || part > 1) continue;
        const Vec2 a = _find(shot.from), way = _find(shot.to) - a, head = a + way * std::min(1.f, 2 * part),
                   tail = a + way * std::clamp(2 * part - 0.9f, 0.f, 1.f);
        const float wide = _h / 200;
        c.line(tail, head, shot.color.alpha(0.35f), 22 * wide, Edge::smooth);
        c.line(tail, head, shot.color, 10 * wide, Edge::smooth);
        c.line(tail, head, Color{1, 1, 1, 0.95f}, 4 * wide, Edge::smooth);
    }
}

void SceneView::_draw_bursts(Canvas& c) const {
    for (const EpisodeScene::Burst& burst : _s.bursts) {
        const float age = _s.age(burst.start);
        if (age < 0) continue;
        const Vec2 at = _find(burst.at);
        const float side = 0.9f * _h * burst.size;
        c.picture(fx_strip(burst.fx).frame_at(age), {at.x - side / 2, at.y - side / 2, side, side});
    }
}

void SceneView::_draw_rockets(Canvas& c) const {
    for (const EpisodeScene::Rocket& rocket : _s.rockets) {
        if (rocket.stopped > 0) continue;
        const float length = 0.3f * _h, height = 0.24f * length;
        for (int i = 0; i < 6; ++i) {
            const float behind = float(i + 1);
            c.disc(_rocket_place(rocket, -0.06f * behind), height * (0.25f + 0.1f * behind),
                {0.85f, 0.85f, 0.9f, 0.5f * (1 - behind / 7)});
        }
        const Vec2 p = _rocket_place(rocket), ahead = _rocket_place(rocket, 0.03f) - p,
                   to = ahead.length() > 0.01f ? ahead : _find(rocket.to) - _find(rocket.from);
        const Transform before = c.set_transform({});
        c.set_transform({.shift = before.shift + p, .turn = std::atan2(to.y, to.x)});
        const Vec2 flame[] = {{-0.5f * length, -0.35f * height},
            {-length * (0.85f + 0.15f * std::fabs(std::sin(47 * _t))), 0}, {-0.5f * length, 0.35f * height}};
        const Vec2 nose[] = {{0.3f * length, -height / 2}, {0.56f * length, 0}, {0.3f * length, height / 2}};
        c.polygon(flame, {1, 0.62f, 0.15f}, Edge::smooth);
        c.fill(Rect{-0.5f * length, -height / 2, 0.8f * length, height}.grown(1.5f), INK);
        c.fill({-0.5f * length, -height / 2, 0.8f * length, height}, {0.95f, 0.95f, 0.98f});
        c.polygon(nose, {0.95f, 0.2f, 0.22f}, Edge::smooth);
        c.set_transform(before);
    }
}

void SceneView::_draw_torpedoes(Canvas& c) const {
    for (const EpisodeScene::Torpedo& torpedo : _s.torpedoes) {
        const Vec2 to = _find({ScenePoint::chest, torpedo.to}), from{_stage.right() + 0.6f * _h, to.y + 0.18f * _h};
        const float part = std::clamp(_s.age(torpedo.start) / EpisodeScene::TORPEDO_S, 0.f, 1.f),
                    u = std::clamp((part - 0.62f) / 0.38f, 0.f, 1.f), rise = u * u * (3 - 2 * u);
        const Vec2 p{
            from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * rise + std::sin(26 * _t) * 0.012f * _h};
        const float length = 0.42f * _h, height = 0.22f * length;
        for (int i = 0; i < 9; ++i) {
            const float b = float(i) / 8;
            ring(c,
                {p.x + 0.5f * length + 1.6f * length * b,
                    p.y + std::sin(9 * _t + 1.7f * float(i)) * 0.6f * height - 0.8f * height * b},
                (0.18f + 0.22f * b) * height, {0.75f, 0.97f, 1, 0.65f * (1 - b)}, 1.5f);
        }
        const Rect hull{p.x - length / 2, p.y - height / 2, length, height};
        const Vec2 nose[] = {{hull.x, hull.y}, {hull.x - 0.9f * height, p.y}, {hull.x, hull.bottom()}};
        const float screw = 1.1f * height * std::fabs(std::sin(40 * _t)) + 2;
        for (const float way : {-1.f, 1.f}) {
            const Vec2 fin[] = {{hull.right() - 0.9f * height, p.y},
                {hull.right() + 0.1f * height, p.y + way * 1.25f * height}, {hull.right() + 0.1f * height, p.y}};
            c.polygon(fin, {0.3f, 0.33f, 0.42f}, Edge::smooth);
        }
        c.fill({hull.right() + 2, p.y - screw / 2, 0.18f * height, screw}, {0.95f, 0.8f, 0.2f});
        c.fill(hull.grown(2), INK);
        c.fill(hull, {0.55f, 0.58f, 0.65f});
        c.fill({hull.x, hull.y, length, 0.3f * height}, {0.75f, 0.78f, 0.85f});
        c.fill({hull.x + 0.18f * length, hull.y, 0.3f * height, height}, {0.95f, 0.8f, 0.2f});
        c.polygon(nose, {0.95f, 0.2f, 0.22f}, Edge::smooth);
    }
}

// ---- BOOM! ----

void SceneView::_draw_callouts(Canvas& c) const {
    const Font font = I18n->display_font();
    for (const EpisodeScene::Callout& word : _s.callouts) {
        const float age = _s.age(word.start), alpha = std::clamp((1 - age) / 0.3f, 0.f, 1.f);
        const float scale = age < 0.09f ? 0.3f + 0.92f * age / 0.09f
                          : age < 0.21f ? 1.22f - 0.22f * (age - 0.09f) / 0.12f
                                        : 1,
                    radius = 0.46f * _h * scale;
        Vec2 at = _find(word.at) - Vec2{0, 0.15f * _h * age};
        const auto inside = [](float v, float low, float high) { return std::clamp(v, low, std::max(low, high)); };
        at = {inside(at.x, _stage.x + 1.2f * radius, _stage.right() - 1.2f * radius),
            inside(at.y, _stage.y + 0.9f * radius, _stage.bottom() - 0.9f * radius)};
        const Transform before = c.set_transform({});
        c.set_transform({.shift = before.shift + at, .turn = word.tilt});
        Random random(word.seed);
        std::array<Vec2, 26> star, rim;
        for (size_t i = 0; i < star.size(); ++i) {
            const float reach = radius * (i % 2 ? 0.6f : 1) * random.real(0.86f, 1.1f),
                        angle = TAU * float(i) / float(star.size());
            star[i] = {std::cos(angle) * reach * 1.3f, std::sin(angle) * reach * 0.86f};
            rim[i] = star[i] * (1 + 5 / std::max(1.f, star[i].length()));
        }
        c.polygon(rim, INK.alpha(alpha), Edge::smooth);
        c.polygon(star, word.fill.alpha(alpha), Edge::smooth);
        const float step = std::max(4.f, 0.16f * radius);
        for (int row = -4; row <= 4; ++row)   // printed dots, smaller toward the edge
            for (int column = -7; column <= 7; ++column) {
                const Vec2 dot{(float(column) + (row % 2 ? 0.5f : 0)) * step, float(row) * step};
                const float out = std::pow(dot.x / (1.05f * radius), 2.f) + std::pow(dot.y / (0.62f * radius), 2.f);
                if (out < 1)
                    c.disc(dot, 0.26f * step * (1 - 0.6f * out), word.fill.lighter(0.35f).alpha(0.55f * alpha));
            }
        float size = std::max(12.f, std::floor(0.62f * radius));
        if (const float width = font.width(word.text, size); width > 2.1f * radius) size *= 2.1f * radius / width;
        c.text({0, 0.35f * size}, word.text,
            {.size = size,
                .color = word.ink.alpha(alpha),
                .font = font,
                .outline = 0.16f * size,
                .outline_color = INK.alpha(alpha)},
            Align::center);
        c.set_transform(before);
    }
}
