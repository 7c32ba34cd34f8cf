// The same screens in every theme, to compare:
// theme_shots FOLDER [--themes=Retro,Paper] [--size=1280x860] [--phone] [--language=de] [--only=WORD]
// Shows rooms, a room, settings, a dialog under a toast, a round of four with chat, a round alone, its pause and its
// end. The theme changes while each of them shows.
#include "core/themes.h"
#include "game/game.h"
#include "net/net.h"
#include "support/game_server.h"
#include "support/shots.h"
#include "ui/connect/connection.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include "ui/shell/shell.h"

namespace {

struct Tour : Shots {
    using Shots::Shots;
    std::vector<std::string> themes = options.list("themes");

    // open: called again with each theme
    void shoot(const std::string& name, const std::function<void()>& open = [] {}) {
        if (!wants(name)) return;
        for (const std::string& theme : themes) {
            Palette->apply_theme(theme);
            frame();
            open();
            advance_ms(Game->playing ? 210 : 840);   // rounds go on
            save(picture(), folder + "/" + name + "_" + theme + ".png");
        }
    }
};

Field stack(int seat) {   // some rows with gaps, and a few specials
    Field field{};
    for (int row = 23 - 3 - 2 * seat; row <= 22; ++row)
        for (int col = 1; col <= 12; ++col)
            if ((col * 7 + row * 5 + seat) % 9)
                field[size_t((col - 1) + (row - 1) * 12)] =
                    uint8_t((col + row * seat) % 17 == 0 ? 6 + (col + row) % 9 : 1 + (col / 2 + row + seat) % 5);
    return field;
}

}

int main(int count, char** words) {
    Tour tour(count, words);
    if (tour.themes.empty())
        for (const Theme& theme : THEMES) tour.themes.emplace_back(theme.name);
    Settings->friend_nicks = {"Kelda"};
    auto& main = tour.open();
    tour.shoot("home");

    GameServer server;
    server.rooms["Cookies"] = {.desc = "Specials raining", .pri = 5, .rules = "specials srs"};
    server.rooms["Pure"] = {.desc = "Pure stacking, fast", .pri = 4, .rules = "pure fast ranked"};
    for (const char* nick : {"Kelda", "BRAM", "juno", "oda", "Tollkirsche"})
        server.join(nick, "Cookies"), server.add_profile(nick, 1500);
    server.join("Wanderer", "Pure");
    main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    tour.wait_until([] { return !Net->channels.empty(); });
    Net->join_channel("Cookies");
    tour.wait_until([] { return Net->current_channel == "Cookies"; });
    Net->request_channels();
    server.say("Kelda", "who plays a round? :wave:");
    server.say("BRAM", "me, in a minute");
    server.say("juno", "that double bomb into left gravity was filthy, see www.example.org");
    server.say("Tollkirsche", "Nova: your turn");
    server.act("Kelda", "ready 1");
    tour.advance_ms(6000);
    for (const char* page : {"rooms", "lobby", "settings/audio"}) {
        main.shell->go(page);
        std::string name = page;
        std::replace(name.begin(), name.end(), '/', '_');
        tour.shoot(name);
    }
    tour.shoot("dialog", [&] {
        main.toasts->notice("★", "Cookies has 4 players - enough for a game", {}, "room", {{"room", "Cookies"}});
        Dialog& dialog = main.popups->make_dialog("Your nickname", Palette->NEON_CYAN);
        dialog.content().add<TextField>("Nova");
        dialog.button("OK", Palette->NEON_CYAN);
        dialog.button("Cancel", Palette->TEXT_DIM);
    });
    tour.shoot("info",
        [&] { main.popups->show_info_popup("🔒 Stone — Locked", "Solve the daily puzzle once to unlock it."); });
    main.popups->close_all();

    Net->send_startgame(true);
    tour.wait_until([] { return Game->playing; });
    for (int seat = 1; seat <= 6; ++seat)
        if (const auto at = Net->players.find(seat); at != Net->players.end() && seat != Net->our_slot) {
            server.act(at->second.nick, Protocol::encode_field_full_zelvarin(seat, stack(seat)));
            server.act(at->second.nick, fmt("al %d %d", seat, 2));
            server.act(at->second.nick, fmt("gmsg %d good luck", seat));
        }
    Game->autopilot.take_over();
    tour.advance_ms(3000);
    main.ingame_chat->set_open(true);
    tour.shoot("online", [&] { main.ingame_chat->set_open(true); });
    tour.shoot("folded", [&] { main.ingame_chat->set_open(false); });
    Game->end_game(false);
    main.connection->leave();
    tour.advance_ms(1000);

    Game->round_seed = 7;
    Game->start_local_game({.bots = 5});
    main.screens->show_game();
    Game->autopilot.take_over();
    tour.advance_ms(12'000);
    for (int code = 6; code < 16; ++code) Game->inventory.push_back(code);
    if (Game->can_hold) tour.press("hold_piece");
    tour.shoot("round");
    tour.shoot("pause", [&] { main.game_view->open_key_card(); });
    main.popups->close_all();
    Game->end_game(true);
    tour.advance_ms(5000);
    tour.shoot("over");
    Game->start_local_game({.mode = "marathon"});
    main.screens->show_game();
    tour.advance_ms(5000);
    tour.shoot("marathon");
}
