#include "ui/play/ingame_chat.h"
#include "ui/frame/main_screen.h"

IngameChat::IngameChat(MainScreen& main) : _main(main) {}
void IngameChat::build(Control&) {}
void IngameChat::game_chat(const Markup&) {}
void IngameChat::set_open(bool) {}
bool IngameChat::open() const { return {}; }
