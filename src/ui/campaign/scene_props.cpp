// What some kinds of missions add to the stage: boats and mines, charges, a villain's ice.
#include "base/random.h"
#include "game/game.h"
#include "ui/campaign/scene_colors.h"
#include "ui/campaign/scene_view.h"
#include "ui/kit/fx_shapes.h"

using namespace SceneColors;

void SceneView::_draw_props_behind(Canvas& c) {
    if (_s.kind == "demolition") _draw_charges(c);
    if (_s.kind != "chase") return;
    _draw_water(c);
    _draw_courier(c);
    _draw_boat(c);
    for (const EpisodeScene::Mine& mine : _s.mines) {
        if (mine.stopped > 0) continue;
        const Vec2 at = _mine_place(mine);
        const float near = _s.way(mine), beat = 0.5f + 0.5f * std::sin(_t * (8 + 16 * near)),
                    size = _h * (_courier_scale() + (1 - _courier_scale()) * near);   // the mine comes closer
        _draw_mine(c, at, 0.13f * size);
        ring(c, at, size * (0.2f + 0.08f * beat), MINE.alpha(0.4f + 0.5f * beat), 3);
    }
}
void SceneView::_draw_props_before(Canvas& c) const {
    if (_s.duel) _draw_ice(c);
    if (_s.kind != "chase") return;
    const Vec2 bow = _bow();
    for (int i = 0; i < 10; ++i) {
        const float part = wrap(1.6f * _t + 0.1f * float(i), 1);
        c.disc(bow + Vec2{-1.4f * part, -std::sin(TAU / 2 * part) * 0.25f + 0.05f} * _h, _h * (0.03f + 0.04f * part),
            {1, 1, 1, 0.55f * (1 - part)});
    }
}

// ---- The chase ----

// Boats whose pictures are missing.
static void draw_speedboat(Canvas& c, Vec2 at, float length, float height, float hurt) {
    const auto place = [&](float x, float y) { return at + Vec2{x * length, y * height}; };
    const Vec2 hull[] = {place(-0.5f, -0.5f), place(0.5f, -0.7f), place(0.3f, 0.4f), place(-0.42f, 0.4f)},
               stripe[] = {place(-0.48f, -0.1f), place(0.4f, -0.2f)},
               cabin[] = {place(-0.2f, -0.5f), place(-0.12f, -1.3f), place(0.1f, -1.3f), place(0.24f, -0.55f)},
               window[] = {place(-0.1f, -0.95f), place(0.14f, -0.95f)};
    for (const float x : {-0.25f, 0.15f}) c.line(place(x, 0.3f), place(x, 0.9f), INK, std::max(2.f, 0.12f * height));
    c.line(place(-0.4f, 0.95f), place(0.35f, 0.95f), INK, std::max(3.f, 0.2f * height), Edge::smooth);
    c.polygon(cabin, {0.12f, 0.1f, 0.2f}, Edge::smooth);
    c.line(window, {0.75f, 0.45f, 1}, std::max(2.f, 0.2f * height));
    c.polygon(hull, Color{0.42f, 0.24f, 0.7f}.mix({1, 0.35f, 0.15f}, hurt), Edge::smooth);
    c.line(stripe, INK, std::max(2.f, 0.14f * height));
    const Vec2 edge[] = {hull[0], hull[1], hull[2], hull[3], hull[0]};
    c.line(edge, INK, 2, Edge::smooth);
}
static void draw_hull(Canvas& c, Vec2 stern, Vec2 bow, float depth) {
    const Vec2 hull[] = {stern, bow, {bow.x - 0.9f * depth, bow.y + depth}, {stern.x, stern.y + depth}},
               edge[] = {hull[0], hull[1], hull[2], hull[3], hull[0]};
    c.polygon(hull, {0.4f, 0.48f, 0.6f}, Edge::smooth);
    for (const auto& [down, color] : {std::pair{0.35f, Color{0.95f, 0.96f, 1}}, {0.55f, Color{0.85f, 0.2f, 0.2f}}})
        c.line(
            stern + Vec2{0, down * depth}, {bow.x - 0.9f * down * depth, bow.y + down * depth}, color, 0.12f * depth);
    c.line(edge, INK, 3, Edge::smooth);
    c.line(stern, bow, SIGNAL, 3);
}

