#include "ui/field/board_view.h"

void draw_drop_fx(Canvas&, DropFx&, const FieldGrid&) {}
void draw_settle(Canvas&, const SettleFx&, const FieldGrid&) {}
SpawnLook spawn_look(std::string_view, float, Vec2, float) { return {}; }

void BoardView::_on_hard_dropped(const FieldCells&, int) {}
void BoardView::_on_piece_settled(const FieldCells& cells) { _start_jelly(cells); }
void BoardView::_on_piece_spawned() {}
void BoardView::_draw_spawn_fx(Canvas&, float, Vec2) {}
