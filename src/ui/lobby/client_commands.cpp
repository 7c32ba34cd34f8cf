#include "ui/lobby/client_commands.h"
#include "ui/frame/main_screen.h"

ClientCommands::ClientCommands(MainScreen& main) : _main(main) {}
bool ClientCommands::run(const std::string&) { return false; }
void ClientCommands::go_main_lobby() {}
void ClientCommands::print_rooms() {}
void ClientCommands::print_friends() {}
void ClientCommands::print_session() {}
