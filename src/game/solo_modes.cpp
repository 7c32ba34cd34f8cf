#include "game/solo_modes.h"
#include "base/clock_text.h"
#include "base/format.h"
#include "game/field_effects.h"
#include "game/game.h"
#include "game/solo_challenge.h"
#include <algorithm>

namespace {

constexpr int NO_LEVELS = 9999;   // rows a level: it never rises

// ---- Races: the score is the time, and counts when the goal is reached

std::string tenths_played(const GameRules& game) {
    return "⏱ " + SoloChallenge::clock(game.clock_ms() - game.start_time_ms);
}
std::string race_so_far(const GameRules& game) {
    const SoloGoal goal = game.solo().goal(game);
    return tenths_played(game) + fmt("   %d/%d", goal.done, goal.of);
}

void show_time(GameRules& game, int64_t now) {
    const int ms = int(now - game.start_time_ms);
    const bool shows = ms / 100 != game.score / 100;   // screens show tenths of a second
    game.score = ms;
    if (shows) game.score_changed.emit(ms);
}

void finish_at_goal(GameRules& game, int, const std::vector<int>&) {
    const SoloGoal goal = game.solo().goal(game);
    if (goal.done < goal.of) return;
    game.set_score(int(game.clock_ms() - game.start_time_ms));
    game.end_game(true);
}

void deal_sticks_and_squares(GameRules& game) {
    game.lines_per_level = NO_LEVELS;
    game.piece_weights = {0, 0, 0, 0, 0, 0, 1, 1};
}
void finish_after_last_piece(GameRules& game) {
    if (game.in_game && !game.dead) finish_at_goal(game, 0, {});
}

// ---- Runs of a fixed length

void last_for(GameRules& game, int seconds) { game.run_ends_ms = game.start_time_ms + seconds * int64_t(1000); }
void begin_ultra(GameRules& game) {
    last_for(game, 120);
    game.lines_per_level = 4;
}
void end_in_time(GameRules& game, int64_t now) {
    if (now >= game.run_ends_ms) game.end_game(true);
}
std::string time_left(const GameRules& game) {
    return "⏱ " + clock_text(double(game.run_ends_ms - game.clock_ms()) / 1000);
}
std::string time_played(const GameRules& game) {
    return "⏱ " + clock_text(double(game.clock_ms() - game.start_time_ms) / 1000);
}

// ---- Pure Survival: rows rise from below, each a little sooner than the last

constexpr int FIRST_RISE_MS = 6000, FIRST_PAUSE_MS = 4500, LEAST_PAUSE_MS = 850, SOONER_MS = 70;

void start_rising(GameRules& game) {
    game.next_rise_ms = game.start_time_ms + FIRST_RISE_MS;
    game.rise_pause_ms = FIRST_PAUSE_MS;
}
void rise(GameRules& game, int64_t now) {
    if (now < game.next_rise_ms) return;
    game.rise_pause_ms = std::max(LEAST_PAUSE_MS, game.rise_pause_ms - SOONER_MS);
    game.next_rise_ms = now + game.rise_pause_ms;
    game.add_lines(1, false);
}
void take_rows_from_below(GameRules& game, int count) {
    if (count < 2) return;
    for (int rows = std::min(count, 4) - 1; rows > 0; --rows)
        FieldEffects::remove_row(game.field, game.garbage, GameRules::H);
    game.our_field_changed.emit();
}
void score_seconds(GameRules& game) { game.set_score(int((game.end_time_ms - game.start_time_ms) / 1000)); }

}

