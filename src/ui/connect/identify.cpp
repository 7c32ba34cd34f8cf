#include "ui/connect/identify.h"
#include "ui/frame/main_screen.h"

Identify::Identify(MainScreen& main) : _main(main) {}
void Identify::open_dialog() {}
void Identify::close_dialog() {}
