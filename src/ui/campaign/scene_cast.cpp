// Draws the figures and the signs above them: who is on point, who aims and how soon the shot comes, how much health an
// enemy has left.
#include "core/i18n.h"
#include "game/episode.h"
#include "ui/campaign/scene_view.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color THREAT{1, 0.2f, 0.25f}, HEALTH{1, 0.28f, 0.32f};
static constexpr float ENTERS_FROM = 0.35f;   // distance to the right, in widths of the stage

static float eased(float part) { return 1 - (1 - part) * (1 - part) * (1 - part); }

// ---- Who is shown, and where ----

std::vector<SceneView::Shown> SceneView::_cast() const {
    std::vector<Shown> enemies, squad;
    const auto add_enemy = [&](const SceneActor& who, int key) {
        Shown shown{&who, key, _stand(who, key)};
        const float enters = eased(std::clamp(_s.age(who.entered) / EpisodeScene::ENTER_S, 0.f, 1.f)),
                    flies = _s.age(who.flew);
        const bool flier = who.id == "skytrooper";
        shown.at.feet = shown.at.feet
                      + Vec2{(1 - enters) * ENTERS_FROM * _stage.w, flier ? -(1 - enters) * ENTERS_FROM * _stage.h : 0};
        if (who.flew > 0 && flies > 0) {
            shown.at.feet = shown.at.feet + Vec2{flies * 0.25f * _stage.w, -flies * flies * 2.2f * _stage.h};
            shown.alpha = 1 - flies / EpisodeScene::FALL_FADES;
        }
        if (who.fell > 0) shown.alpha = 1 - (_s.age(who.fell) - EpisodeScene::FALL_STAYS) / EpisodeScene::FALL_FADES;
        shown.alpha = std::clamp(shown.alpha, 0.f, 1.f);
        if (shown.alpha > 0) enemies.push_back(shown);
    };
    for (const SceneActor& who : _s.leaving) add_enemy(who, EpisodeScene::ENEMY + who.slot);
    for (const auto& [key, who] : _s.actors) {
        if (who.enemy) add_enemy(who, key);
        else squad.push_back({&who, key, _stand(who, key)});
    }
    std::stable_sort(enemies.begin(), enemies.end(), [](auto& a, auto& b) { return a.at.feet.y < b.at.feet.y; });
    // The member on point stands in front of the others
    std::stable_sort(squad.begin(), squad.end(), [](auto& a, auto& b) { return a.who->file > b.who->file; });
    enemies.insert(enemies.end(), squad.begin(), squad.end());
    return enemies;
}

void SceneView::_draw_cast(Canvas& c) {
    const std::vector<Shown> all = _cast();
    const bool rides = _rides();
    // All shapes before all sheets: each change costs a drawing call
    for (const Shown& one : all)
        if (!rides || one.key != EpisodeScene::ENEMY) _draw_shadow(c, one);
    if (rides) _draw_ship(c);
    for (const Shown& one : all)
        if (!rides || one.key != EpisodeScene::ENEMY) _draw_figure(c, one);
    for (const Shown& one : all) {
        if (!one.who->enemy) continue;
        _draw_aim(c, one);
        if (!_s.duel) _draw_health(c, one);
        else if (!rides && one.who->fell < 0) _draw_villain_bar(c, one.at.feet.x, one.at.feet.y - _h * one.at.scale);
    }
    if (rides) _draw_villain_bar(c, _ship.center().x, _ship.y - 0.1f * _ship.h);
    _draw_reticle(c);
    _draw_point_sign(c);
}

// ---- One figure ----

void SceneView::_draw_shadow(Canvas& c, const Shown& one) const {
    const float size = _h * one.at.scale;
    if (one.who->id == "skytrooper") return;
    soft_ellipse(c, one.at.feet, {0.42f * size, 0.1f * size}, {0, 0, 0.05f, 0.75f * one.alpha});
    if (one.who->enemy || one.who->pose == Pose::lose) return;
    const float front = std::clamp(1 - one.who->file, 0.f, 1.f);   // the ground glows under the member on point
    soft_ellipse(
        c, one.at.feet, {0.6f * size, 0.15f * size}, Episode::accent_of(one.who->id).alpha(0.25f + 0.5f * front));
}

