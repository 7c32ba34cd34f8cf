#include "ui/play/raid_hud.h"
#include "ui/frame/main_screen.h"

RaidHud::RaidHud(MainScreen& main) : _main(main) {}
void RaidHud::build(Control&) {}
void RaidHud::clear_outcome() {}
