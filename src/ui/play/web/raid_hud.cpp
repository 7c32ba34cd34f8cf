// The browser's game has no raids: this answers whoever asks about one, and shows nothing.
#include "ui/play/raid_hud.h"

RaidHud::RaidHud(MainScreen& main) : _main(main) {}
void RaidHud::build(Control&) {}
void RaidHud::go_down() {}
void RaidHud::show_outcome() {}
void RaidHud::clear_outcome() {}