void SceneView::_draw_figure(Canvas& c, const Shown& one) {
    const SceneActor& who = *one.who;
    const CastSheet& sheet = _s.cast(who.id);
    const Color accent = Episode::accent_of(who.id);
    if (!sheet) {   // without pictures: a box in the actor's colour, with the name
        const float tall = _h * one.at.scale, high = who.pose == Pose::lose ? 0.45f * tall : tall, wide = 0.44f * tall;
        const Rect box{one.at.feet.x - wide / 2, one.at.feet.y - high, wide, high};
        c.box(box, {.fill = accent.darker(0.65f).alpha(0.85f), .edge = accent, .radius = 4, .border = 2});
        c.disc({box.center().x, box.y + wide / 2}, 0.32f * wide, accent.alpha(0.6f));
        return c.text({box.center().x, box.bottom() + _fs(10)}, upper(Episode::name_of(who.id)),
            {.size = _fs(10), .color = accent}, Align::center, 2 * wide);
    }
    Rect r = _figure(who, one.at).moved({who.kick * (who.enemy ? 5.f : -5.f), 0});
    Color tint = Color().alpha(one.alpha);
    if (who.enemy) {
        if (const float flash = _flash(); flash > 0)
            tint = {1 + 0.9f * flash, 1 + 0.9f * flash, 1 + 1.1f * flash, one.alpha};
        if (const float hurt = 1 - _s.age(who.hurt) / 0.12f; hurt > 0 && hurt <= 1)
            tint = {1 + hurt, 1 + hurt, 1 + hurt, one.alpha};
    } else if (who.pose == Pose::lose) tint = {0.45f, 0.45f, 0.55f};
    else tint = Color{0.78f, 0.8f, 0.9f}.mix({1, 1, 1}, std::clamp(1 - who.file, 0.f, 1.f));

    // A member who has just taken point rolls to the front
    if (const float rolls = _s.age(who.rolled) / EpisodeScene::ROLL_S; rolls >= 0 && rolls < 1) {
        const float ease = eased(rolls), squash = 0.8f + 0.2f * ease;
        r = {r.x - (1 - ease) * 0.3f * _h, r.y + (1 - squash) * r.h, r.w, r.h * squash};
        for (int i = 0; i < 4; ++i) {
            const float x = one.at.feet.x - 0.2f * _h, y = one.at.feet.y - (0.18f + 0.17f * float(i)) * _h;
            c.line({x - (0.55f - 0.08f * float(i)) * _h * (1 - rolls), y}, {x, y}, accent.alpha(0.75f * (1 - rolls)),
                std::max(2.f, 0.025f * _h));
        }
    }
    if (!who.enemy) r = {r.x, r.y + 0.16f * _s.ducks * r.h, r.w, (1 - 0.16f * _s.ducks) * r.h};
    const Picture cell = sheet.cell_at(who.pose, _s.age(who.since));
    who.enemy ? mirrored_picture(c, cell, r, tint) : c.picture(cell, r, tint);
}
void mirrored_picture(Canvas& c, const Picture& picture, Rect r, Color tint) {
    const Transform before = c.set_transform({});
    c.set_transform({.shift = before.shift, .scale = {-1, 1}, .pivot = r.center()});
    c.picture(picture, r, tint);
    c.set_transform(before);
}

// ---- What threatens ----

float SceneView::_aimed(const MissionEnemy& enemy) const {
    if (!enemy.alive || enemy.aim_at < 0) return -1;
    const double window =
        std::max(200.0, _rules->cfg[_s.kind == "stealth" ? MissionKey("patrol_aim_ms") : MissionKey("aim_ms")].real())
        / 1000;
    return std::clamp(float(1 - (enemy.fire_at - _rules->clock) / window), 0.f, 1.f);
}

// An enemy who aims has a thin line to the member whom he will hit, and light gathers at his muzzle until he shoots.
void SceneView::_draw_aim(Canvas& c, const Shown& one) const {
    const MissionEnemy* const enemy = _rules && !_rules->done ? _rules->enemy_in(one.who->slot) : nullptr;
    const float part = enemy && one.who->fell < 0 ? _aimed(*enemy) : -1;
    if (part < 0) return;
    const Vec2 from = _find({ScenePoint::muzzle, one.key}), to = _find({ScenePoint::chest, _rules->front});
    c.line(from, to, THREAT.alpha(0.2f + 0.5f * part), 1 + 1.5f * part, Edge::smooth);
    soft_light(c, from, _h * (0.08f + 0.16f * part), THREAT.alpha(0.9f));
    c.disc(from, _h * (0.015f + 0.03f * part), {1, 0.9f, 0.85f});
}
void SceneView::_draw_reticle(Canvas& c) const {   // closes in on the member who will be hit
    if (!_rules || _rules->done) return;
    float next = -1;
    for (const MissionEnemy& enemy : _rules->enemies) next = std::max(next, _aimed(enemy));
    if (next < 0) return;
    const Vec2 at = _find({ScenePoint::chest, _rules->front});
    const float pulse = 0.5f + 0.5f * std::sin(18 * _t), radius = _h * (0.14f + 0.16f * (1 - next));
    ring(c, at, radius, THREAT.alpha(0.65f + 0.35f * pulse), 3);
    for (const Vec2 way : {Vec2{1, 0}, Vec2{-1, 0}, Vec2{0, 1}, Vec2{0, -1}})
        c.line(at + way * (radius - 6), at + way * (radius + 8), THREAT, 3);
}