void SceneView::_draw_water(Canvas& c) const {
    const float fast = 1 + 1.5f * std::clamp(1 - _s.age(_s.throttled) / 2, 0.f, 1.f);
    for (int i = 0; i < 18; ++i) {
        const float n = float(i), length = _stage.w * (0.06f + 0.08f * wrap(0.71f * n, 1)),
                    y = _ground() - 0.02f * _stage.h + 0.06f * _stage.h * wrap(0.618f * n, 1)
                      - 0.15f * _stage.h * wrap(0.37f * n, 1);
        const float x =
            _stage.right()
            - wrap(_t * _stage.w * 0.55f * fast * (0.6f + 0.4f * wrap(0.29f * n, 1)) + 97 * n, _stage.w + length);
        c.line({x, y}, {x + length, y}, {1, 1, 1, 0.22f}, std::max(1.5f, 0.004f * _stage.h));
    }
}
void SceneView::_draw_courier(Canvas& c) const {
    const Vec2 at = _courier();
    const float length = 1.5f * _h * _courier_scale(), height = 0.22f * length, hurt = _s.age(_s.courier_hit);
    for (int i = 0; i < 8; ++i) {
        const float part = wrap(2.2f * _t + float(i) / 8, 1);
        c.disc(at + Vec2{-0.5f * length * (1 + part), height * (0.6f - 1.2f * std::sin(TAU / 2 * part))},
            height * (0.2f + 0.3f * part), {1, 1, 1, 0.5f * (1 - part)});
    }
    const Picture boat = load_soon("assets/images/episode/boat_courier.png");
    if (boat) {
        const float width = 1.15f * length, tall = width * boat.size().y / boat.size().x,
                    red = std::clamp(1 - hurt / 0.5f, 0.f, 1.f) * (hurt >= 0 ? 1.f : 0.f);
        mirrored_picture(
            c, boat, {at.x - width / 2, at.y - 0.62f * tall, width, tall}, {1, 1 - 0.5f * red, 1 - 0.5f * red});
    } else draw_speedboat(c, at, length, height, std::clamp(1 - hurt / 0.5f, 0.f, 1.f) * (hurt >= 0 ? 1.f : 0.f));
    if (hurt < 0 || hurt > 6) return;
    for (int i = 0; i < 5; ++i) {
        const float part = wrap(0.9f * _t + 0.2f * float(i), 1);
        c.disc(at + Vec2{-length * (0.15f + 0.3f * part), -height * (1.2f + 3 * part)}, height * (0.35f + 0.6f * part),
            {0.2f, 0.2f, 0.24f, 0.5f * (1 - part)});
    }
}
void SceneView::_draw_boat(Canvas& c) const {
    const Rect boat = _patrol_boat();
    if (boat.w > 0) return c.picture(load_soon("assets/images/episode/boat_patrol.png"), boat);
    const Vec2 feet = _front_feet() + Vec2{0, 0.01f * _h};
    draw_hull(c, {_stage.x + 0.05f * _h, feet.y}, {feet.x + 0.75f * _h, feet.y}, 0.3f * _h);
}
void SceneView::_draw_mine(Canvas& c, Vec2 at, float radius) const {
    soft_light(c, at, 2.4f * radius, MINE.alpha(0.6f));
    for (int i = 0; i < 6; ++i) {
        const Vec2 way = at_angle(0.3f + TAU * float(i) / 6);
        c.line(
            at + way * (0.8f * radius), at + way * (1.35f * radius), INK, std::max(2.f, 0.2f * radius), Edge::smooth);
        c.disc(at + way * (1.35f * radius), 0.14f * radius, {0.5f, 0.5f, 0.56f});
    }
    c.disc(at, 1.08f * radius, INK);
    c.disc(at, radius, {0.26f, 0.27f, 0.33f});
    c.fill({at.x - 0.96f * radius, at.y, 1.92f * radius, 0.22f * radius}, {0.95f, 0.8f, 0.2f});
    c.disc(at - Vec2{0, 0.55f * radius}, 0.22f * radius, MINE.alpha(0.7f + 0.3f * std::sin(14 * _t)));
}

