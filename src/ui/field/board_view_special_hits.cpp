// The effect of a special that hits this well, which lasts half a second. Also the places that the touch assist
// suggests.
#include "core/effects.h"
#include "core/steering.h"
#include "game/special_codes.h"
#include "ui/field/board_view.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color WHITE{1, 1, 1};

// ---- Hits. `f` runs from 0 to 1. ----

// A number from 0 to 1 that seems random, but is the same in every drawing
static float scatter(double factor) { return float(factor - std::floor(factor)); }

static void arrow(Canvas& c, Vec2 tip, float way, float length, Color color) {
    c.line(tip + Vec2{0, length * way}, tip, color, 3, Edge::smooth);
    c.line(std::array{tip + Vec2{-6, 6 * way}, tip, tip + Vec2{6, 6 * way}}, color, 3, Edge::smooth);
}

static void add_line(Canvas& c, const FieldGrid& grid, float f) {
    const Rect field = grid.field();
    for (int i = 0; i < 3; ++i) {
        const float y = field.bottom() - wrap(1.4f * f + 0.34f * float(i), 1) * field.h;
        c.fill({field.x, y, field.w, std::min(5.f, field.bottom() - y)}, {0.35f, 1, 0.5f, 0.55f * (1 - f)});
    }
}
static void clear_line(Canvas& c, const FieldGrid& grid, float f) {
    c.fill(grid.cells(1, FieldGrid::H, FieldGrid::W, 1), {0.35f, 0.9f, 1, 0.6f * (1 - f)});
}
static void nuke(Canvas& c, const FieldGrid& grid, float f) { c.fill(grid.field(), WHITE.alpha(0.55f * (1 - f))); }
static void random_clear(Canvas& c, const FieldGrid& grid, float f) {
    const Rect field = grid.field();
    for (int i = 0; i < 18; ++i) {
        const Vec2 at{field.x + scatter(43758.5 * std::sin(12.9898 * i)) * field.w,
            field.y + scatter(43758.5 * std::sin(78.233 * i)) * field.h};
        c.fill({at.x - 3, at.y - 3, 6, 6}, {1, 0.6f, 0.2f, 1 - f});
    }
}
static void switch_fields(Canvas& c, const FieldGrid& grid, float f) {
    const Rect field = grid.field();
    for (const float way : {-1.f, 1.f})
        arrow(c, field.center() + Vec2{0.12f * field.w * way, 0}, way, 2 * grid.cell, {0.9f, 0.4f, 1, 1 - f});
}
static void clear_specials(Canvas& c, const FieldGrid& grid, float f) {
    const Rect field = grid.field();
    for (int i = 0; i < 14; ++i) {
        const Vec2 at{field.x + scatter(4317.1 * std::sin(19.19 * i)) * field.w,
            field.y + scatter(9151.3 * std::cos(7.7 * i)) * field.h};
        for (const Vec2 arm : {Vec2{4, 4}, Vec2{4, -4}})
            c.line(at - arm, at + arm, {0.8f, 0.8f, 0.95f, 1 - f}, 1.5f, Edge::smooth);
    }
}
static void gravity(Canvas& c, const FieldGrid& grid, float f) {
    const Rect field = grid.field();
    for (int i = 0; i < 10; ++i) {
        const float y = field.y + wrap(1.3f * f + 0.11f * float(i), 1) * field.h;
        c.fill({field.x + (float(i) + 0.5f) / 10 * field.w - 1, y, 2, std::min(1.8f * grid.cell, field.bottom() - y)},
            {0.3f, 0.95f, 0.95f, 0.8f * (1 - f)});
    }
}
static void quake(Canvas& c, const FieldGrid& grid, float f) {
    const Rect field = grid.field();
    for (int i = 0; i < 7; ++i) {
        const float moved = std::sin(30 * f + float(i)) * grid.cell;
        c.fill({field.x + std::max(0.f, moved), field.y + (float(i) + 0.5f) / 7 * field.h - 1,
                   field.w - std::abs(moved), 2},
            {1, 0.85f, 0.3f, 0.6f * (1 - f)});
    }
}
static void bomb(Canvas& c, const FieldGrid& grid, float f) {
    const Rect field = grid.field();
    for (int i = 0; i < 14; ++i)
        c.line(field.center(), field.center() + at_angle(TAU * float(i) / 14, 0.7f * f * field.w),
            {1, 0.5f, 0.12f, 1 - f}, 2, Edge::smooth);
}
static void zebra(Canvas& c, const FieldGrid& grid, float f) {
    for (int col = 1; col < FieldGrid::W; col += 2)
        c.fill(grid.cells(col, 1, 1, FieldGrid::H), {0.95f, 0.95f, 1, 0.35f * (1 - f)});
}
static void left_gravity(Canvas& c, const FieldGrid& grid, float f) {
    const Rect field = grid.field();
    for (int i = 0; i < 10; ++i) {
        const float head = field.x + (1 - wrap(1.3f * f + 0.11f * float(i), 1)) * field.w,
                    tail = std::max(field.x, head - 1.8f * grid.cell);
        c.fill({tail, field.y + (float(i) + 0.5f) / 10 * field.h - 1, head - tail, 2}, {0.4f, 1, 1, 0.8f * (1 - f)});
    }
}
static void piece_change(Canvas& c, const FieldGrid& grid, float f) {
    const Cells& cells = Game->active_cells();
    Vec2 middle = Game->active.type && !cells.empty() ? Vec2() : grid.field().center();
    if (Game->active.type)
        for (const Cell& cell : cells)
            middle =
                middle
                + grid.rect(Game->active.col + cell.x, Game->active.row + cell.y).center() * (1 / float(cells.size()));
    if (Game->active.type && effects().smooth_fall) middle.y += Game->fall_progress() * grid.cell;
    turned_outline(c, turned_square(middle, (1.5f + f) * grid.cell / std::sqrt(2.f), TAU * (f + 0.125f)),
        {1, 0.5f, 0.85f, 1 - f}, 2);
}

