// Missions by their rules alone. Times are given by the test; what a mission draws at random follows from its seed.
#include "game/episode.h"
#include "game/runner.h"
#include "game_fixture.h"

namespace {

using Kind = MissionEvent::Kind;

struct RunnerTest : GameTest {
    std::shared_ptr<Runner> runner;

    void start(std::string_view id, std::vector<std::string> squad = {"marshal", "blastcap", "longsight"},
        int difficulty = 1, uint64_t seed = 1) {
        Game->mission.make = [this, seed](const Map& mission, const std::vector<std::string>& members) {
            return runner = std::make_shared<Runner>(mission, members, Random(seed));
        };
        Game->mission.start(Episode::finished(Episode::find_mission(id), difficulty), std::move(squad));
        runner->events.clear();
    }
    std::vector<Kind> clear(int rows) {   // the events that follow, without the radio's
        runner->events.clear();
        runner->on_clear(*Game, rows, {});
        return told();
    }
    std::vector<Kind> told() {
        std::vector<Kind> kinds;
        for (const MissionEvent& event : runner->events)
            if (event.kind != Kind::radio) kinds.push_back(event.kind);
        runner->events.clear();
        return kinds;
    }
    bool wait_for(Kind kind, int most_ms = 60'000) {   // with an empty well
        for (int ms = 0; ms < most_ms && !runner->done; ms += 50) {
            Game->field = {};
            advance_ms(50);
            const auto kinds = told();
            if (std::find(kinds.begin(), kinds.end(), kind) != kinds.end()) return true;
        }
        return false;
    }
    void top_out() {
        Game->field.fill(GameRules::CONCRETE);
        Game->active = {};
        steps(2);
    }
};

}

TEST_F(RunnerTest, DifficultyChangesRulesAndTextsAlike) {
    struct {
        int time, bonus, armor_1, armor_2;
    } cases[] = {{264, 80, 17, 11}, {165, 50, 24, 16}, {112, 34, 31, 21}, {86, 26, 34, 22}};
    for (int difficulty = 0; difficulty < 4; ++difficulty) {
        const auto& [time, bonus, armor_1, armor_2] = cases[difficulty];
        const Map walk = Episode::finished(Episode::find_mission("e1m2"), difficulty),
                  duel = Episode::finished(Episode::find_mission("e1m3"), difficulty);
        EXPECT_EQ(walk["time_s"].integer(), time);
        EXPECT_EQ(walk["bonus"].list()[1].integer(), bonus);
        EXPECT_NE(walk["bonus_text"].text().find(std::to_string(bonus)), std::string::npos)
            << walk["bonus_text"].text();
        EXPECT_EQ(duel["boss_hp"], Value(List{armor_1, armor_2}));
    }
    EXPECT_EQ(Episode::finished(Episode::find_mission("e5m1"), 3)["aim_ms"].integer(), 1200)
        << "what a mission doesn't state isn't scaled";
}

// Fault: a misspelt key gave a mission the default in silence.
TEST_F(RunnerTest, TheDataHasNoStrangers) {
    int missions = 0;
    for (int episode = 0; episode < Episode::count(); ++episode)
        for (const Value& mission : Episode::episode(episode)["missions"].list()) {
            ++missions;
            for (const auto& [key, value] : mission.map())
                EXPECT_TRUE(MissionKey::exists(key)) << mission["id"].text() << ": " << key;
            for (const Value& line : mission["radio"].list())
                EXPECT_TRUE(line.list()[0].text() == "@point" || Episode::person(line.list()[0].text()).size() > 0)
                    << mission["id"].text();
        }
    EXPECT_EQ(missions, 15);
}

TEST_F(RunnerTest, AFirefightGoesWaveByWave) {
    start("e1m1");
    EXPECT_EQ(clear(2), (std::vector{Kind::squad_fire, Kind::hit}));
    EXPECT_EQ(clear(3), (std::vector{Kind::squad_fire, Kind::hit, Kind::enemy_down}));
    EXPECT_EQ(clear(3), (std::vector{Kind::squad_fire, Kind::hit, Kind::enemy_down, Kind::wave}));
    for (int i = 0; i < 7; ++i) {
        EXPECT_FALSE(runner->done) << i;
        clear(3);
    }
    EXPECT_TRUE(runner->won);
    EXPECT_EQ(runner->why, "cleared");
    EXPECT_EQ(runner->stars, 3);
    EXPECT_FALSE(Game->in_game);
    EXPECT_EQ(clear(4), std::vector<Kind>());
}

