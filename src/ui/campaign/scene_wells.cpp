// What passes between the stage and the player's well, and the marks that dangers leave on it.
#include "base/random.h"
#include "game/game.h"
#include "ui/campaign/scene_colors.h"
#include "ui/campaign/scene_view.h"
#include "ui/field/board_view.h"
#include "ui/kit/fx_shapes.h"
#include "ui/play/game_view.h"
#include "ui/play/hud.h"

using namespace SceneColors;

Rect SceneView::_well() const { return _game.board_view->rect_in(*this, _game.board_view->field_rect_local()); }

// Cleared rows send a light to the member on point, and a hit on the squad sends one back to the new garbage row.
void SceneView::_draw_lights(Canvas& c) const {
    const Rect well = _well();
    if (well.w < 20) return;
    const float row_height = well.h / float(GameRules::H);
    for (const EpisodeScene::Light& light : _s.lights) {
        const float part = _s.age(light.start) / EpisodeScene::LIGHT_S,
                    fade = std::clamp((light.comes_in ? 2.2f : 1.7f) - part, 0.f, 1.f);
        if (part < 0 || fade <= 0) continue;
        const Vec2 who = _find({ScenePoint::chest, light.to});
        const Color color = light.comes_in ? VEIL : SQUAD;
        for (const int row : light.rows) {
            const Vec2 edge{well.right(), well.y + (float(row) - 0.5f) * row_height},
                from = light.comes_in ? who : edge, way = (light.comes_in ? edge : who) - from;
            const auto at = [&](float u) {
                u = std::clamp(u, 0.f, 1.f);
                return from + way * u - Vec2{0, 0.12f * std::fabs(way.x) * 4 * u * (1 - u)};
            };
            std::array<TrailPoint, 9> points;
            for (size_t i = 0; i < points.size(); ++i) {
                const float f = float(i) / 8;
                points[i] = {at(part - 0.7f * (1 - f)), 3 + 13 * f, color.alpha(fade * f)};
            }
            if (part < 1.7f) trail(c, points);
            soft_light(c, at(part), 40, color.alpha(fade));
            if (part < 1) c.disc(at(part), 8, Color{1, 1, 1, fade});
            if (!light.comes_in) soft_light(c, edge, 34, color.alpha(std::clamp(1 - part, 0.f, 1.f)));
        }
        if (light.comes_in && part > 0.8f)
            c.fill({well.x, well.bottom() - row_height, well.w, row_height}, VEIL.alpha(0.5f * fade));
    }
}

void SceneView::_draw_bolts(Canvas& c) const {
    const Vec2 to = _well().center();
    for (const EpisodeScene::Bolt& bolt : _s.bolts) {
        const float part = std::clamp(_s.age(bolt.start) / EpisodeScene::BOLT_S, 0.f, 1.f);
        if (part >= 1) {
            const FxStrip& burst = fx_strip(bolt.burst);
            const float side = 1.44f * _h, age = _s.age(bolt.start) - EpisodeScene::BOLT_S;
            if (age < burst.seconds()) c.picture(burst.frame_at(age), {to.x - side / 2, to.y - side / 2, side, side});
            continue;
        }
        const Vec2 from = _find(bolt.from);
        const auto at = [&](float u) {
            return from + (to - from) * u - Vec2{0, 0.22f * std::fabs(to.x - from.x) * 4 * u * (1 - u)};
        };
        std::array<TrailPoint, 13> points;
        for (size_t i = 0; i < points.size(); ++i)
            points[i] = {at(part * float(i) / 12), 2 + 10 * float(i) / 12, bolt.color.alpha(0.9f * float(i) / 12)};
        trail(c, points);
        soft_light(c, at(part), 34, bolt.color);
        c.disc(at(part), 9, Color{1, 1, 1, 0.95f});
    }
}

// ---- Marks on the well ----

void SceneView::_draw_well_marks(Canvas& c) const {
    const Rect well = _well();
    if (!_rules || _rules->done || well.w < 20) return;
    if (_s.kind == "stealth") _mark_listening(c, well);
    if (_s.kind == "chase") _mark_mine(c, well);
    if (_rules->darkened()) _mark_dark(c, well);
    if (Game->tricks.on("mirror")) _mark_mirror(c, well);
    if (Game->tricks.on("crosswind")) _mark_wind(c, well);
    if (Game->tricks.on("clothesline")) _mark_lock(c, well);
    if (Game->tricks.on("pounce")) _mark_preview(c);
}
Rect SceneView::_piece() const { return _game.board_view->rect_in(*this, _game.board_view->active_piece_rect_local()); }

