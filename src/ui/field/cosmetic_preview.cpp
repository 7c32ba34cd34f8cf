#include "ui/field/cosmetic_preview.h"
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "core/settings.h"
#include "ui/field/block_art.h"
#include "ui/kit/field_frame.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color GROUND{0.04f, 0.02f, 0.09f}, GRID_COLOR{0.5f, 0.2f, 0.6f, 0.13f};
static constexpr int W = FieldGrid::W, H = CosmeticPreview::VIS_ROWS, CLEARED_ROW = 7, PIECE_ROW = 6;
static constexpr float PAUSE = 0.7f, CLEAR_DUR = 0.9f, DROP_DUR = 0.55f, LOCK_DUR = 0.16f, SPAWN_DUR = 0.5f,
                       DEATH_REVEAL = 1.2f, FLASH_DUR = 0.28f;
// A T piece that points down, its upper left cell in column 5
static constexpr Cell POINTING_DOWN[] = {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {1, 1, 0}};

const CosmeticPreview::Demo CosmeticPreview::DEMOS[] = {
    {"block_skin", 0, nullptr, &CosmeticPreview::_draw_skin},
    {"field_frame", 0, nullptr, &CosmeticPreview::_draw_frame},
    {"clear_fx", CLEAR_DUR + PAUSE, &CosmeticPreview::_begin_clear, &CosmeticPreview::_draw_clear},
    {"drop_style", DROP_DUR + PAUSE, &CosmeticPreview::_begin_drop, &CosmeticPreview::_draw_drop},
    {"lock_style", LOCK_DUR + PAUSE, &CosmeticPreview::_begin_lock, &CosmeticPreview::_draw_lock},
    {"ghost_style", 0, nullptr, &CosmeticPreview::_draw_ghost},
    {"spawn_style", 2 * SPAWN_DUR, nullptr, &CosmeticPreview::_draw_spawn},
    {"win_flourish", 1.6f, &CosmeticPreview::_begin_flourish, &CosmeticPreview::_draw_flourish},
    {"death_field", DEATH_REVEAL + 2, nullptr, &CosmeticPreview::_draw_death_field},
};

CosmeticPreview::CosmeticPreview() {
    set_min_size({268, 184});
    set_pointer(Pointer::pass);
    set_clip(true);   // trails begin above the well, sparks below it
    each_frame(this, [this](float seconds) { _step(seconds); });
}

void CosmeticPreview::configure(std::string category, std::string option) {
    const auto demo =
        std::find_if(std::begin(DEMOS), std::end(DEMOS), [&](const Demo& d) { return d.category == category; });
    _demo = demo == std::end(DEMOS) ? nullptr : demo;
    _option = option.empty() ? "default" : std::move(option);
    _clear.reset();
    _drop.reset();
    _settle.reset();
    _particles.clear();
    _lay_out();
    _restart();
}
void CosmeticPreview::_restart() {
    _cycle = 0;
    if (_demo && _demo->begin) (this->*_demo->begin)();
    redraw();
}

void CosmeticPreview::_step(float seconds) {
    if (!shown()) return;
    _particles.refill();
    _particles.step(seconds);
    _lay_out();
    _cycle += seconds;
    const bool burnt_out = _demo && _demo->begin == &CosmeticPreview::_begin_flourish && _particles.count() == 0;
    if (_demo && _demo->loop > 0 && (_cycle >= _demo->loop || burnt_out)) return _restart();
    if (_clear) _clear->step(seconds);
    if (_drop) _drop->t = _cycle;
    if (_settle) _settle->t = _cycle;
    redraw();
}

void CosmeticPreview::_lay_out() {
    _grid.density = scene.density();
    _grid.cell = std::max(8.f, std::floor(std::min(size().x / W, size().y / H)));
    _grid.origin = {std::round((size().x - W * _grid.cell) / 2), std::round((size().y - H * _grid.cell) / 2)};
}

// ---- The well and its content ----

void CosmeticPreview::draw(Canvas& c) {
    if (size().x < 8 || size().y < 8) return;
    _lay_out();
    const Rect well = _well();
    c.fill(well, GROUND);
    if (!_demo || _demo->draw != &CosmeticPreview::_draw_skin) {
        for (int col = 1; col <= W + 1; ++col)
            c.line({_grid.rect(col, 1).x, well.y}, {_grid.rect(col, 1).x, well.bottom()}, GRID_COLOR);
        for (int row = 1; row <= H + 1; ++row)
            c.line({well.x, _grid.rect(1, row).y}, {well.right(), _grid.rect(1, row).y}, GRID_COLOR);
    }
    if (_demo) (this->*_demo->draw)(c);
}

