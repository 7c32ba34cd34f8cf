// One game plays with a player's data at a time: who starts it again, by its icon or a link, means the one that runs.
#pragma once
#include "base/frame.h"

// True: the game that runs with the same data has taken the link, or knows that there is none. After false, this is
// that game.
bool hand_over_start(const std::string& link);
void hear_later_starts(Owner*, std::function<void(const std::string& link)>);   // those that came meanwhile, too