void SceneView::_draw_health(Canvas& c, const Shown& one) const {
    const SceneActor& who = *one.who;
    if (_s.kind == "advance" || _s.kind == "chase" || who.fell > 0 || who.max <= 0) return;
    const float width = std::max(34.f, 0.34f * _h), height = std::max(6.f, 0.055f * _h), gap = 2,
                one_wide = (width - gap * float(who.max - 1)) / float(who.max);
    const Rect bar{one.at.feet.x - width / 2, one.at.feet.y - 1.08f * _h * one.at.scale - height - 8, width, height};
    c.fill(bar.grown(2), {0, 0, 0, 0.75f});
    const float hurt = std::clamp(1 - _s.age(who.hurt) / 0.5f, 0.f, 1.f);
    for (int i = 0; i < who.max; ++i) {
        const bool just_lost = i >= who.hp && i < who.hp + who.lost;
        const Color color = i < who.hp ? HEALTH : Color{0.25f, 0.22f, 0.3f}.mix({1, 1, 1}, just_lost ? hurt : 0);
        c.fill({bar.x + float(i) * (one_wide + gap), bar.y, one_wide, height}, color);
    }
}

// ---- Who is on point ----

void SceneView::_draw_point_sign(Canvas& c) const {
    if (!_rules || _rules->done) return;
    const SceneActor* const front = _s.actor(_rules->front);
    if (!front) return;
    const Stand at = _stand(*front, _rules->front);
    const float half = 0.07f * _h, y = at.feet.y - 1.32f * _h + std::sin(4 * _t) * 0.015f * _h;
    const Color accent = Episode::accent_of(front->id);
    const Vec2 edge[] = {{at.feet.x - half - 3, y - half - 2}, {at.feet.x + half + 3, y - half - 2},
        {at.feet.x, y + half + 3}},
               sign[] = {{at.feet.x - half, y - half}, {at.feet.x + half, y - half}, {at.feet.x, y + half}};
    c.polygon(edge, {0.03f, 0.03f, 0.07f, 0.9f}, Edge::smooth);
    c.polygon(sign, accent, Edge::smooth);
}

// ---- The villain ----

void SceneView::_draw_villain_bar(Canvas& c, float x, float top) {
    if (!_rules || _rules->done) return;
    const float width = std::max(90.f, 0.72f * _h), height = std::max(8.f, 0.065f * _h),
                health = std::clamp(float(_rules->armor) / float(std::max(1, _rules->armor_max)), 0.f, 1.f);
    const Rect bar{std::min(x - width / 2, _stage.right() - width - 8),
        std::max(top - 22 - height, (_tight ? _numbers_end() : _stage.y + 5) + _fs(11) + 5), width, height};
    c.fill(bar.grown(2), {0, 0, 0, 0.8f});
    c.fill(bar, {0.22f, 0.18f, 0.28f});
    c.fill({bar.x, bar.y, width * health, height},
        health > 0.35f ? Color{1, 0.3f, 0.38f} : Color{1, 0.55f + 0.25f * std::sin(12 * _t), 0.2f});
    if (_rules->iced()) {
        const float clink = std::clamp(1 - _s.age(_s.clinked) / 0.25f, 0.f, 1.f), glint = wrap(0.8f * _t, 1.3f) - 0.15f;
        c.fill(bar, {0.85f, 0.96f, 1, 0.35f});
        if (glint > 0 && glint < 0.95f)
            c.fill({bar.x + glint * width, bar.y, 0.05f * width, height}, Color{1, 1, 1, 0.7f});
        c.fill(bar, Color{1, 1, 1, 0.6f * clink});
        c.outline(bar.grown(3), {0.7f, 0.93f, 1, 0.55f + 0.35f * clink}, 2);
    }
    for (int i = 1; i <= _rules->phases(); ++i)
        c.fill({bar.x + 14 * float(i - 1), bar.bottom() + 4, 10, 4},
            i >= _rules->phase ? Color{1, 0.3f, 0.38f} : Color{0.45f, 0.43f, 0.5f});
    c.text({bar.x, bar.y - 5}, upper(Episode::name_of(_rules->villain)),
        {.size = _fs(11),
            .color = Color{1, 0.85f, 0.9f},
            .font = I18n->title_font(700),
            .shadow = {0, 0, 0, 0.9f},
            .shadow_width = 2});
    _bar = {bar.x, bar.y - 5 - _fs(11), width, height + 5 + _fs(11)};
}

