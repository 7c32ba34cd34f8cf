#include "ui/connect/connect_screen.h"
#include "ui/frame/main_screen.h"

ConnectScreen::ConnectScreen(MainScreen& main) : _main(main) {}
void ConnectScreen::build(Control&) {}
bool ConnectScreen::back() { return {}; }
void ConnectScreen::open_connect_dialog() {}
