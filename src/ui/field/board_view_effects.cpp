#include "ui/field/board_view.h"

void BoardView::emote(const std::string&) {}

void BoardView::_on_lines(int count, const std::vector<int>& rows) { _show_clear(count, rows); }
void BoardView::_on_clear_notice(const std::string&, const std::string&, int) {}
void BoardView::_on_level_up(int) {}
void BoardView::_on_garbage(int) {}
void BoardView::_on_special(int, bool) {}
void BoardView::_on_piece_kicked(int, int) {}
void BoardView::_on_move_blocked(int, int) {}
void BoardView::_on_story_telegraph(int, int) {}
void BoardView::_on_tut_hint(bool, int, int) {}
void BoardView::_on_player_died() { _death_t = 0; }
void BoardView::_on_game_ended_fx(bool) {}

void BoardView::_draw_hit_flash(Canvas&) {}
void BoardView::_draw_waves(Canvas&) {}
void BoardView::_draw_grav_ripple(Canvas&) {}
void BoardView::_draw_levelup(Canvas&) {}
void BoardView::_draw_starburst(Canvas&) {}
void BoardView::_draw_telegraph(Canvas&) {}
void BoardView::_draw_tut_ghost(Canvas&) {}
void BoardView::_draw_popups(Canvas&) {}
void BoardView::_draw_garbage_warn(Canvas&) {}
void BoardView::_draw_bump_segments(Canvas&, Color, Rect) {}
