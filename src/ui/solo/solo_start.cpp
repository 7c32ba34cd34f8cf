#include "ui/solo/solo_start.h"
#include "ui/frame/main_screen.h"

SoloStart::SoloStart(MainScreen& main) : _main(main) {}
void SoloStart::open() {}
void SoloStart::open_cpu_setup() {}
void SoloStart::start(const std::string&, bool) {}
void SoloStart::start_cpu_game() {}