TEST_F(RunnerTest, TheShieldStopsTheFirstShotOfAWave) {
    start("e1m1");
    ASSERT_TRUE(wait_for(Kind::enemy_fire));
    EXPECT_EQ(runner->rows_in, 0);
    ASSERT_TRUE(wait_for(Kind::enemy_fire));
    EXPECT_EQ(runner->rows_in, 1);
    EXPECT_EQ(std::count(Game->garbage.end() - GameRules::W, Game->garbage.end(), 101), GameRules::W - 1)
        << "marked as the first episode's, all but its hole";
}

TEST_F(RunnerTest, TheSquadTakesTurns) {
    start("e1m1");
    EXPECT_TRUE(Game->mission.swap());
    EXPECT_FALSE(Game->mission.swap()) << "it takes a while";
    EXPECT_EQ(runner->front_id(), "blastcap");
    top_out();
    EXPECT_EQ(runner->front_id(), "marshal") << "the first who stands, not the next";
    EXPECT_EQ(clear(4), (std::vector{Kind::signature, Kind::revive, Kind::hit, Kind::hit}));
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(runner->done, i == 3);
        top_out();
    }
    EXPECT_EQ(runner->why, "wiped");
    EXPECT_TRUE(Game->dead);
}

TEST_F(RunnerTest, TwoQuadsOfTwoMembersAreATeamUp) {
    for (const int ms : {7900, 8100}) {
        start("e2m2", {"anchor", "stitch", "wavelength"});
        clear(4);
        Game->mission.swap();
        for (int t = 0; t < ms; t += 100) Game->field = {}, advance_ms(100);
        clear(4);
        EXPECT_EQ(runner->teamups, ms < 8000) << ms;
    }
}

TEST_F(RunnerTest, WhoIsPinnedShootsBackFirst) {
    start("e1m2", {"longsight", "marshal", "blastcap"});
    EXPECT_EQ(clear(2), std::vector{Kind::advance});
    ASSERT_TRUE(wait_for(Kind::pinned));
    EXPECT_EQ(clear(3), (std::vector{Kind::squad_fire, Kind::unpinned}));
    EXPECT_EQ(runner->progress, 2);
    runner->pinned = true;
    clear(4);
    EXPECT_EQ(runner->progress, 7);
    EXPECT_FALSE(runner->pinned);
}

// Fault: after a silence all snipers shot at once, without a sign before it.
TEST_F(RunnerTest, SnipersAimAnewAfterASilence) {
    for (const char* who : {"longsight", "wavelength"}) {
        start("e1m2", {who});
        ASSERT_TRUE(wait_for(Kind::enemy_aim));
        clear(4);   // silences them for 15 s
        const double silent_until = runner->clock + 15;
        ASSERT_TRUE(wait_for(Kind::enemy_aim));
        EXPECT_NEAR(runner->clock, silent_until, 0.2) << who;
        ASSERT_TRUE(wait_for(Kind::enemy_fire));
        EXPECT_NEAR(runner->clock, silent_until + 2.5, 0.2) << who;
        EXPECT_FALSE(wait_for(Kind::enemy_fire, 1500)) << who << ": one after the other";
    }
}

TEST_F(RunnerTest, AClearDuringAPingIsHeard) {
    start("e2m1", {"anchor", "stitch", "wavelength"});
    clear(3);
    ASSERT_TRUE(wait_for(Kind::sonar_ping));
    EXPECT_EQ(clear(1), (std::vector{Kind::detected, Kind::knocked_back, Kind::advance, Kind::torpedo}));
    EXPECT_EQ(runner->progress, 1);
    runner->front = 2;
    EXPECT_EQ(clear(4), (std::vector{Kind::signature, Kind::jammed, Kind::sonar_clear, Kind::advance}))
        << "silence on every channel";
    EXPECT_EQ(runner->alarms, 1);
}

TEST_F(RunnerTest, AMineCostsAStep) {
    struct {
        const char* who;
        int rows, closed;
    } cases[] = {{"updraft", 1, 0}, {"updraft", 2, 1}, {"blastcap", 2, 2}, {"anchor", 2, 2}, {"longsight", 4, 8}};
    for (const auto& [who, rows, closed] : cases) {
        start("e4m1", {who});
        runner->mines = {{1, 0, 99}};
        clear(rows);
        EXPECT_EQ(runner->cfg["gap"].integer() - runner->gap, closed) << who << ' ' << rows;
        EXPECT_TRUE(runner->mines.empty());
    }
}

