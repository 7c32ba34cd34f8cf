#include "platform/system/system.h"
#include "ui/campaign/scene_view.h"
#include "ui/play/game_view.h"

static constexpr float GAP = 0.44f;   // between squad members standing in line, in heights of a character

static float part_of(const Value& pair, size_t i) { return i < pair.list().size() ? float(pair.list()[i].real()) : 0; }

void SceneView::_lay_out() {
    constexpr float EDGE = 8, TIGHT = 330;
    const float phone = is_phone() ? 1.25f : 1;
    _painting = load_soon("assets/images/episode/stage_" + _s.mission["stage"].text() + ".jpg");
    if (_s.duel) _load_ship();
    _k = std::clamp(_room.h / 640, 0.8f, 1.6f) * phone;
    _tight = _panel.h < TIGHT * phone;
    if (_tight) {
        _k = std::clamp(_panel.w / 340, 0.9f, 1.3f);
        _stage = _panel.grown(-2);
    } else {
        _k = std::min(_k, _panel.w / 330);
        _narrow = _panel.w - 24 - _faces_width() < 20 * _fs(13);
        const float head = _fs(16) * 2.6f, foot = _foot() + 20 + (_narrow ? 1.7f * _fs(11.5f) : 0),
                    free = _panel.h - head - foot - EDGE, width = _panel.w - 2 * EDGE;
        const float height = std::clamp(free, 40.f, 1.05f * width);
        _stage = {_panel.x + EDGE, _panel.y + head + std::max(0.f, (free - height) / 2), width, height};
    }
    _h = std::min((_tight ? 0.5f : 0.4f) * _stage.h, (_s.duel ? 0.33f : 0.27f) * _stage.w);
}

// ---- The painting ----

Rect SceneView::_region() const {
    const Vec2 all = _painting.size();
    const float way = _s.shown_way, zoom = 1 + 0.1f * way, aspect = _stage.w / std::max(1.f, _stage.h);
    const float width = std::min(all.x / zoom, all.y / zoom * aspect), height = width / aspect;
    float top = all.y - height;
    const List &points = _s.mission["perch_pts"].list(), &row = _s.mission["perch_img"].list();
    if (!points.empty() || !row.empty()) {   // snipers on roofs need room for their heads
        const float head = _h * float(_s.mission["perch_scale"].real()) * 1.25f / _stage.h * height;
        float highest = row.size() > 2 ? float(row[2].real()) : 1;
        for (const Value& point : points) highest = std::min(highest, part_of(point, 1));
        top = std::min(top, std::max(0.f, highest * all.y - head));
    }
    return {(all.x - width) * std::clamp(0.5f + 0.08f * way, 0.f, 1.f), top, width, height};
}
Vec2 SceneView::_on_painting(Vec2 part) const {
    const Vec2 all = _painting.size();
    if (all.x <= 0) return _stage.at() + Vec2{part.x * _stage.w, part.y * _stage.h};
    const Rect region = _region();
    return _stage.at()
         + Vec2{(part.x * all.x - region.x) / region.w * _stage.w, (part.y * all.y - region.y) / region.h * _stage.h};
}
float SceneView::_ground() const {
    static constexpr std::pair<std::string_view, float> FLOORS[] = {
        {"storm", 0.845f}, {"icecave", 0.885f}, {"hull", 0.882f}};
    if (_s.kind == "chase") return _stage.bottom() - 0.17f * _stage.h;
    const std::string stage = _s.mission["stage"].text();
    for (const auto& [name, floor] : FLOORS)
        if (name == stage) return std::min(_on_painting({0.5f, floor}).y, _stage.bottom() - 0.04f * _stage.h);
    return _stage.bottom() - 0.06f * _stage.h;
}

// ---- Where everybody stands ----