namespace {

struct Ship {
    std::string_view id;
    const char* picture;
    // seat_x, rim: parts of the vehicle; width: part of the stage; most: widest, in heights of a character
    float seat_x, rim, width, rider, most, ride;
    Color glow;
    std::array<Vec2, 2> guns;   // parts of the vehicle; they shoot in turn
    bool rider_painted = false;
};
constexpr Ship SHIPS[] = {
    {"", "skiff_flow", 0.585f, 0.46f, 0.7f, 0.8f, 2.5f, 0.42f, {0.7f, 0.35f, 1}, {{{0.05f, 0.84f}, {0.06f, 0.89f}}}},
    {"kessel", "sub_flow", 0.45f, 0.5f, 0.66f, 0.62f, 2.4f, 0.5f, {0.3f, 0.85f, 1}, {{{0.04f, 0.79f}, {0.08f, 0.86f}}}},
    {"ossian", "throne_seated", 0.5f, 0.52f, 0.4f, 0.5f, 1.25f, 0.52f, {0.66f, 0.42f, 1},
        {{{0.16f, 0.54f}, {0.57f, 0.575f}}}, true},
    {"riptide", "riptide_flow", 0.6f, 0.49f, 0.7f, 0.8f, 2.5f, 0.47f, {0.35f, 0.8f, 1},
        {{{0.015f, 0.68f}, {0.05f, 0.74f}}}},
};
const Ship& ship_of(const MissionRecord& mission) {
    const std::string id = mission["vehicle"].text(mission["villain"].text());
    for (const Ship& ship : SHIPS)
        if (ship.id == id) return ship;
    return SHIPS[0];
}

}

void SceneView::_load_ship() {   // the wreck is read now, too: it has to be there when the last shot lands
    const std::string path = fmt("assets/images/episode/%s", ship_of(_s.mission).picture);
    _ship_art = load_soon(path + ".png");
    _wreck_art = load_soon(path + "_hurt.png");
}
bool SceneView::_rides() const { return _ship_art && _s.phase2 > 0 && _rules && _rules->phase == _rules->phases(); }

void SceneView::_draw_ship(Canvas& c) {
    const Ship& ship = ship_of(_s.mission);
    const Picture& picture = _s.wrecked > 0 && _wreck_art ? _wreck_art : _ship_art;
    const float squad = _front_feet().x + 0.4f * _h, free = std::max(0.6f * _h, (_stage.right() - squad) * 1.04f);
    const float w = std::min({_stage.w * ship.width, _h * ship.most, free}),
                h = w * picture.size().y / picture.size().x;
    const float arrived = std::clamp(_s.age(_s.phase2) / 0.9f, 0.f, 1.f), ease = arrived * arrived * (3 - 2 * arrived),
                late = 0.4f * w * (1 - arrived);
    float x = std::min(_stage.x + _stage.w * (1.2f + (0.68f - 1.2f) * ease), _stage.right() - 0.5f * w + late);
    x = std::min(std::max(x, squad + 0.46f * w), _stage.right() - 0.46f * w + late)
      + _s.ship_kick * _s.ship_kick * 0.06f * w;
    const float y = _ground() - h * ship.ride + std::sin(2.6f * _t) * 0.03f * h;
    _ship = {x - w / 2, y - h / 2, w, h};
    for (size_t i = 0; i < _guns.size(); ++i) _guns[i] = _ship.at() + Vec2{ship.guns[i].x * w, ship.guns[i].y * h};
    soft_ellipse(
        c, {x, _ground() + 0.01f * _stage.h}, {0.5f * w, 0.12f * h}, ship.glow.alpha(0.5f + 0.1f * std::sin(9 * _t)));
    c.picture(picture, _ship);
    const SceneActor* const villain = _villain();
    if (ship.rider_painted || !villain) return;
    const CastSheet& sheet = _s.cast(villain->id);
    if (!sheet) return;
    const float k = h * ship.rider / sheet.height, waist = sheet.feet_y - 0.44f * sheet.height;
    const Rect upper_part{_ship.x + ship.seat_x * w - (sheet.cell.x - sheet.centre_x) * k,
        _ship.y + ship.rim * h - waist * k, sheet.cell.x * k, waist * k};
    mirrored_picture(
        c, sheet.cell_at(villain->pose, _s.age(villain->since)).part({0, 0, sheet.cell.x, waist}), upper_part);
}