TEST_F(RunnerTest, DoublesPlantAndSinglesShoot) {
    struct {
        const char* who;
        int rows, charges;
    } cases[] = {{"anchor", 1, 0}, {"anchor", 2, 1}, {"anchor", 3, 1}, {"anchor", 4, 2}, {"blastcap", 4, 3}};
    for (const auto& [who, rows, charges] : cases) {
        start("e4m2", {who});
        clear(rows);
        EXPECT_EQ(runner->charges, charges) << who << ' ' << rows;
        EXPECT_EQ(runner->enemies[0].alive, rows > 1 && !(rows == 4)) << who << ' ' << rows;
    }
}

TEST_F(RunnerTest, TheLineHoldsUntilTheTimeIsUp) {
    start("e5m1", {"anchor", "marshal", "longsight"});
    ASSERT_TRUE(wait_for(Kind::breach));
    EXPECT_EQ(runner->rows_in, 2);
    runner->time_left = 0.01;
    ASSERT_TRUE(wait_for(Kind::finish));
    EXPECT_EQ(runner->why, "held");
    start("e5m1", {"anchor", "marshal", "longsight"});
    while (wait_for(Kind::breach, 120'000)) {}
    EXPECT_EQ(runner->why, "overrun");
}

TEST_F(RunnerTest, AnyClearShootsARocketDown) {
    start("e3m1", {"marshal"});
    ASSERT_TRUE(wait_for(Kind::rocket));
    EXPECT_EQ(clear(1).front(), Kind::rocket_down);
    EXPECT_EQ(runner->escaped, 1);
    advance_ms(1000);
    EXPECT_EQ(runner->rows_in, 0);
}

TEST_F(RunnerTest, AVillainComesBackOnce) {
    start("e4m3", {"blastcap", "anchor", "updraft"});
    runner->ice_until = runner->clock + 5;
    EXPECT_EQ(clear(3), (std::vector{Kind::squad_fire, Kind::ice_block}));
    EXPECT_EQ(runner->armor, 24);
    EXPECT_EQ(clear(4), (std::vector{Kind::signature, Kind::squad_fire, Kind::ice_shatter, Kind::hit}));
    EXPECT_EQ(runner->armor, 18);
    const double pace = Game->bots[0]->drop_interval;
    runner->armor = 1;
    EXPECT_EQ(clear(1), (std::vector{Kind::squad_fire, Kind::hit, Kind::phase2, Kind::patch}));
    EXPECT_EQ(runner->armor, 17);
    EXPECT_LT(Game->bots[0]->drop_interval, pace);
    EXPECT_TRUE(Game->bots[0]->alive);
    runner->armor = 1;
    clear(1);
    EXPECT_EQ(runner->why, "defeated");
    EXPECT_FALSE(Game->in_game);
    EXPECT_TRUE(Game->opp_fields.contains(2));   // his well stays to be seen
}

// A CPU player steers; and whatever a player does, no mission is left without an end.
TEST_F(RunnerTest, EveryMissionComesToAnEnd) {
    std::set<std::string> reasons;
    for (int episode = 0; episode < Episode::count(); ++episode)
        for (int number = 0; number < 3; ++number) {
            const std::string id = Episode::episode(episode)["missions"].list()[size_t(number)]["id"].text();
            Game->round_seed = 3;
            start(id, Episode::squad_of(episode, number));
            Game->autopilot.take_over();
            for (int s = 0; s < 600 && !runner->done; ++s) advance_ms(1000), runner->events.clear();
            EXPECT_TRUE(runner->done) << id;
            EXPECT_FALSE(Game->in_game) << id;
            reasons.insert(runner->why);

            Game->autopilot.on = false;
            start(id, Episode::squad_of(episode, number), 3, 9);
            Random random(uint64_t(episode * 3 + number));
            for (int i = 0; i < 3000 && !runner->done; ++i) {
                const int what = random.range(0, 20);
                if (what == 0) top_out();
                else if (what == 1) Game->mission.swap(random.range(0, 1) ? 1 : -1);
                else if (what < 6) clear(random.range(1, 4));
                else advance_ms(random.range(1, 400));
            }
            EXPECT_TRUE(runner->done) << id;
            EXPECT_EQ(runner->stars > 0, runner->won) << id;
        }
    EXPECT_GE(reasons.size(), 3u);
}
