#include "ui/field/well_events.h"

static constexpr int W = FieldGrid::W, H = FieldGrid::H, CELLS = W * H;

void draw_cascade(Canvas& c, const Cascade& cascade, const FieldGrid& grid) {
    const std::vector<int>& rows = cascade.rows;
    const float steps = cascade.t / Cascade::STEP, rest = 1 - std::min(1.f, steps - std::floor(steps)),
                eased = 1 - rest * rest * rest;
    const CellPainter painter(&cascade.garbage);
    for (int row = 1; row <= H; ++row) {
        float drop = 0;
        bool cleared = false;
        for (size_t i = 0; i < rows.size() && rows[i] >= row; ++i) {
            const float gone = steps - float(i);   // below 0: this row has not begun to vanish
            const Rect band = grid.cells(1, row, W, 1);
            if (rows[i] > row) drop += gone >= 1 ? 1 : gone >= 0 ? eased : 0;
            else if (gone < 0) c.fill(band.grown(-1), {1, 1, 1, 0.3f});
            else if (gone < 1) c.fill(band.grown(-gone * grid.cell / 2), {1, 1, 1, 0.9f * (1 - gone)});
            cleared |= rows[i] == row;
        }
        for (int col = 1; col <= W && !cleared; ++col)
            if (const int value = cascade.field[size_t(Protocol::idx(col, row))])
                painter.block(c, grid, col, row, value, 1, {0, drop * grid.cell});
    }
}

void draw_wobble(Canvas& c, const Wobble& wobble, const FieldGrid& grid, const CellPainter& painter) {
    const float part = std::clamp(wobble.t / wobble.dur, 0.f, 1.f),
                strength = painter.look.skin == "rounded" ? 1.5f : 1,
                swing = strength * std::exp(-4 * part) * std::cos(2 * TAU * part);
    const Transform before = c.set_transform({});
    for (const FieldCell& cell : wobble.cells) {
        const Rect r = grid.rect(cell.col, cell.row);
        c.set_transform({.scale = {1 + 0.4f * swing, 1 - 0.5f * swing}, .pivot = {r.center().x, r.bottom()}});
        painter.block(c, grid, cell.col, cell.row, cell.v);
    }
    c.set_transform(before);
}

static std::pair<int, int> snake_cell(int k) {   // column and row
    const int row = k / W + 1, i = k % W;
    return {row % 2 ? i + 1 : W - i, row};
}
float draw_lost_field(
    Canvas& c, const FieldGrid& grid, const Field& field, const CellPainter& painter, LostField lasts, float t) {
    constexpr int EDGE = 12, LIGHT = 22;   // how many cells glow at the filling edge, and how many in the running light
    const int shown = std::clamp(int(t / lasts.fills * CELLS), 0, CELLS);
    const float glowing = t - lasts.fills;
    for (int k = 0; k < shown; ++k) {
        const auto [col, row] = snake_cell(k);
        if (const int value = field[size_t(Protocol::idx(col, row))]) painter.block(c, grid, col, row, value);
    }
    for (int k = std::max(0, shown - EDGE); k < shown && glowing < 0; ++k) {
        const auto [col, row] = snake_cell(k);
        c.outline(grid.rect(col, row).grown(-1), {1, 1, 1, 0.2f + 0.45f * float(k - (shown - EDGE)) / EDGE}, 2);
    }
    for (int j = 0; j < LIGHT && glowing >= 0 && glowing <= lasts.glows; ++j) {
        const int k = int(glowing / lasts.glows * CELLS) - j;
        if (k < 0 || k >= CELLS) continue;
        const auto [col, row] = snake_cell(k);
        const float strength = 1 - float(j) / LIGHT;
        const Rect r = grid.rect(col, row).grown(-1);
        c.fill(r, {1, 1, 1, 0.1f + 0.45f * strength * strength});
        c.outline(r, {1, 1, 1, 0.3f + 0.6f * strength}, 1 + 2 * strength);
    }
    const float dark = std::clamp((glowing - lasts.glows) / lasts.darkens, 0.f, 1.f);
    if (dark > 0) c.fill(grid.field(), {0, 0, 0, 0.6f * dark});
    return dark;
}