void SceneView::_mark_listening(Canvas& c, Rect well) const {
    const bool light = _lit_by_lamps();
    const Color color = light ? LAMP : SONAR;
    if (_rules->pinging()) {
        c.fill(well, color.alpha(0.06f));
        c.outline(well, color.alpha(0.55f + 0.35f * std::sin(14 * _t)), 3);
        if (light) {
            const float x = wrap(0.9f * _t, 1) * well.w, left = std::max(0.f, x - 0.18f * well.w),
                        right = std::min(well.w, x + 0.18f * well.w);
            c.fill({well.x + left, well.y, right - left, well.h}, color.alpha(0.1f));
        }
    } else if (_ping_comes())
        c.outline(well, color.alpha(0.15f + 0.35f * std::fabs(std::sin(light ? 26 * _t : 12 * _t))), 3);
    if (const float left = 1 - _s.age(_s.heard) / 0.6f; left > 0 && left <= 1) {
        c.fill(well, VEIL.alpha(0.14f * left));
        c.outline(well, VEIL.alpha(0.9f * left), 4);
    }
}

void SceneView::_mark_mine(Canvas& c, Rect well) const {   // the mine that arrives first, with its seconds
    const auto mine = std::find_if(_s.mines.begin(), _s.mines.end(), [](auto& one) { return one.stopped <= 0; });
    if (mine == _s.mines.end()) return;
    const float cell = well.w / float(GameRules::W), near = _s.way(*mine),
                beat = 0.5f + 0.5f * std::sin(_t * (8 + 18 * near));
    const Vec2 at{well.x + 1.2f * cell, well.y + 1.3f * cell};
    c.outline(well, MINE.alpha(0.25f + 0.55f * beat), 2 + 2 * near);
    _draw_mine(c, at, 0.55f * cell);
    const Ink ink{.size = _fs(14), .color = Color{1, 0.85f, 0.87f}, .shadow = {0, 0, 0, 0.9f}, .shadow_width = 2};
    c.text(at + Vec2{0.95f * cell, 0.3f * cell}, fmt("%.1f", (1 - near) * mine->seconds), ink);
}

void SceneView::_mark_dark(Canvas& c, Rect well) const {   // the well is dark but for the falling piece
    const float part = std::clamp(_s.age(_s.darkened) / 0.35f, 0.f, 1.f);
    const Color dark{0.04f, 0.015f, 0.09f, 0.93f * part};
    const Rect piece = _piece(), lit = piece.grown(0.7f * well.w / float(GameRules::W));
    if (piece.w <= 0) c.fill(well, dark);
    else {
        const float left = std::max(well.x, lit.x), right = std::min(well.right(), lit.right());
        const float top = std::clamp(lit.y, well.y, well.bottom()),
                    bottom = std::clamp(lit.bottom(), top, well.bottom());
        c.fill({well.x, well.y, well.w, top - well.y}, dark);
        c.fill({well.x, bottom, well.w, well.bottom() - bottom}, dark);
        c.fill({well.x, top, left - well.x, bottom - top}, dark);
        c.fill({right, top, well.right() - right, bottom - top}, dark);
    }
    c.outline(well, {0.75f, 0.45f, 1, (0.45f + 0.25f * std::sin(6 * _t)) * part}, 3);
}

void SceneView::_mark_mirror(Canvas& c, Rect well) const {   // three arrows on each wall, into the well
    const float cell = well.w / float(GameRules::W), lit = std::clamp(1 - _s.age(_s.mirrored) / 0.45f, 0.f, 1.f),
                rest = 0.3f + 0.1f * std::sin(5 * _t);
    for (const float way : {1.f, -1.f}) {
        const float own = int(way) == _s.mirror_dir ? lit : 0.35f * lit, shake = 0.25f * own * std::sin(30 * _t);
        const float x = (way > 0 ? well.x : well.right()) + way * (0.55f + shake) * cell;
        for (const float down : {0.32f, 0.5f, 0.68f}) {
            const float y = well.y + down * well.h;
            const Vec2 arrow[] = {{x - way * 0.22f * cell, y - 0.4f * cell}, {x + way * 0.32f * cell, y},
                {x - way * 0.22f * cell, y + 0.4f * cell}};
            c.line(arrow, INK.alpha(0.8f), 7, Edge::smooth);
            c.line(arrow, {0.95f, 0.5f, 1, std::min(0.95f, rest + 0.75f * own)}, 3.5f, Edge::smooth);
        }
    }
}

