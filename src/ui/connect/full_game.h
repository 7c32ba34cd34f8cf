// The dialog for features that the browser's game lacks: it says that the full game has them, and where to get it.
//   if (only_in_full_game(*main.popups, WebLite::solo_out("host"))) return;
#pragma once
#include "core/web_lite.h"

class Popups;

bool only_in_full_game(Popups&, const std::string& feature);   // false for an empty name: the feature is there
