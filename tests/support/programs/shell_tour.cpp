// Goes through the arcade shell on a scripted server, saves a picture of each page, and tells how long the longest frames took:
// shell_tour FOLDER [--theme=NAME] [--size=1280x860] [--touch] [--pad] [--language=de] [--only=WORD] [--rows=300] [--ui=140] [--pages=who/Kelda,solo] [--press=BUTTON,BUTTON]
#include "app/services.h"
#include "base/clock.h"
#include "core/i18n.h"
#include "core/settings.h"
#include "game/replay_files.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/files.h"
#include "platform/system/headless.h"
#include "support/game_server.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "ui/connect/connection.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/kit/popups.h"
#include "ui/lobby/friends.h"
#include "ui/records/records.h"
#include "ui/shell/shell.h"
#include <chrono>
#include <ctime>
#include <iostream>
#include <thread>

namespace {

class Tour : public Headless {
public:
    Tour(Vec2 size, std::string folder, std::string only) : Headless(size), _folder(std::move(folder)), _only(std::move(only)) {}

    static double own_ms() {                       // that this thread has worked: a picture drawn without graphics card takes others
        timespec now{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
        return double(now.tv_sec) * 1000 + double(now.tv_nsec) / 1e6;
    }
    double timed_frame() {
        const double from = own_ms();
        frame();
        return own_ms() - from;
    }
    double longest(int frames) {
        double most = 0;
        for (int i = 0; i < frames; ++i) most = std::max(most, timed_frame());
        return most;
    }
    void wait(int ms) {                            // pictures come from jobs, which take real time
        advance_ms(ms);
        std::this_thread::sleep_for(std::chrono::milliseconds(60));
        frame();
    }
    void shoot(const std::string& name) {
        wait(700);
        if (!_only.empty() && name.find(_only) == std::string::npos) return;
        write_file(_folder + "/" + fmt("%02d_", ++_count) + name + ".png", encode_png(picture()));
    }
    template <class F> bool wait_until(F done) {
        for (int i = 0; i < 200 && !done(); ++i) wait(20);
        return done();
    }

private:
    std::string _folder, _only;
    int _count = 0;
};

std::string option(int count, char** words, std::string_view name, std::string otherwise = {}) {
    for (int i = 2; i < count; ++i)
        if (std::string_view(words[i]).starts_with(name)) return words[i] + name.size();
    return otherwise;
}

void fill(GameServer& server) {
    const struct { const char *name, *desc, *rules; int people; } rooms[] = {
        {"SRS-Cookies", "Specials raining", "specials srs ranked", 4}, {"FastPure", "Pure stacking, fast", "pure fast ranked", 3}, {"Orbit", "Ball in play", "", 2},
        {"Pure", "Pure stacking", "pure ranked", 2}, {"Cookies", "Specials raining", "specials", 5}, {"Sniper", "Specials-only", "sniper", 1}, {"Maps", "Classic maps", "", 1},
        {"Chamber", "One special at a time", "specials", 0}, {"BOT", "vs the bot", "cpu", 0}, {"FASTBOT", "vs the bot", "cpu fast", 0}, {"SnS", "Sticks and squares", "", 0},
        {"FastCookies", "Specials raining, fast", "specials fast", 0}, {"CleanGarbage", "Clean garbage", "specials clean", 0}, {"Zarerivor", "A boss for six", "", 3},
        {"Survival", "Rising garbage", "", 0}, {"SRS-Pure", "Pure stacking", "pure srs", 0}, {"Sprint", "Forty lines", "", 0}, {"FastMaps", "Classic maps", "fast", 0}};
    const char* const names[] = {"Kelda", "BRAM", "Tollkirsche", "juno", "PixelPanda9", "oda", "ferrovipathe", "sandkorn", "mikamikamik", "ann", "Wolkenkratzer", "Wanderer",
        "Lark", "zwei42", "Moth", "Quill", "Tarn", "Echo", "Vesper", "Finch", "Ibis", "Rook"};
    size_t next = 0;
    for (const auto& room : rooms) {
        server.rooms[room.name] = {.desc = room.desc, .pri = 5, .rules = room.rules};
        for (int i = 0; i < room.people && next < std::size(names); ++i) server.join(names[next++], room.name);
    }
    server.rooms["SRS-Cookies"].ladder = "srscookies|SRS Cookies";
    server.rooms["SRS-Cookies"].topic = "Storm Cup tonight, 21:00 - best of five - sign up with /storm";
    for (const auto& [nick, rating] : {std::pair("Kelda", 1710), {"BRAM", 1480}, {"Tollkirsche", 1250}, {"juno", 1890}, {"Nova", 1684}}) server.add_profile(nick, rating);
    server.profiles["kelda"].set("banner", 3);
    server.profiles["kelda"].set("veteran", List{Map{{"rank", 12}, {"label", "Season of 2003"}, {"old", "kel"}, {"of", 4210}}});
}

Presence people_elsewhere(const GameServer& server, int more) {
    Presence all{.online = 214, .at = int64_t(unix_time()) - 12};
    Presence::Server ours{.host = "127.0.0.1", .name = "Home", .port = server.port()}, other{.host = "two.example", .name = "Harbour", .port = 31457};
    for (const auto& [name, room] : server.rooms) ours.rooms.push_back({.name = name, .cur = 3, .max = 6, .status = name == "FastPure"});
    for (const auto& [nick, room] : {std::pair("Kelda", "SRS-Cookies"), {"BRAM", "SRS-Cookies"}, {"Nova", "SRS-Cookies"}, {"oda", "FastPure"}, {"PixelPanda9", "FastPure"}, {"Wanderer", ""}})
        ours.players.push_back({nick, room, nick == std::string("PixelPanda9")});
    other.rooms = {{.name = "Duel", .cur = 2, .max = 2}};
    other.players = {{"Marlow", "Duel"}, {"Sorrel", "Duel"}, {"Pike", ""}};
    for (int i = 0; i < more; ++i) other.players.push_back({fmt("Guest%03d", i), i % 3 ? "Open" : ""});
    all.servers = {other, ours};
    return all;
}

void save_replays() {
    const struct { const char *room, *others; int ago_h, seconds; std::optional<bool> won; bool fav; } games[] = {{"SRS-Cookies", "Kelda BRAM", 2, 245, true, false},
        {"FastPure", "oda", 5, 71, false, false}, {"Orbit", "sandkorn mikamikamik", 26, 388, true, true}, {"SRS-Cookies", "Kelda juno BRAM Tollkirsche Moth", 30, 512, false, false},
        {"Maps", "Echo", 200, 190, {}, false}, {"Pure", "ann Wolkenkratzer", 9000, 333, true, true}};
    for (const auto& game : games) {
        Map players{{"1", Map{{"nick", "Nova"}}}}, document{{"date", int64_t(unix_time()) - game.ago_h * 3600}, {"duration_ms", game.seconds * 1000}, {"channel", game.room}, {"fav", game.fav}};
        for (const std::string& nick : split(game.others, ' ')) players.set(std::to_string(players.size() + 1), Map{{"nick", nick}});
        document.set("players", players);
        if (game.won) document.set("won", *game.won);
        ReplayFiles::write(ReplayFiles::path_of(document["date"].integer64()), document);
    }
}

}

int main(int count, char** words) {
    if (count < 2) {
        std::cerr << "shell_tour FOLDER [--theme=NAME] [--size=1280x860] [--touch] [--pad] [--language=de] [--only=WORD] [--rows=300] [--ui=140] [--pages=who/Kelda,solo]\n";
        return 2;
    }
    const ScratchFolder player;
    const int rows = atoi(option(count, words, "--rows=", "0").c_str());
    const std::string size = option(count, words, "--size=", "1280x860");
    const size_t cross = size.find('x');
    Tour tour({float(atoi(size.c_str())), float(atoi(size.c_str() + cross + 1))}, full_path(words[1]), option(count, words, "--only="));
    const auto has = [&](std::string_view flag) { return std::any_of(words + 2, words + count, [flag](const char* word) { return word == flag; }); };
    if (has("--touch")) tour.set_phone(true);
    if (has("--pad")) tour.set_pad(true);
    tour.set_frame_ms(50);                         // fewer pictures to draw
    Settings.start();
    Settings->ui_size = atoi(option(count, words, "--ui=", "0").c_str());
    Settings->nick = "Nova";
    Settings->nick_chosen = true;
    Settings->theme = option(count, words, "--theme=", "Synthwave");
    Settings->friend_nicks = {"Kelda", "juno", "oda"};
    Settings->muted_nicks = {"Grumbler"};
    Settings->add_recent_opponents({"Kelda"}, "SRS-Cookies"), Settings->add_recent_opponents({"Marlow", "zwei42"}, "Duel");
    for (int i = 0; i < 7; ++i) Settings->h2h_add("Kelda", i % 2 == 0);
    Settings->mode_scores = {{"sprint", List{Map{{"name", "Nova"}, {"score", 45123}}, Map{{"name", "Nova"}, {"score", 51200}}}}, {"marathon", List{Map{{"name", "Nova"}, {"score", 12000}}}}};
    Settings->solo_achv = {"solo_first", "daily_first"};
    Settings->starred_rooms = {"srs-cookies", "fastpure"};
    Settings->solo_play_streak = 5;
    const Date today = local_date(unix_time());
    Settings->solo_play_day = fmt("%04d-%02d-%02d", today.year, today.month, today.day);
    Settings->channel_history = {{"srs-cookies", Map{{"name", "SRS-Cookies"}, {"games", 148}, {"wins", 41}, {"last", "2026-11-21"}}},
        {"fastpure", Map{{"name", "FastPure"}, {"games", 12}, {"wins", 3}, {"last", "2026-11-02"}}}};
    {
        const Services services;
        I18n->set_language(option(count, words, "--language=", "en"));
        MainScreen& main = scene.root().add<MainScreen>();
        settle_in();
        main.start();
        tour.wait(500);
        while (main.popups->back()) tour.frame();
        for (const int button : {Pad::right, Pad::left})
            if (has("--pad")) tour.send({.kind = Event::pad_down, .button = button}), tour.frame();
        tour.shoot("home_offline");
        GameServer server;
        fill(server);
        for (int i = 0; i < rows; ++i) server.rooms[fmt("Room%03d", i)] = {.desc = "Pure stacking", .pri = 9, .rules = "pure"};
        for (int i = 0; i < rows; ++i) server.join(fmt("Visitor%03d", i), fmt("Room%03d", i));
        save_replays();
        main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
        tour.wait_until([] { return !Net->channels.empty(); });
        Net->join_channel("SRS-Cookies");
        tour.wait_until([] { return Net->current_channel == "SRS-Cookies"; });
        Net->request_channels();
        Net->request_channel_users();
        server.say("Kelda", "who plays a round? :wave:");
        server.say("BRAM", "me, in a minute");
        server.say("juno", "that double bomb into left gravity was filthy");
        server.act("Kelda", "ready 1");
        server.act("oda", "ready 1");
        server.act("oda", "startgame 1 $");
        main.friends->presence = people_elsewhere(server, rows);
        main.records->changed.emit();
        main.toasts->notice("🟢", "Kelda is online", {}, "friend", {{"nick", "Kelda"}});
        main.toasts->notice("★", "SRS-Cookies has 4 players - enough for a game", {}, "room", {{"room", "SRS-Cookies"}});
        tour.wait(900);
        const std::vector<std::string> pages = split(option(count, words, "--pages=", "home,play,rooms,online,servers,career,replays,settings,settings/audio,lobby"), ',');
        for (const std::string& page : pages) main.shell->go(page), tour.wait(200);   // their pictures are known from now on
        for (const std::string& page : pages) {
            const double still = tour.longest(5);
            const int drawn = int(draw_callbacks.last()), placed = int(layouts.last());
            const double from = tour.own_ms();
            main.shell->go(page);
            const double built = tour.own_ms() - from, opening = built + tour.longest(3);
            tour.wait(300);
            main.shell->refresh();
            const double refresh = tour.timed_frame();
            std::cout << fmt("%s: built in %.1f ms, longest frame %.1f ms, refresh %.1f ms; ", page, built, opening, refresh)
                      << fmt("a still frame before %.1f ms, %d parts drawn anew, %d layouts; ", still, drawn, placed)
                      << fmt("%d controls, %d draw calls\n", int(live_controls.last()), int(draw_calls.last()));
            for (const std::string& button : split(option(count, words, "--press="), ','))
                if (auto* found = dynamic_cast<Button*>(scene.root().find(button))) found->press(), tour.wait(200);
            std::string name = page;
            std::replace(name.begin(), name.end(), '/', '_');
            tour.shoot(name);
        }
        main.shell->go("rooms");
        tour.wait(100);
        for (const int button : {Pad::y, Pad::a, Pad::down, Pad::down}) {
            if (!has("--pad")) break;
            tour.send({.kind = Event::pad_down, .button = button});
            tour.send({.kind = Event::pad_up, .button = button});
            tour.wait(50);
        }
        if (has("--pad")) tour.shoot("pad");
        main.shell->go("play");
        main.shell->wishes = {.fast = true, .srs = true};
        main.shell->refresh();
        for (const char* opener : {"options", "player"}) {
            tour.wait(100);
            if (auto* button = dynamic_cast<Button*>(scene.root().find(opener))) button->press();
            tour.shoot(opener);
            main.popups->back();
        }
        scene.root().clear();
        tour.frame();
    }
}
