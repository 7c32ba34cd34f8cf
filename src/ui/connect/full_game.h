// What the game in the browser leaves out: says that the full game has it, and where to get that.
//   if (only_in_full_game(*main.popups, WebLite::solo_out("host"))) return;
#pragma once
#include "core/web_lite.h"

class Popups;

bool only_in_full_game(Popups&, const std::string& feature);   // empty: it is here, and nothing opens
