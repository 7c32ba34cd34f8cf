#include "ui/lobby/roster.h"
#include "ui/frame/main_screen.h"

Roster::Roster(MainScreen& main) : _main(main) {}
void Roster::build(Control&) {}
void Roster::_fill() {}
