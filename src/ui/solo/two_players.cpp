#include "ui/solo/two_players.h"

TwoPlayers::TwoPlayers(MainScreen& main) : _main(main) {}
void TwoPlayers::open() {}
void TwoPlayers::build(Control&) {}
