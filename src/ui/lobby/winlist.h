// The room's winlist as text: the first ten rows, then those around the player's own place.
#pragma once
#include "base/format.h"
#include "net/net_state.h"

Markup winlist_markup(const std::vector<std::string>& entries, const WinRank& own);
