// The whole game on a scripted server, as Ann.
#pragma once
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "support/game_server.h"
#include "support/main_screen_fixture.h"
#include "ui/connect/connection.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/lobby/lobby.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"

struct OnlineTest : MainScreenTest {
    OnlineTest() {
        resize({640, 430});   // the test looks at what happens, not at the picture
        open();
        while (main->popups->back()) frame();   // closes what opens at a first start
        Settings->nick = "Ann";
    }
    void log_in() {
        main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(wait_until([this] { return in_room(); }));
    }
    void enter(const std::string& room) {
        Net->join_channel(room);
        ASSERT_TRUE(wait_until([&room] { return Net->current_channel == room; }));
    }
    void start_round() {
        Net->send_startgame(true);
        ASSERT_TRUE(wait_until([this] { return main->round->in_progress; }));
    }
    void play_to_the_top() {
        for (int drops = 0; !Game->dead && drops < 80; ++drops) {
            press("hard_drop");
            advance_ms(100);
        }
        ASSERT_TRUE(Game->dead);
    }
    std::string sent() {   // all that the server got from us since the last call
        std::string all;
        for (const std::string& line : server.take_lines("Ann")) all += line + "\n";
        return all;
    }
    bool sends(std::string_view words) {
        std::string all;
        return wait_until([&] { return (all += sent()).find(words) != all.npos; }, 300);
    }
    bool in_room() const { return main->lobby->showing(); }
    bool on_game_screen() const { return main->game_view->showing(); }
    bool at_front() const { return !in_room() && !on_game_screen(); }

    GameServer server;
};
