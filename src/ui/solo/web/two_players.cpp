// The browser's game is played by one person at a time. The screen for two players exists, but never shows.
#include "ui/solo/two_players.h"
#include "ui/solo/two_players_keys.h"

TwoPlayers::TwoPlayers(MainScreen& main) : _main(main) {}
TwoPlayers::~TwoPlayers() = default;
void TwoPlayers::open() {}
void TwoPlayers::build(Control&) {}
void TwoPlayers::closed() {}
bool TwoPlayers::back() { return false; }
float TwoPlayers::scale() const { return 1; }
