// The solo modes: their start, their clocks and goals, their high scores.
#include "base/clock_text.h"
#include "base/format.h"
#include "game/game.h"
#include "core/settings.h"
#include "game/field_effects.h"
#include <algorithm>

namespace {

constexpr int SURV_FIRST_MS = 6000, SURV_START_MS = 4500, SURV_MIN_MS = 850, SURV_RAMP_MS = 70;
constexpr int SURV_BONUS_ROWS[] = {0, 0, 1, 2, 3};           // taken from the bottom, by rows cleared
constexpr int CLEAR_POINTS[] = {0, 100, 300, 500, 800};      // times the level
constexpr int NO_LEVELS = 9999;                              // rows a level: it never rises
constexpr size_t MOST_SCORES = 10;
constexpr const char* NO_NAME = "—";

// Lists of the first versions hold bare numbers.
int entry_score(const Value& entry) { return entry.is_map() ? entry["score"].integer() : entry.integer(); }
std::string entry_name(const Value& entry) { return entry["name"].text(NO_NAME); }

}

static constexpr SoloMode ALL_SOLO_MODES[] = {
    {"marathon", "MARATHON", false, "pts",
     "No specials, no opponents: just you, the well and a game that keeps getting faster.\n\n"
     "Clearing 1, 2, 3 or 4 lines scores 100, 300, 500 or 800 points, times your level. "
     "The level rises by 1 every 2 lines. The game ends only when you top out.\n\n"
     "Objective: rack up the highest score before you top out.\n"
     "Score: points."},
    {"puresurvival", "PURE SURVIVAL", false, "s",
     "Garbage lines rise from the bottom, slowly at first, then faster and faster.\n\n"
     "Fight back with big clears: 2, 3 or 4 lines at once also take 1, 2 or 3 lines away from the bottom of your stack.\n\n"
     "Objective: stay alive as long as possible.\n"
     "Score: seconds survived."},
    {"tetris", "FASTEST 4TRIS", true, "s",
     "Build a stack with one open column, then drop a stick into it: clear 4 lines with a single piece, once, as fast as you can.\n\n"
     "Topping out before that scores nothing.\n\n"
     "Objective: one 4Tris, minimum time.\n"
     "Score: the time to your 4Tris."},
    {"7tetris", "FASTEST 7-4TRIS", true, "s",
     "Clear 4 lines with a single piece, seven times. Smaller clears are allowed, but they only cost time.\n\n"
     "Topping out before the seventh scores nothing.\n\n"
     "Objective: seven 4Trises, minimum total time.\n"
     "Score: the time to the seventh 4Tris."},
    {"quick", "QUICK (3 MIN)", false, "lines",
     "You have three minutes. Clearing 2, 3 or 4 lines at once sends 1, 2 or 4 lines; single lines send nothing.\n\n"
     "If you top out early, the lines sent so far still count.\n\n"
     "Objective: send the most lines before time runs out.\n"
     "Score: lines sent."},
    {"map", "MAP", false, "lines",
     "A hand-designed map, another one each run, with its own starting field, piece mix and speed.\n\n"
     "After a while sudden death sets in and garbage lines push up from below, again and again. "
     "Every map keeps its own high scores.\n\n"
     "Objective: clear as many lines as you can before sudden death buries you.\n"
     "Score: lines cleared."},
    {"sprint", "SPRINT (40L)", true, "s",
     "Clear 40 lines as fast as you can. The level never rises, so the speed is yours to set.\n\n"
     "Topping out before the 40th line scores nothing.\n\n"
     "Objective: 40 lines, minimum time.\n"
     "Score: the time to the 40th line."},
    {"ultra", "ULTRA (2 MIN)", false, "pts",
     "You have two minutes. Clearing 1, 2, 3 or 4 lines scores 100, 300, 500 or 800 points, times your level, "
     "and the level rises by 1 every 4 lines.\n\n"
     "Objective: the highest score before the clock runs out.\n"
     "Score: points."},
    {"snsracer", "SNS RACER", true, "s",
     "Sticks and squares only, with classic rotation. The level never rises: place 200 pieces as fast as you can without topping out.\n\n"
     "Objective: place 200 pieces, minimum time.\n"
     "Score: the time to the 200th piece."},
    {"journey", "JOURNEY", false, "s",
     "Travel from map to map. The first must be survived for 10 seconds, the second for 20, the third for 30, and so on.\n\n"
     "Every stage brings a new field, new rules, another look and another tune.\n\n"
     "Objective: journey as far as you can.\n"
     "Score: total seconds survived."},
    {"daily", "DAILY PUZZLE", false, "pts",
     "One puzzle a day, with the same field and the same pieces for every player in the world. A new one comes at midnight UTC.\n\n"
     "Reach the puzzle's goal for a large bonus; the better you do against its par, the more you get on top.\n\n"
     "Objective: the highest score on today's puzzle.\n"
     "Score: points."},
    {"zodiac", "ZODIAC TRIALS", false, "s",
     "Twelve gods of the zodiac, twelve trials. Every god has a power over your field, and a demand that you must meet.\n\n"
     "Objective: clear all twelve trials.\n"
     "Score: seconds survived."},
    {"episode", "PALISAR", false, "pts",
     "The Palisar story campaign: lead your squad through missions with goals of their own, under enemy fire.\n\n"
     "Driven per mission from the Palisar episode screen."},
};
constinit const std::span<const SoloMode> GameRules::SOLO_MODES = ALL_SOLO_MODES;

