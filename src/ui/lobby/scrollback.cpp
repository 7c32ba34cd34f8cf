#include "ui/lobby/scrollback.h"
#include "ui/frame/main_screen.h"

Scrollback::Scrollback(MainScreen& main) : _main(main) {}
