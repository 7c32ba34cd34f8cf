#include "ui/lobby/motd.h"
#include "ui/frame/main_screen.h"

Motd::Motd(MainScreen& main) : _main(main) {}
void Motd::build_card(Control&) {}
void Motd::apply_mode() {}
