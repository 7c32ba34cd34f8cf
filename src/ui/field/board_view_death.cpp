// The field of a player who is out, with his place. Also a faint picture of the next piece, where it will appear.
#include "core/effects.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "ui/field/board_view.h"

std::string BoardView::ordinal(int n) {
    static constexpr const char* forms[] = {"%dth", "%dst", "%dnd", "%drd"};
    const bool teen = n % 100 >= 11 && n % 100 <= 13;
    return tr(forms[n % 10 <= 3 && !teen ? n % 10 : 0], n);
}

void BoardView::_draw_death(Canvas& c) const {
    const float dark = draw_lost_field(c, grid, Game->field, CellPainter(&Game->garbage), LOST, _death_t);
    const Rect field = grid.field();
    if (dark <= 0 || Game->out_place <= 0 || !Game->in_game) return;
    const int alive = Game->round_standing().alive;
    const float size = std::floor(std::max(14.f, 0.8f * grid.cell));
    const Vec2 at{field.center().x, field.y + 0.42f * field.h};
    // A dark band, as the blocks behind it are as bright as the words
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
    if (!effects().next_in_well || !Game->playing || Game->dead || Game->next_types.empty()) return;
    const int type = Game->tricks.shown_type(Game->next_types.front());
    const float strength = _has_piece() ? std::clamp(float(Game->active.row - 3) / 3, 0.f, 1.f) : 1;
    if (type <= 0 || strength <= 0) return;
    const Cells& cells = Pieces::cells(type, Game->next_rots.empty() ? 0 : Game->next_rots.front(), Game->srs);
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