const SoloMode* GameRules::find_solo_mode(std::string_view id) {
    for (auto& mode : SOLO_MODES)
        if (mode.id == id) return &mode;
    return nullptr;
}

void GameRules::_start_solo_clocks(int64_t now) {
    _quick_deadline_ms = now + (solo_mode == "ultra" ? ULTRA_MS : QUICK_MS);
    _surv_interval = SURV_START_MS;
    _surv_next_ms = now + SURV_FIRST_MS;
    _seed_solo_run();

    if (solo_mode == "ultra") lines_per_level = 4;
    else if (solo_mode == "sprint") lines_per_level = NO_LEVELS;
    else if (solo_mode == "snsracer") {
        lines_per_level = NO_LEVELS;
        piece_weights = {0, 0, 0, 0, 0, 0, 1, 1};
    }
}

bool GameRules::_is_challenged() const { return solo_challenge && solo_challenge.mode == solo_mode; }

// All of a challenge follows from one number, so that a friend can play the same run.
void GameRules::_seed_solo_run() {
    if (!SoloChallenge::is_challenge_mode(solo_mode)) return;
    if (_is_challenged()) solo_seed = solo_challenge.seed;
    else if (round_seed) solo_seed = std::max(1, int(round_seed & INT32_MAX));
    else solo_seed = Random().range(1, INT32_MAX);
    piece_rng->set_seed(uint32_t(solo_seed));
    rng->set_seed(uint32_t(solo_seed) ^ EFFECT_SEED);

    if (solo_mode != "map" || !_is_challenged() || solo_challenge.map.empty()) return;
    const List& maps = _load_maps();
    const auto named = std::find_if(maps.begin(), maps.end(), [this](const Value& map) { return map["name"].text() == solo_challenge.map; });
    if (named != maps.end()) pending_map = named->map();
    else solo_challenge = {};                                // another map can't be compared
}

bool GameRules::_solo_srs() const {
    if (solo_mode == "daily" || solo_mode == "snsracer") return false;
    return _is_challenged() ? solo_challenge.srs : Settings->solo_rotation == "srs";
}

void GameRules::_start_solo_board(bool use_map) {
    if (solo_mode == "map") _build_map_stack();
    else if (solo_mode == "journey") _start_journey();
    else if (solo_mode == "daily") _start_daily();
    else if (solo_mode == "zodiac") _start_story();
    else if (solo_mode == "episode") _start_episode();
    else if (solo_mode.empty() && use_map) _apply_map_to_game();
}

void GameRules::_set_score(int to) {
    if (to != score) score_changed.emit(score = to);
}
void GameRules::_finish_timed_run() {
    _set_score(int(clock_ms() - start_time_ms));
    end_game(true);
}

bool GameRules::_step_solo(int64_t now) {
    const int game = _game_gen;
    if (solo_mode == "puresurvival") {
        if (now >= _surv_next_ms) {
            _surv_interval = std::max(SURV_MIN_MS, _surv_interval - SURV_RAMP_MS);
            _surv_next_ms = now + _surv_interval;
            add_lines(1, false);
        }
    } else if (solo_mode == "quick" || solo_mode == "ultra") {
        if (now >= _quick_deadline_ms) end_game(true);
    } else if (solo_mode == "sprint" || solo_mode == "snsracer") {
        const int ms = int(now - start_time_ms);
        const bool shows = ms / 100 != score / 100;          // views show tenths of a second
        score = ms;
        if (shows) score_changed.emit(score);
    } else if (solo_mode == "journey") {
        if (journey_frozen()) return false;
        if (now >= _journey_deadline_ms) {
            _advance_journey();
            return false;
        }
        _set_score(_journey_score());
    } else if (const auto trial = story) trial->tick(*this, now);
    else if (const auto mission = episode) mission->tick(*this, now);
    return in_game && game == _game_gen;
}

void GameRules::_score_clear(int count) {
    const int points = CLEAR_POINTS[std::min(count, 4)];
    if (marathon || solo_mode == "ultra") _set_score(score + points * level);
    else if (solo_mode == "map") _set_score(total_lines);
    else if (is_daily()) {
        if (count >= 4) ++daily.quads;
        daily.clears.push_back(std::min(count, 4));
        _set_score(score + points * std::max(1, level));
    }
}