static int stack_value(int col, int row) { return (col + row) % 5 + 1; }
void CosmeticPreview::_draw_stack(Canvas& c, int rows) const {
    const CellPainter painter;
    for (int row = H + 1 - rows; row <= H; ++row)
        for (int col = 1; col <= W; ++col)
            if ((3 * col + 7 * row) % 11) painter.block(c, _grid, col, row, stack_value(col, row));
}
static FieldCells landed_piece(int value) {
    return {{5, PIECE_ROW, value}, {6, PIECE_ROW, value}, {7, PIECE_ROW, value}, {6, PIECE_ROW - 1, value}};
}
static void draw_cells(Canvas& c, const FieldGrid& grid, const FieldCells& cells) {
    const CellPainter painter;
    for (const FieldCell& cell : cells) painter.block(c, grid, cell.col, cell.row, cell.v);
}

// ---- Demonstrations ----

void CosmeticPreview::_draw_skin(Canvas& c) {
    const CellPainter painter;
    for (int row = 1; row <= H; ++row)
        for (int col = 1; col <= W; ++col) {
            const int value = (col + 2 * row) % 5 + 1;
            const Rect cell = _grid.rect(col, row).grown(-1);
            const Color color = Palette->block_color(value);
            if (_option == "default") painter.plain(c, cell, color);
            else draw_skin_cell(c, cell, color, 1, _option, col, row, value);
        }
}

void CosmeticPreview::_draw_frame(Canvas& c) {
    _draw_stack(c, 4);
    const auto& covering = CosmeticStore::FRAMES_ALL_FIELDS;
    if (std::find(std::begin(covering), std::end(covering), _option) == std::end(covering))
        return draw_cos_frame(c, _well().grown(-1), _option);
    const float band = 0.13f * std::min(_well().w, _well().h);
    FieldFrame{.id = _option, .field = _well().grown(-band), .band = {band, band}, .color = Palette->player_accent(1)}
        .draw(c);
}

void CosmeticPreview::_begin_clear() {
    _clear = ClearFx{.fx = _option, .dur = CLEAR_DUR, .rows = {CLEARED_ROW}, .colors = {{}}};
    for (int col = 1; col <= W; ++col)
        _clear->colors[0][size_t(col - 1)] = Palette->block_color(stack_value(col, CLEARED_ROW));
    seed_fx_parts(*_clear, _option, _grid, _particles);
    if (_option != "default") return;
    for (int col = 1; col <= W; ++col)   // the default style also has sparks, as in the well
        _particles.add(_grid.rect(col, CLEARED_ROW).center(), {fx_random.real(-110, 110), fx_random.real(-180, -40)},
            fx_random.real(0.4f, 0.8f), _clear->colors[0][size_t(col - 1)]);
}
void CosmeticPreview::_draw_clear(Canvas& c) {
    const CellPainter painter;
    const bool plays = _clear && _clear->t <= _clear->dur;
    for (int row = 4; row <= H; ++row)
        for (int col = 1; col <= W; ++col)
            if (row != CLEARED_ROW || !plays) painter.block(c, _grid, col, row, stack_value(col, row));
    if (!plays) return;
    draw_clear_fx(c, *_clear, _grid);
    if (_option == "default")
        c.fill(_grid.cells(1, CLEARED_ROW, W, 1), Color{1, 1, 1, 0.7f * std::max(0.f, 1 - _clear->t / FLASH_DUR)});
    _particles.draw(c);
}

void CosmeticPreview::_begin_drop() {
    _drop = DropFx{.style = _option, .dur = DROP_DUR, .cells = landed_piece(2), .distance = 12};
}
void CosmeticPreview::_draw_drop(Canvas& c) {
    _draw_stack(c, 2);
    draw_cells(c, _grid, landed_piece(2));
    if (_drop && _drop->t <= _drop->dur) draw_drop_fx(c, *_drop, _grid);
}