// ---- Demolition ----

void SceneView::_draw_charges(Canvas& c) const {
    if (!_rules) return;
    const float full =
        std::clamp(_stage.w / float(std::max(1, _rules->cfg["goal"].integer())) * 0.42f, 8.f, 0.22f * _h);
    for (int i = 0; i < _rules->charges; ++i) {
        const bool newest = i == _rules->charges - 1;
        const float size = full * (newest ? 1 + 0.5f * std::clamp(1 - _s.age(_s.charged) / 0.3f, 0.f, 1.f) : 1);
        const Vec2 at = _charge_slot(i);
        const Rect box{at.x - size / 2, at.y - 0.375f * size, size, 0.75f * size};
        c.box(box, {.fill = {0.52f, 0.33f, 0.2f}, .edge = INK, .radius = 2, .border = 2});
        c.fill({box.x + 2, box.y + 0.4f * box.h, box.w - 4, 0.2f * box.h}, {0.95f, 0.8f, 0.2f});
        const Vec2 lamp{box.right() - 0.2f * size, box.y + 0.18f * size};
        soft_light(c, lamp, 0.35f * size, MINE.alpha(0.5f + 0.5f * std::sin(9 * _t + 1.3f * float(i))));
        c.disc(lamp, std::max(1.5f, 0.1f * size), MINE);
    }
}

// ---- Ice armour ----

void SceneView::_draw_ice(Canvas& c) const {
    const Vec2 at = _rides() && _ship.w > 0 ? _ship.center() : _find({ScenePoint::chest, EpisodeScene::ENEMY});
    if (_rules && _rules->iced()) {
        const float radius = 0.62f * _h * std::clamp(_s.age(_s.iced) / 0.35f, 0.f, 1.f);
        soft_ellipse(c, at, {1.3f * radius, 1.5f * radius}, ICE.alpha(0.35f));
        ring(c, at, 0.95f * radius, ICE.alpha(0.5f), 2);
        for (int i = 0; i < 7; ++i) {
            const float angle = TAU * float(i) / 7 + 0.5f * _t,
                        size = _h * (0.045f + 0.015f * std::sin(3 * _t + float(i)));
            const Vec2 p = at + Vec2{std::cos(angle) * 0.98f * radius, std::sin(angle) * 1.12f * radius};
            const Vec2 crystal[] = {
                p - Vec2{0, 1.6f * size}, p + Vec2{0.6f * size, 0}, p + Vec2{0, 1.6f * size}, p - Vec2{0.6f * size, 0}};
            c.polygon(crystal, {0.85f, 0.97f, 1, 0.8f}, Edge::smooth);
        }
    }
    const float age = _s.age(_s.shattered);
    if (age < 0 || age > 0.8f) return;
    Random random(41);   // the same at every shatter
    for (int i = 0; i < 18; ++i) {
        const Vec2 way = at_angle(random.real(0, TAU), random.real(1.2f, 2.6f) * _h * age);
        const float size = random.real(0.04f, 0.09f) * _h, turn = random.real(-12, 12) * age;
        const Vec2 p = at + way + Vec2{0, 1.4f * _h * age * age},
                   shard[] = {p + at_angle(turn, size), p + at_angle(turn + TAU / 3, size),
                       p + at_angle(turn + 2 * TAU / 3, size)};
        c.polygon(shard, {0.88f, 0.97f, 1, 1 - age / 0.8f});
    }
}
