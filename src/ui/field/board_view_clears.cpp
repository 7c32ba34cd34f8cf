#include "ui/field/board_view.h"

void ClearFx::step(float) {}
void seed_fx_parts(ClearFx&, std::string_view, const FieldGrid&, Particles&) {}
void draw_clear_fx(Canvas&, const ClearFx&, const FieldGrid&) {}

void BoardView::_show_clear(int, const std::vector<int>& rows) { _start_cascade(rows); }
void BoardView::_draw_flash(Canvas&) {}
