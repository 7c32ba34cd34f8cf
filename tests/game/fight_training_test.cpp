#include "core/settings.h"
#include "game/fight_training.h"
#include "game/block_bot.h"
#include "game/fighters.h"
#include "game_fixture.h"

namespace {

struct FightTrainingTest : GameTest {
    std::unique_ptr<FightTraining> match;
    std::string log;

    FightTrainingTest() {
        Net->vs_event.connect(
            this, [this](const std::string& kind, int seat, int amount) { log += kind + fmt("%d-%d ", seat, amount); });
        Net->vs_round_over.connect(this, [this](int round, int winner) { log += fmt("round%d:%d ", round, winner); });
        Net->vs_match_over.connect(this, [this](int winner) { log += fmt("match:%d ", winner); });
    }
    void begin(FightTraining::Choices choices) {
        choices.fighter = "anvil";
        match = std::make_unique<FightTraining>(choices);
        match->begin();
        Game->lesson.no_gravity = true;
    }
    static int health(int seat) { return Net->vs_hp.at(seat); }
};

}

TEST_F(FightTrainingTest, Damage) {
    begin({.endless = false});
    for (int i = 0; i < 4; ++i) match->player_sent(2);
    EXPECT_EQ(log, "chip2-4 chip2-6 chip2-7 chip2-8 ");
    EXPECT_EQ(health(2), 75);
    match->on_knockdown(1);
    EXPECT_EQ(health(1), 60);
    match->player_sent(1);
    EXPECT_EQ(health(2), 73) << "the row of hits began anew";
    match->on_taunt(1);
    EXPECT_EQ(health(1), 65);
    match->on_super(1);
    match->on_super(1);
    EXPECT_EQ(health(2), 73 - 20 - 2) << "the second super came too soon";
}

TEST_F(FightTrainingTest, GarbageThatTopsOutCountsAsAKnockdownFirst) {
    begin({.endless = false});
    for (int i = 0; i < 5; ++i) match->player_sent(4);
    EXPECT_EQ(log, "chip2-8 chip2-10 chip2-11 chip2-12 chip2-12 ");
    log.clear();
    match->player_sent(4);
    EXPECT_EQ(log, "kd2-44 chip2-12 round1:1 ");
    EXPECT_EQ(Game->bot_for_slot(2)->height(), 0);
}

TEST_F(FightTrainingTest, ARiposteThrowsRowsBack) {
    if (!Fighters::skin("bulwark")) GTEST_SKIP() << "the browser's game has no fighters";
    begin({.endless = false, .cpu_fighter = "bulwark"});
    Net->vs_meters[2] = 1;   // it waits for the next round
    for (int i = 0; i < 3; ++i) match->on_knockdown(1);
    advance_ms(4100 + 1600);
    EXPECT_EQ(Net->vs_meters[2], 0);
    log.clear();
    match->player_sent(2);
    EXPECT_EQ(log, "chip1-6 ") << "they hurt the sender";
    EXPECT_EQ(Game->bot_for_slot(2)->height(), 0);
    advance_ms(10'100);
    match->player_sent(2);
    EXPECT_EQ(Game->bot_for_slot(2)->height(), 2) << "it has run out";
}

TEST_F(FightTrainingTest, TwoRoundsWinTheMatch) {
    begin({.endless = false});
    Game->field = board({"2.2.2.2.2.2."});
    for (int i = 0; i < 3; ++i) match->on_knockdown(1);
    EXPECT_EQ(log, "kd1-40 kd1-42 kd1-43 round1:2 ");
    EXPECT_FALSE(Game->playing);
    match->on_knockdown(1);
    match->player_sent(4);
    advance_ms(2000);
    Game->set_paused(true);
    advance_ms(60'000);
    Game->set_paused(false);
    advance_ms(1900);
    EXPECT_FALSE(Game->playing) << "a pause shortens no break";
    advance_ms(200);
    EXPECT_TRUE(Game->playing);
    EXPECT_EQ(Net->vs_round, 2);
    EXPECT_EQ(health(1), 100);
    log.clear();
    for (int i = 0; i < 3; ++i) match->on_knockdown(1);
    EXPECT_EQ(log, "kd1-40 kd1-42 kd1-43 match:2 ");
    EXPECT_FALSE(Game->in_game);
}

TEST_F(FightTrainingTest, EndlessMatchesRefillHealth) {
    begin({});
    for (int i = 0; i < 3; ++i) match->on_knockdown(1);
    EXPECT_EQ(health(1), 100);
    EXPECT_EQ(Net->vs_round, 1);
    EXPECT_TRUE(Game->playing);
}

TEST_F(FightTrainingTest, ItLeavesNothingBehind) {
    Settings->bot_difficulty = 2;
    begin({.cpu = FightTraining::fights, .skill = {5, 5}});
    EXPECT_EQ(Game->bots.at(0)->difficulty, 5);
    advance_ms(5000);
    Game->abort_game();
    match.reset();
    EXPECT_FALSE(Net->versus_mode);
    EXPECT_FALSE(Game->local_vs);
    EXPECT_FALSE(Net->local_vs);
    EXPECT_TRUE(Net->shows_server_table());
    EXPECT_EQ(Settings->bot_difficulty, 2);
}