bool GameRules::_solo_clear(int count, const std::vector<int>& rows) {
    const int game = _game_gen;
    _daily_tick();
    if (solo_mode == "sprint" && total_lines >= SPRINT_LINES) _finish_timed_run();
    else if (count >= 4 && (solo_mode == "tetris" || solo_mode == "7tetris")) {
        if (++_tetris_count >= (solo_mode == "tetris" ? 1 : 7)) _finish_timed_run();
    } else if (const auto trial = story) trial->on_clear(*this, count, rows);
    else if (const auto mission = episode) mission->on_clear(*this, count, rows);
    return in_game && game == _game_gen;
}

void GameRules::_survival_bonus(int count) {
    if (solo_mode != "puresurvival" || count < 2) return;
    for (int rows = SURV_BONUS_ROWS[std::min(count, 4)]; rows > 0; --rows) FieldEffects::remove_row(field, garbage, H);
    our_field_changed.emit();
}

void GameRules::_quick_sent(int rows) {
    if (solo_mode == "quick") _set_score(_quick_lines += rows);
}

void GameRules::_solo_lock() {
    if (solo_mode == "snsracer" && in_game && !dead && pieces_dropped >= SNS_PIECES) _finish_timed_run();
}

void GameRules::_solo_death() {
    if (solo_mode == "puresurvival") _set_score(int((end_time_ms - start_time_ms) / 1000));
    else if (solo_mode == "journey") _set_score(_journey_score());
    else if (is_daily()) _finish_daily();
    else if (solo_lower_better()) _set_score(0);             // a race that was not finished
}

bool GameRules::solo_lower_better() const {
    const SoloMode* mode = find_solo_mode(solo_mode);
    return mode && mode->lower;
}

std::string GameRules::solo_timer_text() const {
    if (solo_mode.empty() || !playing || !start_time_ms) return {};
    const int64_t now = clock_ms(), since = now - start_time_ms;
    if (solo_mode == "quick" || solo_mode == "ultra") return "⏱ " + clock_text(double(_quick_deadline_ms - now) / 1000);
    if (solo_mode == "puresurvival" || solo_mode == "map") return "⏱ " + clock_text(double(since) / 1000);
    if (solo_mode == "tetris" || solo_mode == "7tetris") return "⏱ " + SoloChallenge::clock(since);
    if (solo_mode == "sprint") return "⏱ " + SoloChallenge::clock(since) + fmt("   %d/%d", total_lines, SPRINT_LINES);
    if (solo_mode == "snsracer") return "⏱ " + SoloChallenge::clock(since) + fmt("   %d/%d", std::min(pieces_dropped, SNS_PIECES), SNS_PIECES);
    if (solo_mode == "journey") return tr("🗺 Stage %d   ⏱ %s", _journey_stage, clock_text(double(_journey_deadline_ms - now) / 1000));
    return {};
}

std::string GameRules::_score_key() const { return solo_mode == "map" && !_map_key.empty() ? _map_key : solo_mode; }

static List best_of(List scores, bool lower) {               // the file may have been written by hand
    for (Value& entry : scores) entry = Map{{"name", entry_name(entry)}, {"score", entry_score(entry)}};
    std::stable_sort(scores.begin(), scores.end(), [lower](const Value& a, const Value& b) {
        return lower ? entry_score(a) < entry_score(b) : entry_score(a) > entry_score(b);
    });
    if (scores.size() > MOST_SCORES) scores.resize(MOST_SCORES);
    return scores;
}
List GameRules::solo_scores() const { return best_of(Settings->mode_scores[_score_key()].list(), solo_lower_better()); }

bool GameRules::solo_qualifies() const {
    if (solo_mode.empty() || score <= 0) return false;
    const List scores = solo_scores();
    return scores.size() < MOST_SCORES || std::any_of(scores.begin(), scores.end(), [this](const Value& entry) {
        return solo_lower_better() ? score < entry_score(entry) : score > entry_score(entry);
    });
}

void GameRules::record_solo_score(const std::string& name) {
    if (solo_mode.empty()) return;
    std::string shown = trim(name);
    if (shown.empty()) shown = "Player";
    Settings->last_winlist_name = shown;

    List scores = solo_scores();
    scores.push_back(Map{{"name", shown}, {"score", score}});
    Settings->mode_scores.set(_score_key(), best_of(std::move(scores), solo_lower_better()));
    Settings->save_settings();
    score_changed.emit(score);
}

bool GameRules::challenge_ready() const {
    if (!solo_seed || !SoloChallenge::is_challenge_mode(solo_mode)) return false;
    if (solo_mode == "sprint") return total_lines >= SPRINT_LINES;
    if (solo_mode == "tetris") return _tetris_count >= 1;
    if (solo_mode == "7tetris") return _tetris_count >= 7;
    if (solo_mode == "snsracer") return pieces_dropped >= SNS_PIECES;
    return score > 0;
}
std::string GameRules::challenge_map() const {
    constexpr std::string_view HEAD = "map:";
    return solo_mode == "map" && _map_key.size() > HEAD.size() ? _map_key.substr(HEAD.size()) : std::string();
}
