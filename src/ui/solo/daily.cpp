#include "ui/solo/daily.h"
#include "ui/frame/main_screen.h"

Daily::Daily(MainScreen& main) : _main(main) {}
void Daily::start() {}
void Daily::show_result() {}
void Daily::show_board() {}
void Daily::flush_pending() {}
