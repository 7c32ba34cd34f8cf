// Which daily puzzles are races: their par is a time.
#pragma once
#include <string_view>

inline bool is_daily_race(std::string_view type) { return type == "sprint" || type == "dig" || type == "clear_board"; }
