// What the player did in each of the last four months, for the monthly recap. The rows lie in Settings->month_stats;
// whoever records something saves the settings.
#pragma once
#include "base/value.h"

namespace MonthLog {
constexpr int MONTHS_KEPT = 4, RECAP_DAYS = 10, RECAP_MIN_GAMES = 3;

std::string key_of(double unix_time = -1);         // "2026-10"; without a time: the local month
std::string prev_key(std::string_view key = {});   // without a key: of the current month
std::string month_name(std::string_view key);      // in English
Map get_month(std::string_view key);
Map summary(std::string_view key);   // empty when nothing was played
std::string recap_due();             // the month whose recap may be offered now, or empty

void online_game(std::string_view room, bool won);
void opponents(const std::vector<std::string>& nicks);
void solo_game(std::string_view mode, int rows = 0);
void play_secs(int seconds);
void fight(std::string_view fighter, bool won);
void achievement(std::string_view glyph, std::string_view name);
}
