// What stands on the buttons of the player's pad.
#pragma once
#include <string>

std::string pad_sign(const std::string& usual);    // "LB" is "L1" on a PlayStation's; other words stay as they are
