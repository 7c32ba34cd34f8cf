// Pictures of the arcade shell's pages about the player, with a round played before: the result, profile, ladders,
// achievements and the month.
// player_shots FOLDER [--size=1280x860] [--phone] [--theme=NAME] [--language=de] [--offline] [--fight] [--only=WORD]
#include "core/month_log.h"
#include "game/game.h"
#include "net/net.h"
#include "support/game_server.h"
#include "support/shots.h"
#include "ui/connect/connection.h"
#include "ui/play/round_flow.h"
#include "ui/shell/shell.h"

namespace {

void fill_settings() {
    Settings->preferred_fighter = "jolt";
    Settings->pugilox_intro_seen = true;
    Settings->solo_games = 214;
    Settings->solo_lines_total = 18422;
    Settings->win_streak = 3;
    Settings->best_win_streak = 9;
    Settings->solo_achv = {
        "solo_first", "solo_centurion", "solo_tetris_master", "solo_high_climber", "solo_bot_slayer", "solo_survivor"};
    Settings->playtime = {{"online", 96000}, {"solo", 41000}, {"modes", Map{{"Pure", 61000}, {"Sprint", 12000}}}};
    Settings->channel_history = {
        {"srs-cookies", Map{{"name", "SRS-Cookies"}, {"games", 148}, {"wins", 41}, {"last", "2026-11-21"}}},
        {"fastpure", Map{{"name", "FastPure"}, {"games", 12}, {"wins", 3}, {"last", "2026-11-02"}}}};
    for (int i = 0; i < 40; ++i) MonthLog::online_game("Pure", i % 3 == 0);
    for (int i = 0; i < 12; ++i) MonthLog::opponents({"Kelda", "BRAM"});
    MonthLog::solo_game("Sprint", 600);
    MonthLog::play_secs(15200);
    MonthLog::achievement("★", "First Steps");
}

void win_a_fight(Shots& shots, MainScreen& main, GameServer& server) {
    server.rooms["ring"] = {.desc = "Fights", .versus = true, .pairs = true};
    Net->join_channel("ring");
    shots.wait_until([] { return Net->current_channel == "ring"; });
    server.join("Vesper", "ring");
    server.act("Vesper", "vschar lynx");
    server.act("Vesper", "ready 1");
    Net->send_ready(true);
    for (int round = 1; round <= 2; ++round) {
        shots.wait_until([round] { return Net->vs_round == round && Game->playing; });
        for (int i = 0; i < 3; ++i) server.act("Vesper", "vskd");
        shots.wait_until([] { return !Game->playing; });
    }
    shots.wait_until([&main] { return main.shell->shows("result"); });
}
void play_a_round(Shots& shots, MainScreen& main, GameServer& server) {
    Net->send_startgame(true);
    shots.wait_until([&main] { return main.round->in_progress; });
    shots.advance_ms(1500);
    for (int i = 0; !Game->dead && i < 400; ++i) {
        if (i == 6) server.act("Kelda", "sb 0 cs2 $");
        shots.press(i % 3 ? "move_left" : "move_right");
        shots.press("hard_drop");
        shots.advance_ms(900);
    }
    shots.advance_ms(8000);
    server.act("BRAM", "playerlost $");
    shots.advance_ms(100);
    shots.shoot("end_of_round");
    shots.wait_until([&main] { return main.shell->shows("result"); });
}
void play_online(Shots& shots, MainScreen& main, GameServer& server) {
    for (const auto& [nick, rating] : {std::pair("Kelda", 1710), {"BRAM", 1480}, {"Nova", 1684}})
        server.add_profile(nick, rating);
    server.achievements["nova"] = {"first_win", "old_guard"};
    server.rooms["Pure"] = {.desc = "Pure stacking", .rules = "pure ranked", .ladder = "pure|Pure"};
    for (const char* nick : {"Kelda", "BRAM"}) server.join(nick, "Pure");
    const auto points = [](std::initializer_list<int> ratings) {
        List list;
        for (const int rating : ratings) list.push_back(List{int(list.size()), rating});
        return list;
    };
    const auto ladder = [](const char* id, int rating, int rd, int games) {
        return Map{{"ladder", id}, {"rating", rating}, {"rd", rd}, {"games", games}};
    };
    Map& own = server.profiles["nova"];
    own.set(
        "ladders", List{ladder("pure", 1702, 60, 41), ladder("specials", 1388, 120, 6), ladder("orbit", 1931, 70, 88)});
    own.set("history", Map{{"all", points({1600, 1612, 1604, 1630, 1642, 1631, 1655, 1672, 1684})},
                           {"pure", points({1640, 1660, 1655, 1690, 1702})}, {"orbit", points({1880, 1910, 1931})}});
    main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    shots.wait_until([] { return !Net->channels.empty(); });
    Net->join_channel("Pure");
    shots.wait_until([] { return Net->current_channel == "Pure"; });
    if (shots.options.has("fight")) win_a_fight(shots, main, server);
    else play_a_round(shots, main, server);
}

}

int main(int count, char** words) {
    Shots shots(count, words);
    const bool online = !shots.options.has("offline");
    if (online) fill_settings();
    MainScreen& main = shots.open();
    GameServer server;
    if (online) play_online(shots, main, server);
    else main.shell->go("result");
    shots.shoot("result");
    for (const char* page : {"career", "ranked", "achievements", "recap", "replays"}) {
        main.shell->go(page);
        shots.shoot(page);
    }
    main.shell->go("ranked");
    shots.advance_ms(100);
    shots.press_button("ladder pure");
    shots.press_button("ladder orbit");
    shots.shoot("ranked_turned");
    shots.press_button("view board");
    shots.shoot("ranked_board");
}
