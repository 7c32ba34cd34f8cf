#include "ui/field/opponents_layout.h"
#include "game/round_state.h"
#include <algorithm>

static constexpr int W = Protocol::FIELD_WIDTH, H = Protocol::FIELD_HEIGHT;
// A frame's band is as wide above as beside the field
static constexpr float GAP = 8, NAME_ROW = 18, LEAST_CELL = 2, FRAME_DOWN = float(W) / H;

// ---- Within an area ----

FieldPlace::FieldPlace(Rect area, float k) : area(area) {
    const Rect inner{area.x, area.y + HEAD, area.w, std::max(0.f, area.h - HEAD)};
    if (k <= 0) {
        cell = std::min(std::max(0.f, inner.w - 2 * LINE_GAP) / W, inner.h / H);
        field = {{inner.x + (inner.w - W * cell) / 2, inner.y}, {W * cell, H * cell}};
        return;
    }
    cell = std::min(inner.w / (W * (1 + 2 * k)), std::max(0.f, inner.h - FRAME_GAP) / (H * (1 + 2 * k * FRAME_DOWN)));
    const Vec2 size{W * cell, H * cell};
    band = {k * size.x, k * size.x};
    field = {{inner.x + (inner.w - size.x) / 2, inner.y + FRAME_GAP + band.y}, size};
}

// ---- The layouts ----

Vec2 FieldsLayout::_framed() const { return {W * (1 + 2 * frame_k), H * (1 + 2 * frame_k * FRAME_DOWN)}; }
float FieldsLayout::_head() const { return NAME_ROW + (frame_k > 0 ? FieldPlace::FRAME_GAP : 0); }
float FieldsLayout::_top(float height) const {
    return std::clamp((room.y - height) / 2, 0.f, at_top ? GAP / 2 : room.y);
}

// Keeps an area's cells from getting larger than `most_cell`. Its title is higher than the NAME_ROW that the layouts
// count with, which makes the field's cells a little smaller: the limit here is higher by as much.
float FieldsLayout::_capped(float cell) const {
    return most_cell > 0 ? std::min(cell, most_cell + (FieldPlace::HEAD - NAME_ROW) / _framed().y) : cell;
}

std::map<int, Rect> FieldsLayout::areas() const {
    std::map<int, Rect> out;
    if (seats.empty()) return out;
    if (kind == duel) out[seats[0]] = _duel_area();
    else if (kind == spectator_band) _place_band(out);
    else if (kind == raid) _place_raid(out);
    else _place_grid(out);
    return out;
}

FieldsLayout::Shape FieldsLayout::_grid_shape() const {
    // The usual number of columns changes only if cells get larger by this factor, as in a narrow strip beside the well
    constexpr float MARKED = 1.2f;
    const int n = int(seats.size());
    const auto shape_of = [&](int columns) {
        const int rows = (n + columns - 1) / columns;
        return Shape{columns, rows,
            std::max(LEAST_CELL, std::min((room.x / float(columns) - GAP) / _framed().x,
                                     (room.y / float(rows) - GAP - _head()) / _framed().y))};
    };
    Shape best = shape_of(n == 4 ? 2 : std::clamp(n, 1, 3));
    for (int columns = 1; columns <= n; ++columns)
        if (const Shape shape = shape_of(columns); shape.cell > MARKED * best.cell) best = shape;
    best.cell = _capped(best.cell);
    return best;
}
void FieldsLayout::_place_grid(std::map<int, Rect>& out) const {
    const Shape shape = _grid_shape();
    const Vec2 area = _framed() * shape.cell + Vec2{0, _head()};
    const Vec2 all{float(shape.columns) * (area.x + GAP) - GAP, float(shape.rows) * (area.y + GAP) - GAP};
    const Vec2 corner{(room.x - all.x) * (to_the_right ? 1 : 0.5f), _top(all.y)};
    for (int i = 0; i < int(seats.size()); ++i)
        out[seats[size_t(i)]] = {
            corner + Vec2{float(i % shape.columns) * (area.x + GAP), float(i / shape.columns) * (area.y + GAP)}, area};
}

// One field at the right edge, as large as the player's own well.
Rect FieldsLayout::_duel_area() const {
    const auto [across, down] = _framed();
    const float head = FieldPlace::HEAD + (frame_k > 0 ? FieldPlace::FRAME_GAP : 0),
                sides = frame_k > 0 ? 0 : 2 * FieldPlace::LINE_GAP;
    const float cell = std::max(LEAST_CELL, std::min({most_cell, (room.x - sides) / across, (room.y - head) / down}));
    const Vec2 area{sides + cell * across, head + cell * down};
    return {{room.x - area.x, _top(area.y)}, area};
}

