#include "ui/lobby/composer.h"
#include "ui/frame/main_screen.h"

Composer::Composer(MainScreen& main) : _main(main) {}
void Composer::attach(TextField&) {}
void Composer::history_push(const std::string&) {}
