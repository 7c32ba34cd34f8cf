#include "ui/frame/first_run.h"
#include "ui/frame/main_screen.h"

FirstRun::FirstRun(MainScreen& main) : _main(main) {}
void FirstRun::offer() {}
void FirstRun::show_whats_new(bool) {}
void FirstRun::start_solo_challenge(const Map&) {}