// Two fields with the fighters' stage between them. On upright screens the stage lies above both fields.
void FieldsLayout::_place_band(std::map<int, Rect>& out) const {
    if (room.y > 1.2f * room.x) {
        constexpr float FIELDS = 0.56f;   // part of the height
        const float cell =
            std::max(LEAST_CELL, std::min((room.x - 3 * GAP) / (2 * W), (FIELDS * room.y - NAME_ROW) / H));
        const Vec2 area{W * cell, H * cell + NAME_ROW}, corner{(room.x - 2 * area.x - GAP) / 2, room.y - area.y - GAP};
        for (int i = 0; i < int(seats.size()); ++i)
            out[seats[size_t(i)]] = {corner + Vec2{float(i) * (area.x + GAP), 0}, area};
        return;
    }
    // Narrowest stage, in units; widest stage, in heights of a field
    constexpr float SHRINK = 0.74f, NARROWEST = 260, WIDEST = 1.75f;
    const float height = room.y - GAP - NAME_ROW, across = std::max(40.f, (room.x - NARROWEST) / 2 - GAP);
    const float cell = std::max(LEAST_CELL, std::min(across / W, height / H)) * SHRINK;
    const Vec2 area{W * cell, H * cell + NAME_ROW};
    const float band = std::clamp(room.x - 2 * area.x - 2 * GAP, NARROWEST, std::max(NARROWEST, WIDEST * height));
    const Vec2 corner{std::max(0.f, (room.x - 2 * area.x - band) / 2), std::max(0.f, (room.y - area.y) / 2)};
    for (int i = 0; i < int(seats.size()); ++i)
        out[seats[size_t(i)]] = {corner + Vec2{float(i) * (area.x + band), 0}, area};
}

// The boss on the left, the squad in a grid on the right, with the number of columns that makes its fields largest.
void FieldsLayout::_place_raid(std::map<int, Rect>& out) const {
    constexpr float SQUAD_GAP = 6, BOSS_GAP = 10, HEAD = FieldPlace::HEAD;
    const auto area_of = [](float cell) { return Vec2{W * cell, H * cell + HEAD}; };
    const auto centered = [&](Vec2 area, float width) {
        return Rect({std::max(0.f, (width - area.x) / 2), _top(area.y)}, area);
    };
    const float tallest = (room.y - HEAD) / H;
    std::vector<int> squad = seats;
    std::erase(squad, RAID_BOSS);
    if (squad.empty())
        return void(out[RAID_BOSS] = centered(area_of(std::max(LEAST_CELL, std::min(room.x / W, tallest))), room.x));

    const float least = 0.22f * room.x,
                zone = std::clamp(W * tallest + 8, least, std::max(least, room.x * std::lerp(0.44f, 0.4f, wide)));
    const float panel = std::max(room.x - BOSS_GAP - zone, room.x * std::lerp(0.56f, 0.58f, wide)),
                boss_zone = std::max(0.f, room.x - BOSS_GAP - panel);
    out[RAID_BOSS] = centered(area_of(std::max(LEAST_CELL, std::min(boss_zone / W, tallest))), boss_zone);

    const int n = int(squad.size());
    Shape best{.cell = 0};
    for (int columns = 1; columns <= n; ++columns) {
        const int rows = (n + columns - 1) / columns;
        const float across = (panel - float(columns - 1) * SQUAD_GAP) / float(columns),
                    down = (room.y - float(rows - 1) * SQUAD_GAP) / float(rows) - HEAD;
        const float cell = _capped(std::max(LEAST_CELL, std::min(across / W, down / H)));
        if (cell > best.cell) best = {columns, rows, cell};
    }
    const Vec2 area = area_of(best.cell);
    const Vec2 all{
        float(best.columns) * (area.x + SQUAD_GAP) - SQUAD_GAP, float(best.rows) * (area.y + SQUAD_GAP) - SQUAD_GAP};
    const Vec2 corner{room.x - panel + (panel - all.x) / 2, std::min(_top(all.y), 10.f)};
    for (int i = 0; i < n; ++i)
        out[squad[size_t(i)]] = {
            corner
                + Vec2{float(i % best.columns) * (area.x + SQUAD_GAP), float(i / best.columns) * (area.y + SQUAD_GAP)},
            area};
}
