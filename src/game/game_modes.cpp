// The solo modes: their start, their clocks and goals, their high scores.
#include "game/game.h"
#include "core/settings.h"

const std::array<SoloMode, 13> GameRules::SOLO_MODES = {{
    {"marathon", "MARATHON", false, "pts", ""},
    {"puresurvival", "PURE SURVIVAL", false, "s", ""},
    {"tetris", "FASTEST 4TRIS", true, "s", ""},
    {"7tetris", "FASTEST 7-4TRIS", true, "s", ""},
    {"quick", "QUICK (3 MIN)", false, "lines", ""},
    {"map", "MAP", false, "lines", ""},
    {"sprint", "SPRINT (40L)", true, "s", ""},
    {"ultra", "ULTRA (2 MIN)", false, "pts", ""},
    {"snsracer", "SNS RACER", true, "s", ""},
    {"journey", "JOURNEY", false, "s", ""},
    {"daily", "DAILY PUZZLE", false, "pts", ""},
    {"zodiac", "ZODIAC TRIALS", false, "s", ""},
    {"episode", "PALISAR", false, "pts", ""},
}};
const SoloMode* GameRules::find_solo_mode(std::string_view id) {
    for (auto& mode : SOLO_MODES)
        if (mode.id == id) return &mode;
    return nullptr;
}

void GameRules::_start_solo_clocks(int64_t) {}
void GameRules::_start_solo_board(bool) {}
bool GameRules::_solo_srs() const { return Settings && Settings->solo_rotation == "srs" && solo_mode != "daily" && solo_mode != "snsracer"; }
bool GameRules::_step_solo(int64_t) { return true; }
void GameRules::_score_clear(int) {}
bool GameRules::_solo_clear(int, const std::vector<int>&) { return true; }
void GameRules::_survival_bonus(int) {}
void GameRules::_quick_sent(int) {}
void GameRules::_solo_lock() {}
void GameRules::_solo_death() {}

bool GameRules::solo_lower_better() const {
    const SoloMode* mode = find_solo_mode(solo_mode);
    return mode && mode->lower;
}
std::string GameRules::_score_key() const { return solo_mode; }
List GameRules::solo_scores() const { return {}; }
std::string GameRules::solo_timer_text() const { return {}; }
bool GameRules::solo_qualifies() const { return false; }
void GameRules::record_solo_score(const std::string&) {}
bool GameRules::challenge_ready() const { return false; }
std::string GameRules::challenge_map() const { return {}; }
