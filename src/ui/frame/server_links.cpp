#include "ui/frame/server_links.h"
#include "ui/frame/main_screen.h"

ServerLinks::ServerLinks(MainScreen& main) : _main(main) {}
void ServerLinks::open_argument() {}
void ServerLinks::open(const std::string&) {}
