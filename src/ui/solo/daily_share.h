// What a daily run has come to, and how it reads when it is shared.
#pragma once
#include "game/game.h"

namespace DailyShare {
std::string par(const DailyRun::Stats&);                            // "1:30", "12"; empty for a puzzle without one
std::string measure(const DailyRun::Stats&, int score, bool met);   // "1:23.4 · par 1:30"
std::string clears_grid(const std::vector<int>& clears);            // a square for each clear, ten in a line
}
