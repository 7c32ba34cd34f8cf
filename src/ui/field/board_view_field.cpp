// The settled blocks. Once the field has stood still for a drawing they are kept as a picture; only what moves is drawn
// over it. While it changes from drawing to drawing, they are painted at once.
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/special_codes.h"
#include "ui/field/board_view.h"
#include "ui/field/garbage_brand.h"
#include "ui/field/special_tex.h"
#include "ui/kit/fx_shapes.h"

static constexpr int COLORS = 5;
static constexpr Color GRID_COLOR{0.5f, 0.2f, 0.6f, 0.16f};

template <class F> static void each_cell(const Field& field, F draw) {   // that holds a block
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
        if (!_jelly_hidden[size_t(i)] && (with_specials || !Special::is_block(value)))
            painter.block(c, at, col, row, value);
    });
}

void BoardView::_draw_kept_stack(Canvas& c) {
    if (_skin_animated()) {
        _fc_mode = "live";
        _fc_built.reset();
        return _paint_stack(c, grid, true);
    }
    const bool glow = Settings->special_glow;   // then specials are drawn anew each time
    StackKey key{Game->field, Game->garbage, _jelly_hidden, grid.cell, grid.density, BlockLook::now()};
    if (_fc_last != Game->field) {
        _fc_mode = "repaint";
        _fc_last = Game->field;
        _paint_stack(c, grid, !glow);
    } else {
        const Vec2 margin{_FC_MARGIN, _FC_MARGIN}, size = grid.field().size() + margin * 2;
        _fc_mode = "blit";
        if (_fc_built != key) {
            _fc_mode = "build";
            _field_vp.paint(
                size, [&](Canvas& target) { _paint_stack(target, {margin, grid.cell, grid.density}, !glow); });
            _fc_built = std::move(key);
        }
        c.picture(_field_vp.picture(), {grid.snap(grid.origin) - margin, size});
    }
    if (!glow) return;
    const CellPainter painter;
    each_cell(Game->field, [&](int, int col, int row, int value) {
        if (Special::is_block(value)) painter.block(c, grid, col, row, value);
    });
}

// For weak machines: one tinted tile a cell, and finished ones for specials.
void BoardView::_draw_plain_stack(Canvas& c) {
    _plain_cells = _single_cells = 0;
    const CellPainter painter(&Game->garbage);
    const Picture tile = CellPainter::tile();
    each_cell(Game->field, [&](int i, int col, int row, int value) {
        if (_jelly_hidden[size_t(i)]) return;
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
    if (!Settings->fx_piece_glow || !Settings->fx_grid_glow || !Settings->effects_enabled || _death_t >= 0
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

// ---- Cleared rows vanish from the bottom, and what lies above them falls ----

void BoardView::_start_cascade(const std::vector<int>& rows) {
    if (int(rows.size()) < _CASCADE_MIN_LINES) return;
    Cascade cascade;
    cascade.order = rows;
    std::sort(cascade.order.rbegin(), cascade.order.rend());
    cascade.dur = float(rows.size()) * _CASCADE_STEP + 0.06f;
    for (int row = H, from = H; row >= 1; --row) {
        if (std::find(rows.begin(), rows.end(), row) != rows.end()) continue;
        const size_t to = size_t(Protocol::idx(1, row)), now = size_t(Protocol::idx(1, from--));
        std::copy_n(&Game->field[now], W, &cascade.pre[to]);
        std::copy_n(&Game->garbage[now], W, &cascade.garbage[to]);
    }
    _cascade = std::move(cascade);
    redraw();
}

void BoardView::_draw_cascade(Canvas& c) const {
    const std::vector<int>& order = _cascade->order;
    const float steps = _cascade->t / _CASCADE_STEP;
    const int done = int(steps);
    const CellPainter painter(&_cascade->garbage);
    const float rest = 1 - std::clamp(steps - float(done), 0.f, 1.f), eased = 1 - rest * rest * rest;
    for (int row = 1; row <= H; ++row) {
        const auto cleared = std::find(order.begin(), order.end(), row);
        if (cleared != order.end()) {
            const Rect band = grid.cells(1, row, W, 1);
            const float gone = steps - float(cleared - order.begin());   // below 0: its turn has not come
            if (gone < 0) c.fill(band.grown(-1), {1, 1, 1, 0.3f});
            else if (gone < 1) c.fill(band.grown(-gone * grid.cell / 2), {1, 1, 1, 0.9f * (1 - gone)});
            continue;
        }
        float drop = 0;
        for (int i = 0; i < int(order.size()) && order[size_t(i)] > row; ++i)
            drop += i < done ? 1 : i == done ? eased : 0;
        for (int col = 1; col <= W; ++col)
            if (const int value = _cascade->pre[size_t(Protocol::idx(col, row))])
                painter.block(c, grid, col, row, value, 1, {0, drop * grid.cell});
    }
}

// ---- A settled piece wobbles ----

void BoardView::_start_jelly(const FieldCells& cells) {
    for (const FieldCell& cell : cells) _jelly_hidden.set(size_t(Protocol::idx(cell.col, cell.row)));
    _jelly.push_back({cells});
    redraw();
}

void BoardView::_draw_jelly(Canvas& c) const {
    if (_jelly.empty()) return;
    const CellPainter painter(&Game->garbage);
    const float amp = painter.look.skin == "rounded" ? 1.5f : 1;
    const Transform before = c.set_transform({});
    for (const Jelly& jelly : _jelly) {
        const float part = std::clamp(jelly.t / JELLY_DUR, 0.f, 1.f),
                    swing = std::exp(-4 * part) * std::cos(2 * TAU * part);
        for (const FieldCell& cell : jelly.cells) {
            const Rect r = grid.rect(cell.col, cell.row);
            c.set_transform(
                {.scale = {1 + 0.4f * amp * swing, 1 - 0.5f * amp * swing}, .pivot = {r.center().x, r.bottom()}});
            painter.block(c, grid, cell.col, cell.row, cell.v);
        }
    }
    c.set_transform(before);
}
