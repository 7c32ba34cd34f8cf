// Goes through the arcade shell on a scripted server, saves a picture of each page, and tells how long the longest
// frames took:
// shell_tour FOLDER [--size=1280x860] [--phone] [--pad] [--theme=NAME] [--language=de] [--ui=140] [--only=WORD]
//     [--pages=who/Kelda,solo] [--press=BUTTON,BUTTON] [--rows=300]
// press: what is pressed on each page before its picture. rows: so many more rooms and people.
#include "base/clock.h"
#include "game/replay_files.h"
#include "net/net.h"
#include "support/game_server.h"
#include "support/shots.h"
#include "ui/connect/connection.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/friends.h"
#include "ui/records/records.h"
#include "ui/shell/shell.h"
#include <iostream>

namespace {

void fill_settings() {
    Settings->friend_nicks = {"Kelda", "juno", "oda"};
    Settings->muted_nicks = {"Grumbler"};
    Settings->add_recent_opponents({"Kelda"}, "SRS-Cookies"),
        Settings->add_recent_opponents({"Marlow", "zwei42"}, "Duel");
    for (int i = 0; i < 7; ++i) Settings->h2h_add("Kelda", i % 2 == 0);
    Settings->mode_scores = {
        {"sprint", List{Map{{"name", "Nova"}, {"score", 45123}}, Map{{"name", "Nova"}, {"score", 51200}}}},
        {"marathon", List{Map{{"name", "Nova"}, {"score", 12000}}}}};
    Settings->solo_achv = {"solo_first", "daily_first"};
    Settings->starred_rooms = {"srs-cookies", "fastpure"};
    Settings->solo_play_streak = 5;
    const Date today = local_date(unix_time());
    Settings->solo_play_day = fmt("%04d-%02d-%02d", today.year, today.month, today.day);
    Settings->channel_history = {
        {"srs-cookies", Map{{"name", "SRS-Cookies"}, {"games", 148}, {"wins", 41}, {"last", "2026-11-21"}}},
        {"fastpure", Map{{"name", "FastPure"}, {"games", 12}, {"wins", 3}, {"last", "2026-11-02"}}}};
}

void fill(GameServer& server, int more) {
    const struct {
        const char *name, *desc, *rules;
        int people;
    } rooms[] = {{"SRS-Cookies", "Specials raining", "specials srs ranked", 4},
        {"FastPure", "Pure stacking, fast", "pure fast ranked", 3}, {"Orbit", "Ball in play", "", 2},
        {"Pure", "Pure stacking", "pure ranked", 2}, {"Cookies", "Specials raining", "specials", 5},
        {"Sniper", "Specials-only", "sniper", 1}, {"Maps", "Classic maps", "", 1},
        {"Chamber", "One special at a time", "specials", 0}, {"BOT", "vs the bot", "cpu", 0},
        {"FASTBOT", "vs the bot", "cpu fast", 0}, {"SnS", "Sticks and squares", "", 0},
        {"FastCookies", "Specials raining, fast", "specials fast", 0},
        {"CleanGarbage", "Clean garbage", "specials clean", 0}, {"Zarerivor", "A boss for six", "", 3},
        {"Survival", "Rising garbage", "", 0}, {"SRS-Pure", "Pure stacking", "pure srs", 0},
        {"Sprint", "Forty lines", "", 0}, {"FastMaps", "Classic maps", "fast", 0}};
    const char* const names[] = {"Kelda", "BRAM", "Tollkirsche", "juno", "PixelPanda9", "oda", "ferrovipathe",
        "sandkorn", "mikamikamik", "ann", "Wolkenkratzer", "Wanderer", "Lark", "zwei42", "Moth", "Quill", "Tarn",
        "Echo", "Vesper", "Finch", "Ibis", "Rook"};
    size_t next = 0;
    for (const auto& room : rooms) {
        server.rooms[room.name] = {.desc = room.desc, .pri = 5, .rules = room.rules};
        for (int i = 0; i < room.people && next < std::size(names); ++i) server.join(names[next++], room.name);
    }
    for (int i = 0; i < more; ++i)
        server.rooms[fmt("Room%03d", i)] = {.desc = "Pure stacking", .pri = 9, .rules = "pure"};
    for (int i = 0; i < more; ++i) server.join(fmt("Visitor%03d", i), fmt("Room%03d", i));
    server.rooms["SRS-Cookies"].ladder = "srscookies|SRS Cookies";
    server.rooms["SRS-Cookies"].topic = "Storm Cup tonight, 21:00 - best of five - sign up with /storm";
    for (const auto& [nick, rating] :
        {std::pair("Kelda", 1710), {"BRAM", 1480}, {"Tollkirsche", 1250}, {"juno", 1890}, {"Nova", 1684}})
        server.add_profile(nick, rating);
    server.profiles["kelda"].set("banner", 3);
    server.profiles["kelda"].set(
        "veteran", List{Map{{"rank", 12}, {"label", "Season of 2003"}, {"old", "kel"}, {"of", 4210}}});
}

Presence people_elsewhere(const GameServer& server, int more) {
    Presence all{.online = 214, .at = int64_t(unix_time()) - 12};
    Presence::Server ours{.host = "127.0.0.1", .name = "Home", .port = server.port()},
        other{.host = "two.example", .name = "Harbour", .port = 31457};
    for (const auto& [name, room] : server.rooms)
        ours.rooms.push_back({.name = name, .cur = 3, .max = 6, .status = name == "FastPure"});
    for (const auto& [nick, room] : {std::pair("Kelda", "SRS-Cookies"), {"BRAM", "SRS-Cookies"},
             {"Nova", "SRS-Cookies"}, {"oda", "FastPure"}, {"PixelPanda9", "FastPure"}, {"Wanderer", ""}})
        ours.players.push_back({nick, room, nick == std::string("PixelPanda9")});
    other.rooms = {{.name = "Duel", .cur = 2, .max = 2}};
    other.players = {{"Marlow", "Duel"}, {"Sorrel", "Duel"}, {"Pike", ""}};
    for (int i = 0; i < more; ++i) other.players.push_back({fmt("Guest%03d", i), i % 3 ? "Open" : ""});
    all.servers = {other, ours};
    return all;
}

void save_replays() {
    const struct {
        const char *room, *others;
        int ago_h, seconds;
        std::optional<bool> won;
        bool fav;
    } games[] = {{"SRS-Cookies", "Kelda BRAM", 2, 245, true, false}, {"FastPure", "oda", 5, 71, false, false},
        {"Orbit", "sandkorn mikamikamik", 26, 388, true, true},
        {"SRS-Cookies", "Kelda juno BRAM Tollkirsche Moth", 30, 512, false, false},
        {"Maps", "Echo", 200, 190, {}, false}, {"Pure", "ann Wolkenkratzer", 9000, 333, true, true}};
    for (const auto& game : games) {
        Map players{{"1", Map{{"nick", "Nova"}}}},
            document{{"date", int64_t(unix_time()) - game.ago_h * 3600}, {"duration_ms", game.seconds * 1000},
                {"channel", game.room}, {"fav", game.fav}};
        for (const std::string& nick : split(game.others, ' '))
            players.set(std::to_string(players.size() + 1), Map{{"nick", nick}});
        document.set("players", players);
        if (game.won) document.set("won", *game.won);
        ReplayFiles::write(ReplayFiles::path_of(document["date"].integer64()), document);
    }
}

void enter_room(Shots& tour, MainScreen& main, GameServer& server) {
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
}

// Draws as on a player's screen, and prints the longest frames.
void measure(Shots& tour, Shell& shell, const std::string& page) {
    const auto longest = [&tour](int frames) {
        double most = 0;
        for (int i = 0; i < frames; ++i) most = std::max(most, tour.timed_frame());
        return most;
    };
    tour.set_painting(true);
    const double still = longest(5);
    const int drawn = int(draw_callbacks.last()), placed = int(layouts.last());
    const double from = tour.worked_ms();
    shell.go(page);
    const double built = tour.worked_ms() - from, opening = built + longest(3);
    tour.advance_ms(300);
    shell.refresh();
    const double refresh = tour.timed_frame();
    std::cout << fmt("%s: built in %.1f ms, longest frame %.1f ms, refresh %.1f ms; ", page, built, opening, refresh)
              << fmt("a still frame before %.1f ms, %d parts drawn anew, %d layouts; ", still, drawn, placed)
              << fmt("%d controls, %d draw calls\n", int(live_controls.last()), int(draw_calls.last()));
    tour.set_painting(false);
}

}

