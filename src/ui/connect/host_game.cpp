#include "ui/connect/host_game.h"
#include "ui/frame/main_screen.h"
#include "net/net_server.h"

HostGame::HostGame(MainScreen& main) : _main(main) {}
HostGame::~HostGame() = default;
void HostGame::open_dialog() {}
std::string HostGame::start(int) { return {}; }
void HostGame::stop() {}
bool HostGame::running() const { return {}; }
int HostGame::port() const { return {}; }
