// Pictures of the arcade shell's pages about the player, with a round played before: the result, profile, ladders, achievements and
// the month: player_shots FOLDER [--theme=NAME] [--size=1280x860] [--touch] [--language=de] [--offline] [--fight]
#include "app/services.h"
#include "base/clock.h"
#include "core/i18n.h"
#include "core/month_log.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/files.h"
#include "platform/system/headless.h"
#include "support/game_server.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "ui/connect/connection.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/play/round_flow.h"
#include "ui/shell/shell.h"
#include <chrono>
#include <iostream>
#include <thread>

namespace {

class Shots : public Headless {
public:
    Shots(Vec2 size, std::string folder) : Headless(size), _folder(std::move(folder)) { set_frame_ms(50); }
    void wait(int ms) {                            // pictures come from jobs, which take real time
        advance_ms(ms);
        std::this_thread::sleep_for(std::chrono::milliseconds(40));
        frame();
    }
    template <class F> void wait_until(F done) {
        for (int i = 0; i < 300 && !done(); ++i) wait(20);
    }
    void shoot(const std::string& name) {
        wait(900);
        wait(100);
        write_file(_folder + "/" + name + ".png", encode_png(picture()));
    }
    void press_button(std::string_view name) {
        if (auto* const button = dynamic_cast<Button*>(scene.root().find(name))) button->press();
    }

private:
    std::string _folder;
};

std::string option(int count, char** words, std::string_view name, std::string otherwise = {}) {
    for (int i = 2; i < count; ++i)
        if (std::string_view(words[i]).starts_with(name)) return words[i] + name.size();
    return otherwise;
}

void fill_settings() {
    Settings->nick = "Nova";
    Settings->preferred_fighter = "jolt";
    Settings->pugilox_intro_seen = true;
    Settings->nick_chosen = true;
    Settings->solo_games = 214;
    Settings->solo_lines_total = 18422;
    Settings->win_streak = 3;
    Settings->best_win_streak = 9;
    Settings->solo_achv = {"solo_first", "solo_centurion", "solo_tetris_master", "solo_high_climber", "solo_bot_slayer", "solo_survivor"};
    Settings->playtime = {{"online", 96000}, {"solo", 41000}, {"modes", Map{{"Pure", 61000}, {"Sprint", 12000}}}};
    Settings->channel_history = {{"srs-cookies", Map{{"name", "SRS-Cookies"}, {"games", 148}, {"wins", 41}, {"last", "2026-11-21"}}},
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
    shots.wait(1500);
    for (int i = 0; !Game->dead && i < 400; ++i) {
        if (i == 6) server.act("Kelda", "sb 0 cs2 $");
        shots.press(i % 3 ? "move_left" : "move_right");
        shots.press("hard_drop");
        shots.wait(900);
    }
    shots.wait(8000);
    server.act("BRAM", "playerlost $");
    shots.wait(100);
    shots.shoot("end_of_round");
    shots.wait_until([&main] { return main.shell->shows("result"); });
}

}

int main(int count, char** words) {
    if (count < 2) {
        std::cerr << "player_shots FOLDER [--theme=NAME] [--size=1280x860] [--touch] [--language=de] [--offline] [--fight]\n";
        return 2;
    }
    const ScratchFolder player;
    const std::string size = option(count, words, "--size=", "1280x860");
    const auto has = [&](std::string_view flag) { return std::any_of(words + 2, words + count, [flag](const char* word) { return word == flag; }); };
    Shots shots({float(atoi(size.c_str())), float(atoi(size.c_str() + size.find('x') + 1))}, full_path(words[1]));
    if (has("--touch")) shots.set_phone(true);
    Settings.start();
    Settings->theme = option(count, words, "--theme=", "Synthwave");
    if (!has("--offline")) fill_settings();
    {
        const Services services;
        I18n->set_language(option(count, words, "--language=", "en"));
        MainScreen& main = scene.root().add<MainScreen>();
        settle_in();
        main.start();
        shots.wait(500);
        while (main.popups->back()) shots.frame();
        GameServer server;
        if (!has("--offline")) {
            for (const auto& [nick, rating] : {std::pair("Kelda", 1710), {"BRAM", 1480}, {"Nova", 1684}}) server.add_profile(nick, rating);
            server.achievements["nova"] = {"first_win", "old_guard"};
            server.rooms["Pure"] = {.desc = "Pure stacking", .rules = "pure ranked", .ladder = "pure|Pure"};
            for (const char* nick : {"Kelda", "BRAM"}) server.join(nick, "Pure");
            const auto points = [](std::initializer_list<int> ratings) {
                List list;
                for (const int rating : ratings) list.push_back(List{int(list.size()), rating});
                return list;
            };
            const auto ladder = [](const char* id, int rating, int rd, int games) { return Map{{"ladder", id}, {"rating", rating}, {"rd", rd}, {"games", games}}; };
            Map& own = server.profiles["nova"];
            own.set("ladders", List{ladder("pure", 1702, 60, 41), ladder("specials", 1388, 120, 6), ladder("orbit", 1931, 70, 88)});
            own.set("history", Map{{"all", points({1600, 1612, 1604, 1630, 1642, 1631, 1655, 1672, 1684})}, {"pure", points({1640, 1660, 1655, 1690, 1702})}, {"orbit", points({1880, 1910, 1931})}});
            main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
            shots.wait_until([] { return !Net->channels.empty(); });
            Net->join_channel("Pure");
            shots.wait_until([] { return Net->current_channel == "Pure"; });
            if (has("--fight")) win_a_fight(shots, main, server);
            else play_a_round(shots, main, server);
        } else main.shell->go("result");
        shots.shoot("result");
        for (const char* page : {"career", "ranked", "achievements", "recap", "replays"}) {
            main.shell->go(page);
            shots.shoot(page);
        }
        main.shell->go("ranked");
        shots.wait(100);
        shots.press_button("ladder pure");
        shots.press_button("ladder orbit");
        shots.shoot("ranked_turned");
        shots.press_button("view board");
        shots.shoot("ranked_board");
        scene.root().clear();
        shots.frame();
    }
}
