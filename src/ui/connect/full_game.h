// A dialog for features that the browser's game lacks. It tells the player where to get the full game.
//   if (only_in_full_game(*main.popups, WebLite::solo_out("host"))) return;
#pragma once
#include "core/web_lite.h"

class Popups;

// Empty name: the feature is there, so nothing opens and the result is false
bool only_in_full_game(Popups&, const std::string& feature);
