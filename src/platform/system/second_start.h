// Only one game at a time runs with a player's data. A second start, by the icon or a link, is handed to that game.
#pragma once
#include "base/frame.h"

// True: the game that runs with the same data has taken the link, or knows that there is none. After false, this is
// that game.
bool hand_over_start(const std::string& link);
void hear_later_starts(Owner*, std::function<void(const std::string& link)>);   // earlier ones, too
