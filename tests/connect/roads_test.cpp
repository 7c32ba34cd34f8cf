// Whole ways through the game from a cold start, each by keys, pad, mouse or fingers alone: nothing here calls a
// screen.
#include "connect/other_player.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "support/by_input.h"
#include "support/game_server.h"

namespace {

struct Roads : ByInput {
    GameServer server;
    Roads() { first_start(); }

    void dial(const std::string& mode, int port) {
        choose("CONNECT");
        if (mode != "TetriNET") {   // the protocol of the first start
            choose("TetriNET");
            choose(mode);
        }
        write(*part<TextField>(), fmt("127.0.0.1:%d", port));
        choose("CONNECT");
        choose("PLAY AS PLAYER");
        ASSERT_TRUE(wait_for("PARTYLINE"));
    }
};

}

TEST_P(Roads, LeadToANativeServerAndBack) {
    dial("Zelvarin", server.port());
    EXPECT_EQ(server.nicks(), std::vector<std::string>{"Player"});
    choose("DISCONNECT");
    ASSERT_TRUE(wait_for("QUICK PLAY"));
    EXPECT_FALSE(Net->is_connected_to_server());
}

TEST_P(Roads, LeadToATetrinetServer) {
    dial("TetriNET", server.tetrinet_port());
    EXPECT_FALSE(Net->is_native());
}

TEST_P(Roads, LeadIntoARoundAndBackThereWhenTheLineBreaks) {
    for (const char* nick : {"Bob", "Cy"}) server.join(nick, "duel");
    dial("Zelvarin", server.port());
    if (GetParam() == By::keys) {   // the writing line has the focus
        type("/join #duel");
        press(Key::enter);
    } else choose("#duel");
    ASSERT_TRUE(wait_until([] { return Net->current_channel == "duel"; }));
    server.act("Bob", "startgame 1");
    ASSERT_TRUE(wait_until([] { return Game->playing; }));
    server.drop("Player");
    ASSERT_TRUE(wait_for("Connection lost"));
    push(Key::up, Pad::b);   // meant to turn a piece; it must not cancel the new connection
    advance_ms(1100);
    ASSERT_TRUE(wait_until([] { return Net->current_channel == "duel" && Net->round_runs; }));
    EXPECT_TRUE(wait_for("◂")) << "the others still play";
    server.act("Bob", "playerlost $");
    EXPECT_TRUE(wait_until([] { return says("PARTYLINE") && !says("◂ PARTYLINE"); }))
        << "who came late goes to the room";
}

TEST_P(Roads, LeadToAGameOfOnesOwnAndARoundThere) {
    choose("CONNECT");
    choose("HOST A GAME");
    choose("START HOSTING");
    ASSERT_TRUE(wait_for("START GAME"));
    OtherPlayer other(*this, main->host_game->port());
    choose("START GAME");
    EXPECT_TRUE(wait_until([] { return Game->playing; }));
    advance_ms(500);
    drop();
    EXPECT_TRUE(wait_until([] { return Game->pieces_dropped > 1; }, 60));
    EXPECT_TRUE(other.wait_until([] { return says("YOU WIN!"); }));
    other.leave();
    EXPECT_TRUE(wait_until([] { return Net->players.size() == 1; }));
    advance_ms(1500);   // until then, buttons ignore presses that may be meant for the round
    choose("BACK TO MENU");
    choose("DISCONNECT");
    EXPECT_TRUE(wait_for("QUICK PLAY"));
    EXPECT_FALSE(Net->is_connected_to_server());
}

TEST_P(Roads, LeadBackFromEveryMenu) {
    const struct {
        std::vector<std::string> way;
        std::string there;
    } roads[] = {{{"CONNECT"}, "Nickname"}, {{"CONNECT", "Find LAN"}, "RESCAN"},
        {{"CONNECT", "HOST A GAME"}, "GAME RULES"}, {{"REPLAYS"}, "REPLAYS"}, {{"SETTINGS"}, "Language"}};
    for (const auto& [way, there] : roads) {
        for (const std::string& step : way) choose(step);
        EXPECT_TRUE(says(there)) << way.back();
        for (int i = 0; i < 4 && (scene.modal() || !says("QUICK PLAY")); ++i) back();
        EXPECT_TRUE(says("QUICK PLAY") && !scene.modal()) << way.back();
    }
}

INSTANTIATE_TEST_SUITE_P(By, Roads, EVERY_WAY, name_of);
