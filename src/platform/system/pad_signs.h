// What stands on the buttons of the player's pad, and how it is held.
#pragma once
#include <string>

std::string pad_sign(const std::string& usual);   // "LB" is "L1" on a PlayStation's; other words stay as they are
extern bool sticks_swapped;   // the right stick does what the left one usually does, for players with one hand
