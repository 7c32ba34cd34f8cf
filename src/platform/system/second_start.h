// Only one game at a time runs with a player's data. A second start, by the icon or a link, is handed to that game.
#pragma once
#include "base/frame.h"

// True: another game runs with the same data and has taken the link, which may be empty. False: this game is the only
// one.
bool hand_over_start(const std::string& link);
void hear_later_starts(Owner*, std::function<void(const std::string& link)>);   // also those before this call
