// The player's own break: the round stands still, with all that it times.
#include "game_fixture.h"

class Pause : public GameTest {
protected:
    void take_break(int ms) {
        Game->set_paused(true);
        advance_ms(ms);
        Game->set_paused(false);
    }
};

// Fault: a break ended the special that had just hit the player.
TEST_F(Pause, WhatHasHitUsWaits) {
    Game->start_local_game({.bots = 1});
    Game->receive_special(18, 2);   // the shield would have stopped it
    Game->apply_special_local(20, 1);
    advance_ms(1000);
    const double dark = Game->lasting.blackout_left(), shielded = Game->lasting.shield_left();
    ASSERT_GT(dark, 0);
    take_break(20'000);
    frame();
    EXPECT_NEAR(Game->lasting.blackout_left(), dark, 0.1);
    EXPECT_NEAR(Game->lasting.shield_left(), shielded, 0.1);
    EXPECT_EQ(Game->targets.attacker, 2) << "revenge";
    advance_ms(8000);
    EXPECT_FALSE(Game->lasting.blackout());
    EXPECT_EQ(Game->targets.attacker, 0);
}

// Fault: the clocks of timed runs went on.
TEST_F(Pause, ATimedRunWaits) {
    Game->start_local_game({.mode = "ultra"});
    Game->lesson.no_gravity = true;
    advance_ms(20'000);
    const std::string clock = Game->solo_timer_text();
    const double pace = Game->ppm();
    for (int i = 0; i < 3; ++i) take_break(100'000);
    EXPECT_TRUE(Game->in_game);
    EXPECT_EQ(Game->solo_timer_text(), clock);
    EXPECT_DOUBLE_EQ(Game->ppm(), pace);
    advance_ms(99'000);
    EXPECT_TRUE(Game->in_game);
    advance_ms(2000);
    EXPECT_FALSE(Game->in_game);
    EXPECT_NEAR(double(Game->end_time_ms - Game->start_time_ms), 120'000, 50);
}

TEST_F(Pause, AMachineThatSleptStopsOnlyRoundsAtHome) {
    const auto sleep = [this] {
        const int64_t before = Game->clock_ms();
        set_frame_ms(60'000);
        frame();
        return Game->clock_ms() - before;
    };
    Game->start_local_game();
    EXPECT_LT(sleep(), 100);
    start_room();
    EXPECT_GE(sleep(), 60'000) << "the others played on";
}

// Fault: a break between two rounds put the start of the next one into the future.
TEST_F(Pause, BetweenRoundsThereIsNothingToPause) {
    Game->start_local_game();
    Game->set_paused(true);
    Game->end_game(false);
    EXPECT_FALSE(Game->paused);
    Game->set_paused(true);
    advance_ms(5000);
    Game->start_local_game();
    Game->set_paused(false);
    advance_ms(1000);
    EXPECT_NEAR(double(Game->clock_ms() - Game->start_time_ms), 1000, 1);
}