int main(int count, char** words) {
    Shots tour(count, words);
    const bool pad = tour.options.has("pad");
    const int more = int(tour.options.number("rows", 0));
    const auto press_pad = [&tour](int button) {
        for (const Event::Kind kind : {Event::pad_down, Event::pad_up}) tour.send({.kind = kind, .button = button});
        tour.advance_ms(50);
    };
    fill_settings();
    MainScreen& main = tour.open();
    for (const int button : {Pad::right, Pad::left})
        if (pad) press_pad(button);
    tour.shoot("home_offline");

    GameServer server;
    fill(server, more);
    save_replays();
    enter_room(tour, main, server);
    main.friends->presence = people_elsewhere(server, more);
    main.records->changed.emit();
    main.toasts->notice("🟢", "Kelda is online", {}, "friend", {{"nick", "Kelda"}});
    main.toasts->notice("★", "SRS-Cookies has 4 players - enough for a game", {}, "room", {{"room", "SRS-Cookies"}});
    tour.advance_ms(900);
    const auto pages =
        tour.options.list("pages", "home,play,rooms,online,servers,career,replays,settings,settings/audio,lobby");
    // The first visit loads the pages' pictures
    for (const std::string& page : pages) main.shell->go(page), tour.advance_ms(200);
    for (const std::string& page : pages) {
        std::string name = page;
        std::replace(name.begin(), name.end(), '/', '_');
        if (!tour.wants(name)) continue;
        measure(tour, *main.shell, page);
        for (const std::string& button : tour.options.list("press")) tour.press_button(button), tour.advance_ms(200);
        tour.shoot(name);
    }
    if (pad && tour.wants("pad")) {
        main.shell->go("rooms");
        for (const int button : {Pad::y, Pad::a, Pad::down, Pad::down}) press_pad(button);
        tour.shoot("pad");
    }
    main.shell->go("play");
    main.shell->wishes = {.fast = true, .srs = true};
    main.shell->refresh();
    for (const char* opener : {"options", "player"}) {
        tour.advance_ms(100);
        tour.press_button(opener);
        tour.shoot(opener);
        main.popups->back();
    }
}