Vec2 SceneView::_front_feet() const {
    const float standing = float(std::max<size_t>(1, _s.squad.size()) - 1), left = _stage.x + 0.36f * _h;
    const bool chases = _s.kind == "chase";
    float x = std::max(_stage.x + (_s.travels ? 0.2f : 0.3f) * _stage.w, left + GAP * _h * standing);
    x += _s.shown_way * std::max(0.f, _stage.x + 0.52f * _stage.w - x);
    if (_rides()) {   // the squad makes room for the vehicle
        const float u = std::clamp(_s.age(_s.phase2) / 0.9f, 0.f, 1.f), cap = _stage.right() - 0.6f * _stage.w;
        x += (std::min(x, std::max(cap, left + 0.28f * _h * standing)) - x) * u * u * (3 - 2 * u);
    }
    return {x, _ground() + (chases ? std::sin(2.1f * _t) * 0.025f * _h : 0)};
}
SceneView::Stand SceneView::_member_stand(const SceneActor& who) const {
    const Vec2 front = _front_feet();
    const float file = std::max(0.f, who.file), left = _stage.x + 0.36f * _h,
                behind = float(std::max<size_t>(2, _s.squad.size()) - 1);
    const float gap = std::min(GAP * _h, (front.x - left) / behind), depth = _s.kind == "chase"                   ? 0
                                                                           : _s.mission["stage"].text() == "hull" ? 0.5f
                                                                                                                  : 1;
    const float back = file <= 0 ? 0 : std::min(file, 1.f) * (0.035f + 0.025f * std::max(0.f, file - 1)) * depth;
    const float runs = _s.travels && _rules && who.pose != Pose::lose
                         ? std::min(1.f, 25 * std::fabs(float(_rules->progress_part()) - _s.shown_way))
                         : 0;
    return {{front.x - gap * file,
                front.y - _stage.h * back - std::fabs(std::sin(11 * _t + 1.3f * file)) * 0.07f * _h * runs},
        1 - 0.18f * std::min(file, 1.f)};
}
SceneView::Stand SceneView::_enemy_stand(const SceneActor& who) const {
    static constexpr Vec2 FLIERS[] = {{0.66f, 0.3f}, {0.84f, 0.22f}, {0.75f, 0.4f}, {0.58f, 0.18f}, {0.91f, 0.34f}};
    static constexpr Vec2 GUARDS[] = {{0.61f, 0}, {0.82f, 0.01f}, {0.71f, 0.1f}, {0.92f, 0.09f}, {0.82f, 0.17f}};
    static constexpr float LANES[] = {0, 0.04f, 0.02f, 0.06f};
    const int n = who.slot;
    const float ground = _ground(), edge = _stage.right() - 0.42f * _h;
    const auto at = [&](Vec2 place, float sway) {
        return Vec2{std::min(_stage.x + _stage.w * place.x, edge), ground - _stage.h * place.y + sway};
    };
    if (_s.kind == "advance" || _s.kind == "demolition") {
        const float scale = float(_s.mission["perch_scale"].real(0.52));
        const List &points = _s.mission["perch_pts"].list(), &row = _s.mission["perch_img"].list();
        if (!points.empty())
            return {_on_painting(
                        {part_of(points[size_t(n) % points.size()], 0), part_of(points[size_t(n) % points.size()], 1)}),
                scale};
        if (row.size() > 2)
            return {
                _on_painting({float(row[0].real() + row[1].real() * n), float(row[2].real()) - 0.012f * float(n % 2)}),
                scale};
        return {
            {_stage.x + _stage.w * (0.73f + 0.085f * float(n)), _stage.y + _stage.h * (0.5f - 0.02f * float(n % 2))},
            scale};
    }
    if (_s.duel) return {{_stage.x + 0.78f * _stage.w, ground}};
    if (_s.kind == "intercept") return {at(FLIERS[n % 5], std::sin(2.2f * _t + 1.7f * float(n)) * 0.02f * _stage.h)};
    if (_s.kind != "hold") return {at(GUARDS[n % 5], 0), 1 - 1.4f * GUARDS[n % 5].y};
    const MissionEnemy* const trooper = _rules ? _rules->enemy_in(n) : nullptr;
    const float to_go = trooper ? std::clamp(float(trooper->dist), 0.f, 1.f) : 1, from = _front_feet().x + 0.62f * _h;
    Vec2 feet{from + (edge - from) * to_go, ground - _stage.h * LANES[n % 4]};
    if (who.id == "skytrooper")
        feet.y -= _stage.h * (0.08f + 0.2f * to_go) + std::sin(2.4f * _t + float(n)) * 0.015f * _stage.h;
    else if (trooper && who.fell < 0 && trooper->halt_until <= _rules->clock)
        feet.y -= std::fabs(std::sin(7 * _t + 1.3f * float(n))) * 0.03f * _h;
    return {feet};
}
SceneView::Stand SceneView::_stand(const SceneActor& who, int key) const {
    return key < EpisodeScene::ENEMY ? _member_stand(who) : _enemy_stand(who);
}

// ---- Where shots leave and land ----

Rect SceneView::_figure(const SceneActor& who, const Stand& at) const {
    const CastSheet& sheet = _s.cast(who.id);
    const float k = _h / sheet.height * at.scale;
    return {at.feet.x - (who.enemy ? sheet.cell.x - sheet.centre_x : sheet.centre_x) * k, at.feet.y - sheet.feet_y * k,
        sheet.cell.x * k, sheet.cell.y * k};
}

