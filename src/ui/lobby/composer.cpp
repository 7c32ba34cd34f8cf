#include "ui/lobby/composer.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/client_commands.h"

Composer::Composer(MainScreen& main) : commands(std::make_unique<ClientCommands>(main)), _main(main) {}
Composer::~Composer() = default;
void Composer::attach(TextField&) {}
void Composer::submit(const std::string& typed) { _main.chat->submit(typed); }
bool Composer::run_command(const std::string&) { return false; }
void Composer::history_push(const std::string&) {}
TextField* Composer::field() const { return nullptr; }
