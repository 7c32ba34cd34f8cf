#include "core/settings.h"
#include "ui/field/board_view.h"

void BoardView::_draw_special_fx(Canvas&, float) {}
void BoardView::_draw_assist(Canvas&) {}
bool BoardView::_assist_on() const { return Settings->touch_scheme == 3 && _has_piece() && !Game->assist_slots.empty(); }
int BoardView::assist_at_global(Vec2) const { return -1; }
