// The puzzle of the day as a solo mode.
#include "game/game.h"

void GameRules::_start_daily() {}
void GameRules::_daily_tick(bool) {}
int GameRules::_daily_final_score() const { return score; }
DayRecord GameRules::daily_meta() const { return daily.info; }
std::string GameRules::daily_hud() const { return {}; }
std::string GameRules::daily_seq_left() const { return {}; }
GameRules::DailyStats GameRules::daily_share_stats() const { return {}; }
