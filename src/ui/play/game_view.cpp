#include "ui/play/game_view.h"
#include "ui/frame/main_screen.h"

GameView::GameView(MainScreen& main) : _main(main) {}
void GameView::build(Control&) {}
void GameView::opened() {}
bool GameView::back() { return {}; }
