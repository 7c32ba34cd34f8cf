#include "ui/play/game_over.h"
#include "ui/frame/main_screen.h"

GameOver::GameOver(MainScreen& main) : _main(main) {}
void GameOver::show_overlay(bool) {}
void GameOver::hide_overlay() {}
bool GameOver::showing() const { return {}; }
