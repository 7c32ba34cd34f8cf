// How a daily run reads when it is shared.
#pragma once
#include "game/game.h"

namespace DailyShare {
std::string measure(const GameRules::DailyStats&, int score, bool met);   // "1:23.4 · par 1:30"
std::string clears_grid(const std::vector<int>& clears);   // a square for each clear, ten in a line
}
