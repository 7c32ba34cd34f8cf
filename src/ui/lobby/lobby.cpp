#include "ui/lobby/lobby.h"
#include "ui/frame/main_screen.h"

Lobby::Lobby(MainScreen& main) : _main(main) {}
void Lobby::build(Control&) {}
void Lobby::opened() {}
bool Lobby::back() { return {}; }
float Lobby::scale() const { return {}; }
