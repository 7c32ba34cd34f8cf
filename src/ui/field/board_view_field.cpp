// The settled blocks. If two drawings in a row show the same field, its blocks are kept as a picture, and only moving
// things are drawn over it. While the field changes with every drawing, its blocks are painted directly.
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/palette.h"
#include "game/special_codes.h"
#include "ui/field/board_view.h"
#include "ui/field/garbage_brand.h"
#include "ui/field/special_tex.h"
#include "ui/kit/fx_shapes.h"

static constexpr int COLORS = 5;
static constexpr Color GRID_COLOR{0.5f, 0.2f, 0.6f, 0.16f};

template <class F> static void each_cell(const Field& field, F draw) {   // only cells that hold a block
    for (int i = 0; i < FieldGrid::W * FieldGrid::H; ++i)
        if (field[size_t(i)]) draw(i, i % FieldGrid::W + 1, i / FieldGrid::W + 1, int(field[size_t(i)]));
}

bool BoardView::_skin_animated() const {
    const std::string skin = Cosmetics->block_skin();
    return skin == "wireframe" || skin == "holofoil";
}
bool BoardView::_has_plain_cells() const {
    return Palette->block_style != "cosmic" && Palette->block_style != "bevel" && Cosmetics->block_skin() == "default";
}
bool BoardView::_field_has_special() const {
    return std::any_of(Game->field.begin(), Game->field.end(), Special::is_block);
}
bool BoardView::_has_brand_fx() const {
    return std::any_of(Game->garbage.begin(), Game->garbage.end(),
        [](int mark) { return mark > 1 && GarbageBrand::animated(GarbageBrand::style_of(mark)); });
}

// ---- Painting them ----

void BoardView::_paint_stack(Canvas& c, const FieldGrid& at, bool with_specials) const {
    const CellPainter painter(&Game->garbage);
    each_cell(Game->field, [&](int i, int col, int row, int value) {
        if (!_wobbling[size_t(i)] && (with_specials || !Special::is_block(value)))
            painter.block(c, at, col, row, value);
    });
}

void BoardView::_draw_kept_stack(Canvas& c) {
    if (_skin_animated()) {
        _way = "live";
        _stack_key.reset();
        return _paint_stack(c, grid, true);
    }
    // Glowing specials change all the time, so the kept picture leaves them out
    const bool glow = effects().special_glow;
    StackKey key{Game->field, Game->garbage, _wobbling, grid.cell, grid.density, BlockLook::now()};
    if (_field_before != Game->field) {
        _way = "repaint";
        _field_before = Game->field;
        _paint_stack(c, grid, !glow);
    } else {
        const Vec2 margin{STACK_MARGIN, STACK_MARGIN}, size = grid.field().size() + margin * 2;
        _way = "blit";
        if (_stack_key != key) {
            _way = "build";
            _stack.paint(size, [&](Canvas& target) { _paint_stack(target, {margin, grid.cell, grid.density}, !glow); });
            _stack_key = std::move(key);
        }
        c.picture(_stack.picture(), {grid.snap(grid.origin) - margin, size});
    }
    if (!glow) return;
    const CellPainter painter;
    each_cell(Game->field, [&](int, int col, int row, int value) {
        if (Special::is_block(value)) painter.block(c, grid, col, row, value);
    });
}

// For weak machines: each cell is one tinted tile, or a finished tile for a special.
void BoardView::_draw_plain_stack(Canvas& c) {
    _plain_cells = _single_cells = 0;
    const CellPainter painter(&Game->garbage);
    const Picture tile = CellPainter::tile();
    each_cell(Game->field, [&](int i, int col, int row, int value) {
        if (_wobbling[size_t(i)]) return;
        const Rect cell = grid.rect(col, row);
        const bool plain = value <= COLORS && !painter.is_mono(i, value) && painter.garbage_style(i, value).empty();
        ++(plain ? _plain_cells : _single_cells);
        if (Special::is_block(value)) SpecialTex::draw(c, cell, value);
        else if (!plain) painter.block(c, grid, col, row, value);
        else if (tile) c.picture(tile, cell.grown(-1), Palette->block_color(value));
        else c.fill(cell.grown(-1), Palette->block_color(value));
    });
}

void BoardView::_draw_brand_fx(Canvas& c) const {
    if (_death_t >= 0 || !_has_brand_fx()) return;
    each_cell(Game->field, [&](int i, int col, int row, int value) {
        const std::string_view style = GarbageBrand::style_of(Game->garbage[size_t(i)]);
        if (value <= COLORS && GarbageBrand::animated(style))
            GarbageBrand::overlay(c, grid.rect(col, row).grown(-1), style, double(now_ms()) / 1000, i);
    });
}

// ---- The ground, and the light that the falling piece throws on it ----

void BoardView::_draw_grid(Canvas& c) const {
    const Rect field = grid.field();
    for (int col = 1; col <= W + 1; ++col) {
        const float x = grid.rect(col, 1).x;
        c.line({x, field.y}, {x, field.bottom()}, GRID_COLOR);
    }
    for (int row = 1; row <= H + 1; ++row) {
        const float y = grid.rect(1, row).y;
        c.line({field.x, y}, {field.right(), y}, GRID_COLOR);
    }
    const Cells& cells = Game->active_cells();
    if (!effects().fx_piece_glow || !effects().fx_grid_glow || !effects().effects_enabled || _death_t >= 0
        || !_has_piece() || cells.empty())
        return;
    const Vec2 middle = _piece_middle();
    float half = 0;
    for (const Cell& cell : cells) half = std::max(half, (Vec2{float(cell.x), float(cell.y)} - middle).length());
    const float reach = (half + 2) * grid.cell;
    const Vec2 at = grid.origin
                  + (Vec2{float(Game->active.col), float(Game->active.row)} + middle - Vec2{0.5f, 0.5f}) * grid.cell
                  + _piece_shift();
    soft_light(c, at, reach, Palette->block_color(cells.front().v).mix({1, 1, 1}, 0.6f).alpha(0.26f));
}

// ---- Cleared rows vanish from the bottom, and the blocks above them fall ----

void BoardView::_start_cascade(const std::vector<int>& rows) {
    Cascade cascade{{rows.rbegin(), rows.rend()}};
    for (int row = H, from = H; row >= 1; --row) {
        if (std::find(rows.begin(), rows.end(), row) != rows.end()) continue;
        const size_t to = size_t(Protocol::idx(1, row)), now = size_t(Protocol::idx(1, from--));
        std::copy_n(&Game->field[now], W, &cascade.field[to]);
        std::copy_n(&Game->garbage[now], W, &cascade.garbage[to]);
    }
    _cascade = std::move(cascade);
    redraw();
}

// ---- A settled piece wobbles ----

void BoardView::_start_wobble(const FieldCells& cells) {
    for (const FieldCell& cell : cells) _wobbling.set(size_t(Protocol::idx(cell.col, cell.row)));
    _wobbles.push_back({cells});
    redraw();
}
void BoardView::_draw_wobbles(Canvas& c) const {
    if (_wobbles.empty()) return;
    const CellPainter painter(&Game->garbage);
    for (const Wobble& wobble : _wobbles) draw_wobble(c, wobble, grid, painter);
}
