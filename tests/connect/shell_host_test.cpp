// A game of one's own from the arcade shell. The other player is a program of its own.
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "support/shell_fixture.h"
#include "ui/connect/host_game.h"

TEST_F(ShellTest, TwoPlayOverAGameOfOnesOwn) {
    ASSERT_EQ(main->host_game->start(0), "");
    ASSERT_TRUE(wait_until([this] { return main->shell->shows("lobby") && Net->our_slot > 0; }));
    Process other;
    const std::string folder = program_path().substr(0, program_path().rfind('/'));
    ASSERT_TRUE(other.start({folder + "/headless_player", fmt("--join=127.0.0.1:%d", main->host_game->port())}));
    ASSERT_TRUE(wait_until([] { return Net->players.size() == 2; }, 30'000));
    frame();
    frame();
    auto* const block = dynamic_cast<Button*>(named("ready"));
    ASSERT_TRUE(block);
    for (int presses = 0; presses < 3 && !Game->playing; ++presses) {   // ready first, where that is asked for
        click(*block);
        wait_until([] { return Game->playing; }, 300);
    }
    ASSERT_TRUE(Game->playing) << block->text();
    EXPECT_TRUE(wait_until([this] { return !main->round->in_progress; }, 30'000)) << "the other player drops every piece in the middle";
    EXPECT_TRUE(main->round->last_won);
}
