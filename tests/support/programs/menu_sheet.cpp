// Draws the classic menus as players come to them: menu_sheet FOLDER [--size=1280x860] [--phone] [--theme=NAME]
// [--language=de] [--only=WORD]
#include "base/clock.h"
#include "net/net.h"
#include "support/game_server.h"
#include "support/shots.h"
#include "ui/connect/carousel.h"
#include "ui/connect/channel_browser.h"
#include "ui/connect/connect_screen.h"
#include "ui/connect/connection.h"
#include "ui/connect/server_browser.h"
#include "ui/lobby/lobby.h"

int main(int count, char** words) {
    Shots shots(count, words);
    Settings->shell_ui = false;
    auto& main = shots.open();
    shots.shoot("front");
    Settings->recent_servers = {"play.example.org:30777|Zelvarin", "tetri.example.net:31457|TetriNET"};
    main.connect_screen->open_connect_dialog();
    shots.shoot("connect");
    shots.click(*main.find("recent"));
    shots.shoot("recent");
    main.popups->close_all();
    Settings->server_list_fetched = int64_t(unix_time());
    Settings->server_list_cache = {Map{{"host", "play.example.org"}, {"port", 30777}, {"mode", "Zelvarin"},
                                       {"country", "Germany"}, {"players", "14"}, {"ping", "38"}},
        Map{{"host", "tetri.example.net"}, {"port", 31457}, {"mode", "TetriNET"}, {"country", ""}, {"players", "?"},
            {"ping", "112"}}};
    ServerBrowser::open(*main.popups, {});
    shots.shoot("servers");
    main.popups->close_all();
    main.carousel->open_themes();
    shots.shoot("themes");
    shots.press("ui_right");
    shots.press("ui_right");
    shots.shoot("themes_2");
    shots.press_button("view");
    shots.shoot("themes_grid");
    main.popups->close_all();

    GameServer server;   // the rooms of a server
    server.rooms["srs-cookies"] = {.desc = "Specials rain down. Ready up to start.", .pri = 9};
    server.rooms["fastpure"] = {.desc = "No specials, no mercy.", .pri = 8};
    server.rooms["orbit"] = {.desc = "Keep the ball alive with your stack.", .pri = 7};
    server.rooms["overclock"] = {.desc = "Six players, one boss.", .pri = 6};
    server.rooms["maps"] = {.desc = "Hand-made boards, a new one each round.", .pri = 5};
    for (const char* nick : {"Kelda", "BRAM", "oda"}) server.join(nick, "srs-cookies");
    server.join("juno", "fastpure");
    main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    shots.wait_until([&main] { return !Net->channels.empty() && main.lobby->showing(); });
    shots.shoot("lobby");
    main.channel_browser->open();
    shots.shoot("rooms_cards");
    shots.press_button("list");
    shots.shoot("rooms_list");
}
