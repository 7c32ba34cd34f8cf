// What fills the field of a player who is out, row by row like a snake; and the next piece, faint in the place where it
// will appear.
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "ui/field/board_view.h"

static constexpr int CELLS = FieldGrid::W * FieldGrid::H, TRAIL = 22, EDGE = 12;

static std::pair<int, int> snake_cell(int k) {   // column and row
    const int row = k / FieldGrid::W + 1, i = k % FieldGrid::W;
    return {row % 2 ? i + 1 : FieldGrid::W - i, row};
}
std::string BoardView::ordinal(int n) {
    static constexpr const char* forms[] = {"%dth", "%dst", "%dnd", "%drd"};
    const bool teen = n % 100 >= 11 && n % 100 <= 13;
    return tr(forms[n % 10 <= 3 && !teen ? n % 10 : 0], n);
}

void BoardView::_draw_death(Canvas& c) const {
    const CellPainter painter(&Game->garbage);
    const int shown = std::clamp(int(_death_t / DEATH_REVEAL * CELLS), 0, CELLS);
    for (int k = 0; k < shown; ++k) {
        const auto [col, row] = snake_cell(k);
        if (const int value = Game->field[size_t(Protocol::idx(col, row))]) painter.block(c, grid, col, row, value);
    }
    if (_death_t < DEATH_REVEAL) {
        for (int k = std::max(0, shown - EDGE); k < shown; ++k) {
            const auto [col, row] = snake_cell(k);
            c.outline(grid.rect(col, row).grown(-1), {1, 1, 1, 0.2f + 0.45f * float(k - (shown - EDGE)) / EDGE}, 2);
        }
        return;
    }
    const float after = _death_t - DEATH_REVEAL;
    if (after <= DEATH_GLOW) {
        for (int j = 0; j < TRAIL; ++j) {
            const int k = int(after / DEATH_GLOW * CELLS) - j;
            if (k < 0 || k >= CELLS) continue;
            const auto [col, row] = snake_cell(k);
            const float strength = 1 - float(j) / TRAIL;
            const Rect r = grid.rect(col, row).grown(-1);
            c.fill(r, {1, 1, 1, 0.1f + 0.45f * strength * strength});
            c.outline(r, {1, 1, 1, 0.3f + 0.6f * strength}, 1 + 2 * strength);
        }
        return;
    }
    const float dark = std::min(1.f, (after - DEATH_GLOW) / DEATH_DARKEN);
    const Rect field = grid.field();
    c.fill(field, {0, 0, 0, 0.6f * dark});
    if (Game->out_place <= 0 || !Game->in_game) return;
    const int alive = Game->round_standing().alive;
    const float size = std::floor(std::max(14.f, 0.8f * grid.cell));
    const Vec2 at{field.center().x, field.y + 0.42f * field.h};
    // The blocks are as bright as the words
    c.fill({field.x, at.y - 1.5f * size, field.w, 3.3f * size}, {0, 0, 0, 0.62f * dark});
    c.text(at, tr("OUT · %s of %d", ordinal(Game->out_place), Game->out_total),
        {.size = size,
            .color = Color{1, 0.42f, 0.48f, dark},
            .font = I18n->title_font(700),
            .shadow = {0, 0, 0, 0.7f * dark},
            .shadow_shift = {2, 2}},
        Align::center);
    c.text(at + Vec2{0, 1.1f * size}, alive == 1 ? tr("1 still playing") : tr("%d still playing", alive),
        {.size = std::floor(std::max(10.f, 0.45f * grid.cell)), .color = Color{0.85f, 0.85f, 0.92f, 0.9f * dark}},
        Align::center);
}

void BoardView::_draw_next_in_well(Canvas& c) const {
    if (!Settings->next_in_well || !Game->playing || Game->dead || Game->next_types.empty()) return;
    const int type = Game->vs_preview_type(Game->next_types.front());
    const float strength = _has_piece() ? std::clamp(float(Game->active.row - 3) / 3, 0.f, 1.f) : 1;
    if (type <= 0 || strength <= 0) return;
    const Cells& cells = Pieces::cells(type, Game->next_rots.empty() ? 0 : Game->next_rots.front());
    const auto place = [](const Cell& cell) { return std::pair(Game->wrap_col(5 + cell.x), 1 + cell.y); };
    const auto is_taken = [&](const Cell& cell) {
        const auto [col, row] = place(cell);
        return col >= 1 && col <= W && row >= 1 && row <= H && Game->field[size_t(Protocol::idx(col, row))];
    };
    if (std::any_of(cells.begin(), cells.end(), is_taken)) return;
    for (const Cell& cell : cells) {
        const auto [col, row] = place(cell);
        const Rect r = grid.rect(col, row).grown(-3);
        const Color color = Palette->block_color(cell.v);
        c.fill(r, color.alpha(0.1f * strength));
        c.outline(r, color.alpha(0.5f * strength), 1.5f);
    }
}
