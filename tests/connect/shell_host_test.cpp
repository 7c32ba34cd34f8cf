// A game of one's own from the arcade shell, by input alone.
#include "connect/other_player.h"
#include "game/game.h"
#include "net/net.h"
#include "support/by_input.h"

struct ShellHost : ByInput {
    ShellHost() {
        shell = true;
        first_start();
    }
};
INSTANTIATE_TEST_SUITE_P(By, ShellHost, EVERY_WAY, name_of);

TEST_P(ShellHost, TwoPlayOverAGameOfOnesOwnTwice) {
    choose("line");
    choose("HOST A GAME");
    choose("START HOSTING");
    ASSERT_TRUE(wait_for("Others on your network can join at"));
    OtherPlayer other(*this, main->host_game->port());
    choose("START GAME");
    for (const bool again : {true, false}) {
        ASSERT_TRUE(wait_until([] { return Game->playing; }));
        advance_ms(500);
        drop();
        ASSERT_TRUE(other.wait_until([] { return says("VICTORY"); }));
        advance_ms(1500);   // until then, buttons ignore presses that may be meant for the round
        choose(again ? "PLAY AGAIN" : "back to lobby");
    }
    EXPECT_TRUE(says("Player's game"));
    choose("player");
    choose("Disconnect");
    choose("DISCONNECT");   // the game ends for the guest, too
    EXPECT_TRUE(wait_for("QUICK MATCH"));
    EXPECT_FALSE(Net->is_connected_to_server());
}