static constexpr SoloMode MODES[] = {
    {.id = "marathon",
        .label = "MARATHON",
        .unit = "pts",
        .desc = "No specials, no opponents: just you, the well and a game that keeps getting faster.\n\n"
                "Clearing 1, 2, 3 or 4 lines scores 100, 300, 500 or 800 points, times your level. "
                "The level rises by 1 every 2 lines. The game ends only when you top out.\n\n"
                "Objective: rack up the highest score before you top out.\n"
                "Score: points.",
        .code = "ma",
        .claim = "scored %s in Marathon",
        .cleared = [](auto& game, int count, auto&) { game.score_clear(count); }},

    {.id = "puresurvival",
        .label = "PURE SURVIVAL",
        .unit = "s",
        .desc =
            "Garbage lines rise from the bottom, slowly at first, then faster and faster.\n\n"
            "Fight back with big clears: 2, 3 or 4 lines at once also take 1, 2 or 3 lines away from the bottom of your "
            "stack.\n\n"
            "Objective: stay alive as long as possible.\n"
            "Score: seconds survived.",
        .code = "su",
        .claim = "survived %s in Pure Survival",
        .set_rules = start_rising,
        .step = rise,
        .after_clear = take_rows_from_below,
        .died = score_seconds,
        .clock = time_played},

    {.id = "tetris",
        .label = "FASTEST 4TRIS",
        .lower = true,
        .unit = "s",
        .desc =
            "Build a stack with one open column, then drop a stick into it: clear 4 lines with a single piece, once, as "
            "fast as you can.\n\n"
            "Topping out before that scores nothing.\n\n"
            "Objective: one 4Tris, minimum time.\n"
            "Score: the time to your 4Tris.",
        .code = "q1",
        .claim = "cleared a 4Tris in %s",
        .cleared = finish_at_goal,
        .goal = [](auto& game) { return SoloGoal{game.g_tetris, 1}; },
        .clock = tenths_played},

    {.id = "7tetris",
        .label = "FASTEST 7-4TRIS",
        .lower = true,
        .unit = "s",
        .desc =
            "Clear 4 lines with a single piece, seven times. Smaller clears are allowed, but they only cost time.\n\n"
            "Topping out before the seventh scores nothing.\n\n"
            "Objective: seven 4Trises, minimum total time.\n"
            "Score: the time to the seventh 4Tris.",
        .code = "q7",
        .claim = "cleared seven 4Tris in %s",
        .cleared = finish_at_goal,
        .goal = [](auto& game) { return SoloGoal{game.g_tetris, 7}; },
        .clock = tenths_played},

    {.id = "quick",
        .label = "QUICK (3 MIN)",
        .unit = "lines",
        .desc = "You have three minutes. Clearing 2, 3 or 4 lines at once sends 1, 2 or 4 lines; single lines send "
                "nothing.\n\n"
                "If you top out early, the lines sent so far still count.\n\n"
                "Objective: send the most lines before time runs out.\n"
                "Score: lines sent.",
        .code = "qk",
        .claim = "sent %s in 3 minutes",
        .set_rules = [](auto& game) { last_for(game, 180); },
        .step = end_in_time,
        .rows_sent = [](auto& game, int rows) { game.set_score(game.score + rows); },
        .clock = time_left},

    {.id = "map",
        .label = "MAP",
        .unit = "lines",
        .desc = "A hand-designed map, another one each run, with its own starting field, piece mix and speed.\n\n"
                "After a while sudden death sets in and garbage lines push up from below, again and again. "
                "Every map keeps its own high scores.\n\n"
                "Objective: clear as many lines as you can before sudden death buries you.\n"
                "Score: lines cleared.",
        .code = "mp",
        .claim = "cleared %s on a map",
        .lay_board = [](auto& game) { game.map.begin(); },
        .cleared = [](auto& game, int, auto&) { game.set_score(game.total_lines); },
        .clock = time_played},

    {.id = "sprint",
        .label = "SPRINT (40L)",
        .lower = true,
        .unit = "s",
        .desc = "Clear 40 lines as fast as you can. The level never rises, so the speed is yours to set.\n\n"
                "Topping out before the 40th line scores nothing.\n\n"
                "Objective: 40 lines, minimum time.\n"
                "Score: the time to the 40th line.",
        .code = "sp",
        .claim = "cleared 40 lines in %s",
        .set_rules = [](auto& game) { game.lines_per_level = NO_LEVELS; },
        .step = show_time,
        .cleared = finish_at_goal,
        .goal = [](auto& game) { return SoloGoal{game.total_lines, 40}; },
        .clock = race_so_far},

    {.id = "ultra",
        .label = "ULTRA (2 MIN)",
        .unit = "pts",
        .desc =
            "You have two minutes. Clearing 1, 2, 3 or 4 lines scores 100, 300, 500 or 800 points, times your level, "
            "and the level rises by 1 every 4 lines.\n\n"
            "Objective: the highest score before the clock runs out.\n"
            "Score: points.",
        .code = "ul",
        .claim = "scored %s in 2 minutes",
        .set_rules = begin_ultra,
        .step = end_in_time,
        .cleared = [](auto& game, int count, auto&) { game.score_clear(count); },
        .clock = time_left},

    {.id = "snsracer",
        .label = "SNS RACER",
        .lower = true,
        .unit = "s",
        .desc =
            "Sticks and squares only, with classic rotation. The level never rises: place 200 pieces as fast as you can "
            "without topping out.\n\n"
            "Objective: place 200 pieces, minimum time.\n"
            "Score: the time to the 200th piece.",
        .code = "sn",
        .claim = "placed 200 sticks and squares in %s",
        .classic_turns = true,
        .set_rules = deal_sticks_and_squares,
        .step = show_time,
        .locked = finish_after_last_piece,
        .goal = [](auto& game) { return SoloGoal{game.pieces_dropped, 200}; },
        .clock = race_so_far},

    {.id = "journey",
        .label = "JOURNEY",
        .unit = "s",
        .desc =
            "Travel from map to map. The first must be survived for 10 seconds, the second for 20, the third for 30, "
            "and so on.\n\n"
            "Every stage brings a new field, new rules, another look and another tune.\n\n"
            "Objective: journey as far as you can.\n"
            "Score: total seconds survived.",
        .lay_board = [](auto& game) { game.journey.begin(); },
        .step = [](auto& game, int64_t now) { game.journey.step(now); },
        .died = [](auto& game) { game.set_score(game.journey.score()); },
        .clock = [](auto& game) { return game.journey.clock(); }},

    {.id = "daily",
        .label = "DAILY PUZZLE",
        .unit = "pts",
        .desc =
            "One puzzle a day, with the same field and the same pieces for every player in the world. A new one comes "
            "at midnight UTC.\n\n"
            "Reach the puzzle's goal for a large bonus; the better you do against its par, the more you get on top.\n\n"
            "Objective: the highest score on today's puzzle.\n"
            "Score: points.",
        .classic_turns = true,
        .lay_board = [](auto& game) { game.daily.begin(); },
        .cleared = [](auto& game, int count, auto&) { game.daily.rows_cleared(count); },
        .locked = [](auto& game) { game.daily.check_goal(); },
        .died = [](auto& game) { game.daily.finish(); }},

    {.id = "zodiac",
        .label = "ZODIAC TRIALS",
        .unit = "s",
        .desc =
            "Twelve gods of the zodiac, twelve trials. Every god has a power over your field, and a demand that you "
            "must meet.\n\n"
            "Objective: clear all twelve trials.\n"
            "Score: seconds survived.",
        .lay_board = [](auto& game) { game.trial.begin(); },
        .step = [](auto& game, int64_t now) { game.trial.step(now); },
        .cleared = [](auto& game, int count, auto& rows) { game.trial.rows_cleared(count, rows); }},

    {.id = "episode",
        .label = "PALISAR",
        .unit = "pts",
        .desc =
            "The Palisar story campaign: lead your squad through missions with goals of their own, under enemy fire.\n\n"
            "Driven per mission from the Palisar episode screen.",
        .lay_board = [](auto& game) { game.mission.begin(); },
        .step = [](auto& game, int64_t now) { game.mission.step(now); },
        .cleared = [](auto& game, int count, auto& rows) { game.mission.rows_cleared(count, rows); }},
};
constinit const std::span<const SoloMode> SOLO_MODES = MODES;

const SoloMode* find_solo_mode(std::string_view id) {
    for (const SoloMode& mode : MODES)
        if (mode.id == id) return &mode;
    return nullptr;
}