void CosmeticPreview::_begin_lock() { _settle = SettleFx{.style = _option, .dur = LOCK_DUR, .cells = landed_piece(4)}; }
void CosmeticPreview::_draw_lock(Canvas& c) {
    _draw_stack(c, 3);
    draw_cells(c, _grid, landed_piece(4));
    if (_settle && _settle->t <= _settle->dur) draw_settle(c, *_settle, _grid);
}

void CosmeticPreview::_draw_ghost(Canvas& c) {
    constexpr int FALLING = 2, LANDING = 6, VALUE = 5;
    _draw_stack(c, 1);
    const CellPainter painter;
    std::vector<RayCell> rays;
    for (const Cell& cell : POINTING_DOWN) {
        painter.block(c, _grid, 5 + cell.x, FALLING + cell.y, VALUE);
        rays.push_back({5 + cell.x, cell.y});
        if (_option != "raycast") draw_ghost(c, _grid, 5 + cell.x, LANDING + cell.y, VALUE, 0, _option);
    }
    if (_option == "raycast") draw_raycast(c, _grid, rays, FALLING, LANDING, Palette->block_color(VALUE));
}

static float scatter(int i) {   // -0.5 to 0.5
    const double value = 43758.5453 * std::sin(12.9898 * i);
    return float(value - std::floor(value)) - 0.5f;
}
static SpawnLook arriving(std::string_view style, float left, Cell at, float cell) {
    if (style == "rise") return {{0, 0.9f * left * cell}};
    if (style == "assemble")
        return {Vec2{scatter(3 * at.x + at.y), scatter(at.x + 5 * at.y)} * (2.4f * left * cell), 1 - 0.5f * left};
    if (style == "materialize") return {{}, 1 - 0.85f * left};
    return {{}, style == "default" ? 1 - left : 1};
}
void CosmeticPreview::_draw_spawn(Canvas& c) {
    constexpr int ROW = 3, VALUE = 3;
    const float left = std::clamp(1 - _cycle / SPAWN_DUR, 0.f, 1.f);
    const CellPainter painter;
    for (const Cell& cell : POINTING_DOWN) {
        const SpawnLook look = arriving(_option, left, cell, _grid.cell);
        painter.block(c, _grid, 5 + cell.x, ROW + cell.y, VALUE, look.alpha, look.moved);
    }
    if (left > 0)
        for (const Cell& cell : POINTING_DOWN)
            draw_spawn_overlay(c, _option, left, _grid.rect(5 + cell.x, ROW + cell.y), Palette->block_color(VALUE));
}

// Sparks start anywhere in a field of full height, of which the preview shows only the upper rows
void CosmeticPreview::_begin_flourish() {
    for (int i = _particles.take(80); i > 0; --i) {
        const Vec2 from = _grid.rect(fx_random.range(1, W), fx_random.range(1, FieldGrid::H)).center();
        _particles.add(from, at_angle(-TAU / 4 + fx_random.real(-0.9f, 0.9f), fx_random.real(140, 440)),
            fx_random.real(0.8f, 1.7f), from_hsv({fx_random.real(), 0.7f, 1}));
    }
}
void CosmeticPreview::_draw_flourish(Canvas& c) {
    _draw_stack(c, 3);
    _particles.draw(c);
}

void CosmeticPreview::_draw_death_field(Canvas& c) {   // a whole field, small, filled from the top
    std::string cells;                                 // empty: random colours
    if (_option.starts_with("preset:")) cells = CosmeticStore::preset_cells(_option.substr(7));
    else if (_option == Settings->cos_death_field) cells = Cosmetics->death_field_cells();
    const float side = std::floor(_well().h / FieldGrid::H * _grid.density) / _grid.density;
    const Vec2 from = _grid.snap(_well().center() - Vec2{W * side, FieldGrid::H * side} * 0.5f);
    const int shown = int(std::min(1.f, _cycle / DEATH_REVEAL) * CosmeticStore::DEATH_AREA);
    Random colors(1);
    for (int i = 0; i < shown; ++i) {
        const int value = cells.empty() ? colors.range(1, 5) : cells[size_t(i)] - '0';
        const Vec2 at = from + Vec2{float(i % W), float(i / W)} * side;
        if (value > 0) c.fill({at, {side - 1 / _grid.density, side - 1 / _grid.density}}, Palette->block_color(value));
    }
}
