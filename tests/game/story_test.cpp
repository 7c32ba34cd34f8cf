#include "game_fixture.h"

namespace {

struct Runner : MissionRunner {
    int swaps = 0, ticks = 0;
    bool squad = true;
    void begin(GameRules&) override {}
    void tick(GameRules&, int64_t) override { ++ticks; }
    void on_clear(GameRules&, int, const std::vector<int>&) override {}
    bool swap_front(int) override { return ++swaps > 0; }
    bool on_topout(GameRules&) override { return std::exchange(squad, false); }
    bool on_bot_out(GameRules&, BlockBot*) override { return false; }
};

struct StoryTest : GameTest {
    std::shared_ptr<Runner> runner = std::make_shared<Runner>();
    void start_mission(const char* type = "siege") {
        Game->mission.make = [this](const Map&, const std::vector<std::string>&) { return runner; };
        Game->mission.start({{"type", type}, {"villain", "vanta"}, {"cpu_level", 9}}, {});
    }
};

}

// Fault: a radio line that ended also ended the pause menu's hold.
TEST_F(StoryTest, TheClockStandsWhileAnybodyHoldsIt) {
    Game->mission.hold(1000, "launch");
    EXPECT_FALSE(Game->mission.held()) << "no game runs";
    start_mission();
    Game->mission.play_trick("mirror", 2000);
    Game->mission.hold(-1, "pause");
    Game->mission.hold(500, "radio");
    const int row = Game->active.row;
    advance_ms(3000);
    EXPECT_TRUE(Game->mission.held());
    EXPECT_EQ(Game->active.row, row);
    EXPECT_FALSE(Game->mission.swap());
    EXPECT_EQ(runner->swaps, 0);
    Game->mission.release("radio");
    EXPECT_TRUE(Game->mission.held());
    Game->mission.release("pause");
    EXPECT_FALSE(Game->mission.held());
    EXPECT_TRUE(Game->tricks.on("mirror")) << "tricks wait as well";
    EXPECT_TRUE(Game->mission.swap());
    advance_ms(100);
    EXPECT_EQ(Game->active.row, row) << "gravity goes on from where it stood";
    advance_ms(1000);
    EXPECT_EQ(Game->active.row, row + 1);
}

TEST_F(StoryTest, TheNextOfTheSquadTakesOver) {
    start_mission();
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(Game->dead);
        Game->field.fill(GameRules::CONCRETE);
        Game->active = {};
        steps(2);
    }
    EXPECT_TRUE(Game->dead) << "nobody is left";
}

TEST_F(StoryTest, AShowdownNamesItsVillain) {
    start_mission("showdown");
    ASSERT_EQ(Game->bots.size(), 1u);
    EXPECT_EQ(Game->bots[0]->difficulty, 5);
    EXPECT_EQ(Net->players.at(2).nick, "VANTA");
    Game->mission.finish(false);
    EXPECT_FALSE(Game->in_game);
}

TEST_F(StoryTest, TheJourneyGoesFromMapToMap) {
    std::vector<std::string> maps;
    std::vector<int> seconds;
    Game->journey.advanced.connect(this, [&](int, const std::string& map, const std::string&, int needed) {
        maps.push_back(map);
        seconds.push_back(needed);
    });
    Game->start_local_game({.mode = "journey"});
    ASSERT_EQ(maps.size(), 1u);
    const auto wait = [this](int ms) {   // with an empty well, so that the player lives on
        for (int t = 0; t < ms; t += 500) {
            if (!Game->journey.frozen()) Game->field = {};
            Game->active = {};
            advance_ms(500);
        }
    };
    wait(10'000);
    ASSERT_EQ(maps.size(), 2u);
    EXPECT_TRUE(Game->journey.frozen());
    EXPECT_EQ(Game->score, 10);
    Game->journey.enter_stage();
    wait(4500 + 7000);
    EXPECT_FALSE(Game->journey.frozen());
    EXPECT_EQ(Game->score, 17);
    EXPECT_EQ(seconds, (std::vector<int>{10, 20}));
    EXPECT_NE(maps[0], maps[1]);
    wait(13'000);
    EXPECT_EQ(maps.size(), 3u);
    EXPECT_EQ(Game->score, 10 + 20);

    const auto early = Game->journey.window(2, 7), late = Game->journey.window(60, 7);
    EXPECT_EQ(early.cur_index, 1);
    EXPECT_EQ(early.first_stage, 1);
    EXPECT_EQ(late.first_stage, 56);
    EXPECT_EQ(late.cur_index, 4);
    EXPECT_EQ(late.points.size(), 7u);
}
