#include "ui/solo/solo_games.h"
#include "core/this_player.h"
#include "game/game.h"
#include "game/zodiac.h"
#include "ui/campaign/palisar.h"
#include "ui/connect/full_game.h"
#include "ui/field/opponents_panels.h"
#include "ui/fight/training.h"
#include "ui/frame/main_screen.h"
#include "ui/solo/daily.h"
#include "ui/solo/solo_start.h"
#include "ui/solo/two_players.h"
#include "ui/trials/zodiac_trials.h"

static constexpr const char *TODAY = "TODAY AND THE STORY", *SCORE = "SCORE ATTACK", *BOTS = "AGAINST THE BOTS";
static constexpr SoloGame GAMES[] = {
    {"daily", "DAILY PUZZLE", "One board a day, the same for everyone.", TODAY, 1},
    {"zodiac", "ZODIAC TRIALS", "Twelve star-gods, each one bending the board its own way.", TODAY, 6,
        [](auto& main, auto&) { main.trials->start(); }},
    {"palisar", "PALISAR", "Saturday-morning missions: your clears are the squad's orders.", TODAY, 7,
        [](auto& main, auto&) { main.palisar->start(); }},
    {"journey", "JOURNEY", "A run across the map, one board at a time.", TODAY, 8},

    {"marathon", "MARATHON", "Clear lines as long as you can. The speed keeps climbing.", SCORE, 9},
    {"sprint", "SPRINT 40L", "Forty lines, as fast as you can.", SCORE, 14},
    {"ultra", "ULTRA 2MIN", "Two minutes. The highest score you can make.", SCORE, 15},
    {"puresurvival", "SURVIVAL", "Garbage rises from below, faster the longer you last.", SCORE, 10},
    {"quick", "QUICK 3MIN", "Three minutes. Send as many lines as you can.", SCORE, 13},
    {"tetris", "FASTEST 4TRIS", "One four-line clear, as fast as you can.", SCORE, 11},
    {"7tetris", "7-4TRIS", "Seven four-line clears, as fast as you can.", SCORE, 12},
    {"snsracer", "SNS RACER", "Sticks and squares only. 200 pieces, flat out.", SCORE, 16},

    {"specials", "SPECIALS", "You against the bots, specials on.", BOTS, 3,
        [](auto& main, auto& back) { main.solo->show_bot_settings(true, {}, back); }},
    {"pure", "PURE", "You against the bots, no specials.", BOTS, 4,
        [](auto& main, auto& back) { main.solo->show_bot_settings(false, {}, back); }},
    {"map", "MAP", "A hand-designed board with its own rules.", BOTS, 5,
        [](auto& main, auto& back) { main.solo->show_map_info({}, back); }},
    {"pugilox", "PUGILOX TRAINING", "Practice Supers and combos on a CPU you set up.", BOTS, 0,
        [](auto& main, auto&) { main.training->open(); }},
    {"versus", "2 PLAYERS", "Two players, one device, split screen.", BOTS, 2,
        [](auto& main, auto&) { main.two_players->open(); }},
};
std::span<const SoloGame> solo_games() { return GAMES; }

void open_solo_game(MainScreen& main, std::string_view id, const Action<>& back) {
    if (only_in_full_game(*main.popups, WebLite::solo_out(id))) return;
    const auto game =
        std::find_if(std::begin(GAMES), std::end(GAMES), [id](const SoloGame& one) { return one.id == id; });
    if (game != std::end(GAMES) && game->open) game->open(main, back);
    else main.solo->show_solo_rules(std::string(id), back);
}

std::string solo_task() {
    const SoloMode* const mode = Game->local_game ? find_solo_mode(Game->solo_mode) : nullptr;
    if (!mode) return {};
    if (Game->daily.on()) return Daily::task(Game->daily.desc);
    if (const auto trial = Game->trial.god) {
        const StarGod& god = Zodiac::stage(trial->current_god_idx());
        return tr(god.blurb) + "\n\n" + tr(god.dialogue.back());   // the god's last line names the goal
    }
    const std::string rules = tr(mode->desc);
    return rules.substr(rules.rfind("\n\n") + 2);   // objective and score
}

// ---- Scores

std::vector<SoloTable> solo_tables() {
    constexpr std::string_view WITHOUT[] = {
        "daily", "zodiac", "map", "episode"};   // they have boards and maps of their own
    constexpr size_t MOST = 10;
    std::vector<SoloTable> tables;
    for (const SoloMode& mode : SOLO_MODES) {
        const List& saved = this_player().mode_scores[mode.id].list();
        if (saved.empty() || std::find(std::begin(WITHOUT), std::end(WITHOUT), mode.id) != std::end(WITHOUT)) continue;
        SoloTable table{std::string(mode.id), tr(mode.label), {}};
        for (size_t i = 0; i < std::min(saved.size(), MOST); ++i) {
            const Value& entry = saved[i];   // a bare number in lists of older versions
            table.runs.push_back(
                {entry["name"].text("—"), score_text(mode, entry.is_map() ? entry["score"].real() : entry.real())});
        }
        tables.push_back(std::move(table));
    }
    return tables;
}
