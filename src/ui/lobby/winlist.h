// The room's winners: the first ten, then the players around our own place.
#pragma once
#include "base/format.h"
#include "net/net_state.h"

Markup winlist_markup(const std::vector<std::string>& entries, const WinRank& own);
