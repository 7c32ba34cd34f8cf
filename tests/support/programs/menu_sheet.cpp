// Draws the menus as players come to them: menu_sheet FOLDER [THEME] [phone].
#include "app/services.h"
#include "base/clock.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "support/game_server.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/connect/carousel.h"
#include "ui/connect/channel_browser.h"
#include "ui/connect/connect_screen.h"
#include "ui/connect/connection.h"
#include "ui/connect/server_browser.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/lobby/lobby.h"
#include <thread>

int main(int count, char** given) {
    const std::string folder = count > 1 ? given[1] : ".", theme = count > 2 ? given[2] : "Synthwave";
    const bool phone = count > 3;
    Headless program(phone ? Vec2{1600, 720} : Vec2{1280, 860});
    program.set_phone(phone);
    const ScratchFolder own;
    auto services = std::make_unique<Services>();
    Settings->theme = theme;
    Palette->apply_theme(theme);
    Settings->nick = "Nova";
    Settings->shell_ui = false;                   // the classic menus
    Settings->nick_chosen = true;
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    program.frame();
    program.frame();
    while (main.popups->back()) program.frame();
    const auto shoot = [&](const std::string& name) {
        program.advance_ms(1500);
        save(program.picture(), folder + "/" + name + ".png");
    };
    shoot("front");
    Settings->recent_servers = {"play.example.org:30777|Zelvarin", "tetri.example.net:31457|TetriNET"};
    main.connect_screen->open_connect_dialog();
    shoot("connect");
    program.click(*main.find("recent"));
    shoot("recent");
    main.popups->close_all();
    Settings->server_list_fetched = int64_t(unix_time());
    Settings->server_list_cache = {Map{{"host", "play.example.org"}, {"port", 30777}, {"mode", "Zelvarin"}, {"country", "Germany"}, {"players", "14"}, {"ping", "38"}},
        Map{{"host", "tetri.example.net"}, {"port", 31457}, {"mode", "TetriNET"}, {"country", ""}, {"players", "?"}, {"ping", "112"}}};
    ServerBrowser::open(*main.popups, {});
    shoot("servers");
    main.popups->close_all();
    main.carousel->open_themes();
    shoot("themes");
    program.press("ui_right");
    program.press("ui_right");
    shoot("themes_2");
    program.click({975, 216});
    shoot("themes_grid");
    main.popups->close_all();

    GameServer server;                             // the rooms of a server
    server.rooms["srs-cookies"] = {.desc = "Specials rain down. Ready up to start.", .pri = 9};
    server.rooms["fastpure"] = {.desc = "No specials, no mercy.", .pri = 8};
    server.rooms["orbit"] = {.desc = "Keep the ball alive with your stack.", .pri = 7};
    server.rooms["overclock"] = {.desc = "Six players, one boss.", .pri = 6};
    server.rooms["maps"] = {.desc = "Hand-made boards, a new one each round.", .pri = 5};
    for (const char* nick : {"Kelda", "BRAM", "oda"}) server.join(nick, "srs-cookies");
    server.join("juno", "fastpure");
    main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    for (int i = 0; i < 600 && (Net->channels.empty() || !main.lobby->showing()); ++i) {
        program.frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    shoot("lobby");
    main.channel_browser->open();
    shoot("rooms_cards");
    program.click({960, 90});
    shoot("rooms_list");
    scene.root().clear();
    program.frame();
    services.reset();
}