void BoardView::_draw_special_fx(Canvas& c, float f) const {
    constexpr void (*OVERLAYS[])(Canvas&, const FieldGrid&, float) = {add_line, clear_line, nuke, random_clear,
        switch_fields, clear_specials, gravity, quake, bomb, zebra, left_gravity, piece_change};
    if (_special >= Special::ADD_LINE && _special <= Special::PIECE_CHANGE)
        OVERLAYS[_special - Special::ADD_LINE](c, grid, f);
}

// ---- The touch assist ----

bool BoardView::_assist_on() const {
    return steering().touch_scheme == 3 && _has_piece() && !Game->assist.slots.empty();
}

static FieldCells cells_of(const TouchAssist::Slot& slot) {
    FieldCells cells;
    for (const Cell& cell : Pieces::cells(Game->active.type, slot.rot, Game->srs))
        cells.push_back({slot.col + cell.x, slot.row + cell.y, cell.v});
    return cells;
}
static Vec2 middle_of(const FieldCells& cells, const FieldGrid& grid) {
    Vec2 middle;
    for (const FieldCell& cell : cells)
        middle = middle + grid.rect(cell.col, cell.row).center() * (1 / float(cells.size()));
    return middle;
}

// A line around the whole shape
static void draw_edges(Canvas& c, const FieldCells& cells, const FieldGrid& grid, Color color, float width) {
    const auto holds = [&](int col, int row) {
        return std::any_of(
            cells.begin(), cells.end(), [&](const FieldCell& cell) { return cell.col == col && cell.row == row; });
    };
    const float half = width / 2;
    for (const FieldCell& cell : cells) {
        const Rect r = grid.rect(cell.col, cell.row);
        if (!holds(cell.col, cell.row - 1)) c.fill({r.x - half, r.y - half, r.w + width, width}, color);
        if (!holds(cell.col, cell.row + 1)) c.fill({r.x - half, r.bottom() - half, r.w + width, width}, color);
        if (!holds(cell.col - 1, cell.row)) c.fill({r.x - half, r.y - half, width, r.h + width}, color);
        if (!holds(cell.col + 1, cell.row)) c.fill({r.right() - half, r.y - half, width, r.h + width}, color);
    }
}
static void draw_badge(Canvas& c, Vec2 middle, float radius, Color color, int number) {
    c.disc(middle, radius + 2, {0, 0, 0, 0.8f});
    c.disc(middle, radius, color);
    const std::string text = std::to_string(number);
    const float size = std::round(1.25f * radius);
    c.text(middle - default_font.ink(text, size).center(), text,
        {.size = size, .color = Color{0.04f, 0.03f, 0.1f}, .font = default_font});
}

void BoardView::_draw_assist(Canvas& c) const {
    constexpr Color ASSIST_COLS[] = {{0.4f, 1, 0.55f}, {0.4f, 0.85f, 1}, {1, 0.5f, 0.9f}};
    const float pulse = 0.5f + 0.5f * swing(0.006), width = std::max(2.5f, 0.12f * grid.cell);
    for (size_t i = 0; i < Game->assist.slots.size(); ++i) {
        const Color color = ASSIST_COLS[i % std::size(ASSIST_COLS)];
        FieldCells cells = cells_of(Game->assist.slots[i]);
        std::erase_if(cells, [](const FieldCell& cell) { return cell.row < 1; });
        if (cells.empty()) continue;
        for (const FieldCell& cell : cells) c.fill(grid.rect(cell.col, cell.row), color.alpha(0.26f + 0.14f * pulse));
        draw_edges(c, cells, grid, {0, 0, 0, 0.75f}, width + 3);
        draw_edges(c, cells, grid, color.alpha(0.85f + 0.15f * pulse), width);
        draw_badge(
            c, middle_of(cells, grid), std::max(9.f, 0.36f * grid.cell) * (1 + 0.06f * pulse), color, int(i) + 1);
    }
}

int BoardView::assist_at_global(Vec2 point) const {
    const Vec2 at = point - rect_in(scene.root(), {}).at();
    if (!_has_piece() || !grid.field().has(at)) return -1;
    int nearest = -1;
    float least = 0;
    for (size_t i = 0; i < Game->assist.slots.size(); ++i) {
        const FieldCells cells = cells_of(Game->assist.slots[i]);
        if (cells.empty()) continue;
        const float distance = (middle_of(cells, grid) - at).length();
        if (nearest >= 0 && distance >= least) continue;
        nearest = int(i);
        least = distance;
    }
    return nearest;
}
