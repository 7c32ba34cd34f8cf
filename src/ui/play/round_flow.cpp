#include "ui/play/round_flow.h"
#include "ui/frame/main_screen.h"

RoundFlow::RoundFlow(MainScreen& main) : _main(main) {}
