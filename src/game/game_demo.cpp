// The game plays itself: demonstrations, and clients that test a server.
#include "game/game.h"

void GameRules::_step_autopilot(int64_t) {}
bool GameRules::_demo_takes_topout() { return false; }
void GameRules::start_attract(int) {}
void GameRules::enable_netbot() {}
void GameRules::start_tspin_demo() {}
