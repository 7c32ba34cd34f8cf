#include "app/play_screen.h"
#include "app/services.h"
#include "base/log.h"
#include "core/settings.h"
#include "game/game.h"
#include "platform/headless.h"
#include "platform/system.h"
#include <gtest/gtest.h>
#include <thread>

namespace {

struct PlayTest : testing::Test, Headless {
    struct Ear : Owner {} ear;
    Services services;
    int warnings = log_warnings();

    ~PlayTest() override {
        scene.root().clear();
        frame();
        EXPECT_EQ(log_warnings(), warnings);
    }
    PlayScreen& open(PlayOptions options) { return scene.root().add<PlayScreen>(std::move(options)); }
};

int filled(const Field& field) {
    return int(std::count_if(field.begin(), field.end(), [](int value) { return value != 0; }));
}

// Colours of the picture that are bright and saturated: blocks.
int block_pixels(const Pixels& picture, Rect part) {
    int count = 0;
    for (int y = int(part.y); y < int(part.bottom()); ++y)
        for (int x = int(part.x); x < int(part.right()); ++x) {
            const Hsv color = picture.at(x, y).hsv();
            count += color.saturation > 0.5f && color.value > 0.7f;
        }
    return count;
}

}

TEST_F(PlayTest, ARoundByKeysShowsLockedPieces) {
    Game->round_seed = 11;
    open({.cpu_players = 0, .specials = false});
    frame();
    ASSERT_TRUE(Game->playing);
    for (int piece = 0; piece < 6; ++piece) {
        for (int step = 0; step < 5; ++step) press(piece % 2 ? "move_left" : "move_right");
        press("hard_drop");
        advance_ms(1200);
    }
    EXPECT_EQ(filled(Game->field), 24);
    EXPECT_GT(block_pixels(picture(), {20, 430, 360, 370}), 24 * 300);

    for (int drops = 0; Game->in_game && drops < 40; ++drops) {   // up to the top
        press("hard_drop");
        advance_ms(1200);
    }
    EXPECT_FALSE(Game->in_game);
    advance_ms(7000);
    EXPECT_TRUE(Game->playing) << "the next round begins by itself";
}

TEST_F(PlayTest, SpecialBlocksAgainstFiveCpuPlayers) {
    resize({320, 215});                            // the rules count here, not the picture
    Game->round_seed = 3;
    open({});
    int rounds = 0;
    Game->game_ended.connect(&ear, [&rounds] { ++rounds; });
    for (int second = 0; rounds < 2 && second < 1200; ++second) {
        if (Game->playing) press(second % 2 ? "hard_drop" : "special_fire");
        advance_ms(1000);
    }
    EXPECT_EQ(rounds, 2);
}

// The other game is a program of its own, since a program has one game.
TEST_F(PlayTest, TwoGamesPlayOverTheBuiltInHost) {
    resize({320, 215});
    auto& screen = open({.host = true, .port = 0});
    Process other;
    const std::string folder = program_path().substr(0, program_path().rfind('/'));
    ASSERT_TRUE(other.start({folder + "/headless_player", fmt("--join=127.0.0.1:%d", screen.port())}));

    int won = 0, seen = 0;
    Game->game_ended.connect(&ear, [&won](bool we_won) { won += we_won; });
    for (int frames = 0; won == 0 && frames < 30'000; ++frames) {
        frame();
        for (const auto& [seat, field] : Game->opp_fields) seen = std::max(seen, filled(field));
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    EXPECT_EQ(won, 1) << "the other player drops every piece in the middle";
    EXPECT_GT(seen, 20) << "and we watch it";
    other.stop();
}
