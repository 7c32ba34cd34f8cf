// Places: the falling piece that glides to a new column, and functions that tell other views where things are.
#include "core/cosmetics.h"
#include "core/device.h"
#include "core/effects.h"
#include "core/steering.h"
#include "ui/field/board_view.h"
#include "ui/kit/field_frame.h"

// ---- The falling piece ----

void BoardView::_update_slide(float seconds) {
    const Piece& piece = Game->active;
    const bool dragged = Device::mobile() && steering().touch_scheme == 0;   // a dragged piece stays under the finger
    if (!piece.type || piece.type != _slide_type || !effects().smooth_slide || dragged) {
        _slide_px = 0;
        _slide_col = piece.col;
        _slide_type = piece.type;
        return;
    }
    if (piece.col != _slide_col) {
        _slide_px = std::clamp(_slide_px - float(piece.col - _slide_col) * grid.cell, -grid.cell, grid.cell);
        _slide_col = piece.col;
    }
    if (_slide_px == 0) return;
    const float way = SLIDE_CELLS_PER_SEC * grid.cell * seconds;
    _slide_px = _slide_px > 0 ? std::max(0.f, _slide_px - way) : std::min(0.f, _slide_px + way);
    redraw();
}
float BoardView::_fall_shift() const { return effects().smooth_fall ? Game->fall_progress() * grid.cell : 0; }
Vec2 BoardView::_piece_middle() {
    const Cells& cells = Game->active_cells();
    Vec2 middle;
    for (const Cell& cell : cells) middle = middle + Vec2{float(cell.x), float(cell.y)} * (1 / float(cells.size()));
    return middle;
}

// ---- Questions about places ----

Rect BoardView::board_rect_global() const { return rect_in(scene.root(), field_rect_local()); }
Rect BoardView::field_rect_local() const {
    return grid.cell > 0 && _title_bar.w > 0 ? Rect(grid.origin, {W * grid.cell, H * grid.cell}) : Rect({}, size());
}
Rect BoardView::field_outer_rect_local() const {
    const Rect field = field_rect_local();
    if (grid.cell <= 0 || _title_bar.w <= 0) return field;
    return field.grown(Cosmetics->frame_covers_all() ? FieldFrame::chosen_width() * field.w : MARGIN + 2.5f);
}
Rect BoardView::active_piece_rect_local() const {
    if (!_has_piece() || grid.cell <= 0) return {};
    float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
    for (const Cell& cell : Game->active_cells()) {
        const Vec2 at = grid.origin
                      + Vec2{float(Game->wrap_col(Game->active.col + cell.x) - 1), float(Game->active.row + cell.y - 1)}
                            * grid.cell
                      + _piece_shift();
        left = std::min(left, at.x), right = std::max(right, at.x + grid.cell);
        top = std::min(top, at.y), bottom = std::max(bottom, at.y + grid.cell);
    }
    return {left, top, right - left, bottom - top};
}