void SceneView::_mark_wind(Canvas& c, Rect well) const {
    const float cell = well.w / float(GameRules::W), gust = std::clamp(1 - _s.age(_s.blown) / 0.6f, 0.f, 1.f),
                way = float(_s.gust_dir);
    for (int i = 0; i < 11; ++i) {
        const float s = 0.6180339f * float(i), speed = 1.1f + wrap(5.3f * s, 0.7f),
                    phase = wrap(_t * speed * (1 + 1.6f * gust) + 3.1f * s, 1);
        const float length = well.w * (0.22f + 0.16f * wrap(7.7f * s, 1)) * (1 + 0.6f * gust),
                    y = well.y + well.h * wrap(1.7f * s + 0.05f, 1);
        const float head = (way > 0 ? well.x - length : well.right() + length) + way * phase * (well.w + 2 * length),
                    tail = head - way * length;
        const float from = std::clamp(std::min(head, tail), well.x, well.right()),
                    to = std::clamp(std::max(head, tail), well.x, well.right());
        if (to - from > 2)
            c.line({from, y}, {to, y + std::sin(6 * _t + 9 * s) * 0.12f * cell}, {0.93f, 0.87f, 1, 0.3f + 0.4f * gust},
                2, Edge::smooth);
    }
}

void SceneView::_mark_lock(Canvas& c, Rect well) const {   // shows for a moment that a turn was refused
    const float age = _s.age(_s.locked), alpha = std::clamp((0.5f - age) / 0.2f, 0.f, 1.f);
    const Rect piece = _piece();
    if (age < 0 || alpha <= 0 || piece.w <= 0) return;
    const float size = 1.5f * well.w / float(GameRules::W) * (1 + 0.3f * std::max(0.f, 1 - age / 0.1f));
    const Vec2 at = piece.center();
    const Color ink = INK.alpha(alpha), red{0.95f, 0.2f, 0.26f, alpha};
    const Rect body{at.x - 0.36f * size, at.y - 0.12f * size, 0.72f * size, 0.52f * size};
    const auto shackle = arc({at.x, body.y}, 0.24f * size, TAU / 2, TAU);
    c.outline(piece.grown(3), VEIL.alpha(0.85f * alpha), 3);
    c.line(shackle, ink, 0.15f * size + 4, Edge::smooth);
    c.line(shackle, red, 0.15f * size, Edge::smooth);
    c.box(body.grown(2), {.fill = ink, .radius = 4});
    c.box(body, {.fill = red, .radius = 3});
    c.fill({body.x, body.y, body.w, 0.1f * size}, red.lighter(0.35f));
    c.disc(body.center(), 0.07f * size, ink);
    c.fill({at.x - 0.03f * size, body.center().y, 0.06f * size, 0.15f * size}, ink);
}

void SceneView::_mark_preview(Canvas& c) const {   // static covers a preview that lies
    const Rect r = _game.hud->rect_in(*this, _game.hud->next_rect());
    if (r.w <= 8 || r.h <= 8) return;
    Random random(uint64_t(24 * _t));   // the same within each 24th of a second
    c.fill(r, {0.2f, 1, 0.45f, 0.09f});
    for (int i = std::clamp(int(r.w * r.h / 60), 40, 320); i > 0; --i) {
        const float gray = random.real(0.2f, 1), x = r.x + random.real() * (r.w - 2),
                    y = r.y + random.real() * (r.h - 2);
        c.fill({x, y, 2, 2}, {gray, gray, gray, 0.2f + 0.3f * random.real()});
    }
    for (const Color color : {Color{1, 0.2f, 0.9f, 0.25f}, Color{0.2f, 0.95f, 1, 0.25f}}) {
        const float height = random.real(2, 7), shift = random.real(-5, 5), y = r.y + random.real() * (r.h - height);
        c.fill({r.x + std::max(0.f, shift), y, r.w - std::fabs(shift), height}, color);
    }
    c.fill({r.x, r.y + wrap(0.7f * _t, 1) * (r.h - 8), r.w, 8}, Color{1, 1, 1, 0.09f});
    c.outline(r, {0.35f, 1, 0.5f, 0.5f + 0.25f * std::sin(9 * _t)}, 2);
}
