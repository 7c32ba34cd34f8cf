// What the zodiac trials, the campaign and the journey need of the rules.
#include "game/game.h"
#include "base/clock.h"

void GameRules::_start_story() {}
void GameRules::_start_episode() {}
void GameRules::_start_journey() {}
void GameRules::_advance_journey() {}
int GameRules::_journey_score() const { return 0; }
void GameRules::_gen_journey_nodes(int) {}
void GameRules::apply_journey_stage() {}
bool GameRules::journey_frozen() const { return solo_mode == "journey" && now_ms() < _journey_frozen_until; }
GameRules::JourneyWindow GameRules::journey_map_window(int, int) { return {}; }

void GameRules::episode_villain(const std::string&) {}
void GameRules::episode_finish(bool) {}
bool GameRules::episode_swap(int) { return false; }
void GameRules::episode_fx(const std::string&, int) {}
void GameRules::episode_patch(int) {}
bool GameRules::_episode_takes_topout() { return false; }
void GameRules::_episode_knockdown() {}

void GameRules::episode_hold(int, std::string_view) {}
void GameRules::episode_release(std::string_view) {}
bool GameRules::episode_held() const { return _hold_from != 0; }
bool GameRules::_step_held(int64_t) { return false; }
void GameRules::_forget_holds() {
    _holds.clear();
    _hold_from = 0;
}
