// On touch screens: up to three places for the piece, to be tapped.
#include "game/game.h"

void GameRules::_assist_new_piece() {}
void GameRules::mark_assist_dirty() {}
void GameRules::compute_assist() {}
void GameRules::clear_assist() {}
void GameRules::dismiss_assist() {}
void GameRules::place_assist(int) {}
