#include "ui/lobby/pm_convos.h"
#include "ui/frame/main_screen.h"

PmConvos::PmConvos(MainScreen& main) : _main(main) {}
void PmConvos::open(const std::string&) {}
void PmConvos::close_all() {}