Vec2 SceneView::_find(const ScenePoint& point) const {
    const auto off = [&](Vec2 at) { return at + point.off * _h; };
    const SceneActor* who = _s.actor(point.of);
    SceneActor nobody;
    nobody.slot = point.of - EpisodeScene::ENEMY;
    nobody.enemy = true;
    if (!who) who = &nobody;   // an empty slot: the place where its enemy would stand
    switch (point.at) {
        case ScenePoint::stage: return off(_stage.center());
        case ScenePoint::courier: return off(_courier());
        case ScenePoint::bow: return off(_bow());
        case ScenePoint::lamp: return off(_lamp(1));
        case ScenePoint::charge: return off(_charge_slot(point.of));
        case ScenePoint::ship:
            if (_ship.w <= 0) return off(_stage.center());
            return off(point.of == 0 ? _ship.center() : _guns[size_t(point.of - 1)]);
        case ScenePoint::rocket:
            for (const EpisodeScene::Rocket& rocket : _s.rockets)
                if (rocket.id == point.of) return off(_rocket_place(rocket));
            return off(_stage.center());
        case ScenePoint::mine:
            for (const EpisodeScene::Mine& mine : _s.mines)
                if (mine.id == point.of) return off(_mine_place(mine));
            return off(_stage.center());
        case ScenePoint::muzzle:
        case ScenePoint::chest: break;
    }
    const Stand at = _stand(*who, point.of);
    const CastSheet& sheet = _s.cast(who->id);
    if (point.at == ScenePoint::chest) return off(at.feet - Vec2{0, 0.55f * _h * at.scale});
    if (!sheet) return off(at.feet + Vec2{who->enemy ? -0.3f : 0.3f, -0.6f * at.scale} * _h);
    const Rect figure = _figure(*who, at);
    const float k = figure.w / sheet.cell.x;
    return off({who->enemy ? figure.right() - sheet.muzzle.x * k : figure.x + sheet.muzzle.x * k,
        figure.y + sheet.muzzle.y * k});
}

// ---- Props ----

Vec2 SceneView::_courier() const {
    const float part =
        _rules ? std::clamp(_s.shown_gap / float(std::max(1, _rules->cfg["gap_max"].integer())), 0.f, 1.f) : 0.5f;
    const Vec2 near{_stage.x + 0.64f * _stage.w, _ground() - 0.4f * _h},
        far{_stage.x + 0.9f * _stage.w, _ground() - 0.3f * _stage.h};
    return near + (far - near) * part + Vec2{0, std::sin(2.7f * _t) * 0.03f * _h};
}
float SceneView::_courier_scale() const {
    return 1
         - 0.58f
               * (_rules ? std::clamp(_s.shown_gap / float(std::max(1, _rules->cfg["gap_max"].integer())), 0.f, 1.f)
                         : 0.5f);
}
Rect SceneView::_patrol_boat() const {
    const Picture boat = load_soon("assets/images/episode/boat_patrol.png");
    if (!boat) return {};
    const Vec2 feet = _front_feet();
    const float deck = feet.y + 0.01f * _h, height = std::max(0.5f * _h, (_stage.bottom() - deck) / 0.34f),
                width = height * boat.size().x / boat.size().y;
    return {feet.x + 0.3f * _h - 0.6f * width, deck - 0.66f * height, width, height};
}
Vec2 SceneView::_bow() const {   // where the bow of the squad's boat meets the water
    const Rect boat = _patrol_boat();
    return boat.w > 0 ? boat.at() + Vec2{0.93f * boat.w, 0.75f * boat.h} : _front_feet() + Vec2{0.7f, 0.1f} * _h;
}
Vec2 SceneView::_lamp(int which) const {
    const Vec2 painted = _on_painting(which ? Vec2{0.88f, 0.11f} : Vec2{0.13f, 0.12f});
    return {std::clamp(painted.x, _stage.x + 8, _stage.right() - 8), std::max(painted.y, _stage.y + 8)};
}

Vec2 SceneView::_mine_place(const EpisodeScene::Mine& mine) const {
    const Vec2 stern = _courier() + Vec2{-0.5f * _courier_scale(), 0.12f} * _h, bow = _bow();
    return stern + (bow - stern) * _s.way(mine) + Vec2{0, std::sin(3.4f * _t + float(mine.id)) * 0.04f * _h};
}
Vec2 SceneView::_rocket_place(const EpisodeScene::Rocket& rocket, float ahead) const {
    const Vec2 from = _find(rocket.from), way = _find(rocket.to) - from;
    const float part = std::clamp(_s.way(rocket) + ahead, 0.f, 1.f);
    return from + way * part - Vec2{0, std::fabs(way.x) * 0.12f * 4 * part * (1 - part)};
}
Vec2 SceneView::_charge_slot(int i) const {
    const int goal = std::max(1, _s.mission["goal"].integer(10));
    return {_stage.x + _stage.w * (0.06f + 0.88f * (float(i) + 0.5f) / float(goal)),
        std::min(_on_painting({0.5f, 0.95f}).y, _stage.bottom() - 0.025f * _stage.h)};
}
