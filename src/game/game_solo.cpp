// What every solo mode needs of the rules: one seed for a run that a friend may repeat, and high scores. The modes
// themselves are rows in solo_modes.cpp.
#include "game/game.h"
#include "base/format.h"
#include "core/settings.h"
#include <algorithm>

namespace {

constexpr int CLEAR_POINTS[] = {0, 100, 300, 500, 800};   // times the level
constexpr size_t MOST_SCORES = 10;
constexpr const char* NO_NAME = "—";

// Lists of the first versions hold bare numbers.
int entry_score(const Value& entry) { return entry.is_map() ? entry["score"].integer() : entry.integer(); }
std::string entry_name(const Value& entry) { return entry["name"].text(NO_NAME); }

}

// Outside of the solo modes no function of the row does anything.
const SoloMode& GameRules::solo() const {
    static constexpr SoloMode NONE{};
    const SoloMode* const mode = find_solo_mode(solo_mode);
    return mode ? *mode : NONE;
}

bool GameRules::_is_challenged() const { return solo_challenge && solo_challenge.mode == solo_mode; }

// All of a challenge follows from one number, so that a friend can play the same run.
void GameRules::_seed_solo_run() {
    if (solo().code.empty()) return;
    if (_is_challenged()) solo_seed = solo_challenge.seed;
    else if (round_seed) solo_seed = std::max(1, int(round_seed & INT32_MAX));
    else solo_seed = Random().range(1, INT32_MAX);
    piece_rng->set_seed(uint32_t(solo_seed));
    rng->set_seed(uint32_t(solo_seed) ^ EFFECT_SEED);

    if (solo_mode != "map" || !_is_challenged() || solo_challenge.map.empty()) return;
    const List& maps = designed_maps();
    const auto is_named = [this](const Value& map) { return map["name"].text() == solo_challenge.map; };
    const auto named = std::find_if(maps.begin(), maps.end(), is_named);
    if (named != maps.end()) pending_map = named->map();
    else solo_challenge = {};   // another map can't be compared
}

bool GameRules::_solo_srs() const {
    if (solo().classic_turns) return false;
    return _is_challenged() ? solo_challenge.srs : Settings->solo_rotation == "srs";
}

void GameRules::set_score(int to) {
    if (to != score) score_changed.emit(score = to);
}
void GameRules::score_clear(int count) { set_score(score + CLEAR_POINTS[std::min(count, 4)] * std::max(1, level)); }

bool GameRules::_step_solo(int64_t now) {
    const int game = _game_gen;
    solo().step(*this, now);
    return in_game && game == _game_gen && !journey.frozen();
}

std::string GameRules::solo_timer_text() const { return playing && start_time_ms ? solo().clock(*this) : ""; }

// Every designed map has scores of its own.
std::string GameRules::_score_key() const { return _map_key.empty() ? solo_mode : _map_key; }

static List best_of(List scores, bool lower) {   // the file may have been written by hand
    for (Value& entry : scores) entry = Map{{"name", entry_name(entry)}, {"score", entry_score(entry)}};
    std::stable_sort(scores.begin(), scores.end(), [lower](const Value& a, const Value& b) {
        return lower ? entry_score(a) < entry_score(b) : entry_score(a) > entry_score(b);
    });
    if (scores.size() > MOST_SCORES) scores.resize(MOST_SCORES);
    return scores;
}
List GameRules::solo_scores() const { return best_of(Settings->mode_scores[_score_key()].list(), solo().lower); }

bool GameRules::solo_qualifies() const {
    if (solo_mode.empty() || score <= 0) return false;
    const List scores = solo_scores();
    return scores.size() < MOST_SCORES
        || std::any_of(
            scores.begin(), scores.end(),
            [this](
                const Value& entry) { return solo().lower ? score < entry_score(entry) : score > entry_score(entry); });
}

void GameRules::record_solo_score(const std::string& name) {
    if (solo_mode.empty()) return;
    std::string shown = trim(name);
    if (shown.empty()) shown = "Player";
    Settings->last_winlist_name = shown;

    List scores = solo_scores();
    scores.push_back(Map{{"name", shown}, {"score", score}});
    Settings->mode_scores.set(_score_key(), best_of(std::move(scores), solo().lower));
    Settings->save_settings();
    score_changed.emit(score);
}

bool GameRules::challenge_ready() const {
    if (!solo_seed || solo().code.empty()) return false;
    const SoloGoal goal = solo().goal(*this);
    return goal.of ? goal.done >= goal.of : score > 0;
}
std::string GameRules::challenge_map() const { return _map_key.empty() ? "" : map_name; }
