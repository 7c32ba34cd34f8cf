// The solo modes: scores, goals, clocks and high scores.
#include "base/clock.h"
#include "core/settings.h"
#include "game_fixture.h"

class Modes : public GameTest {
protected:
    Modes() {
        Game->game_ended.connect(this, [this](bool won) { ended += won ? "won " : "lost "; });
    }

    void start(const std::string& mode) { Game->start_local_game({.bots = 3, .mode = mode}); }
    void clear(int rows) {   // with a stick at the right wall
        Game->field = board(Board(size_t(rows), "11111111111."));
        drop(6, 1, 10);
        frame();
    }
    void top_out() {
        Game->field = board(Board(22, "1..........."));
        Game->add_lines(1);
    }
    std::string ended;
};

TEST_F(Modes, ScoreOfEachClear) {
    struct {
        const char* mode;
        std::vector<int> rows, scores;
    } cases[] = {
        {"marathon", {1, 4, 2, 3}, {100, 900, 900 + 300 * 3, 1800 + 500 * 4}},   // by the level before the clear
        {"ultra", {1, 4, 2}, {100, 900, 900 + 300 * 2}},
        {"quick", {1, 2, 3, 4}, {0, 1, 3, 7}},
        {"map", {1, 4}, {1, 5}},
        {"tetris", {1, 2, 3}, {0, 0, 0}},
    };
    for (auto& [mode, rows, scores] : cases) {
        start(mode);
        EXPECT_TRUE(Game->playing && Game->bots.empty() && !Game->specials_in_play()) << mode;
        for (size_t i = 0; i < rows.size(); ++i) {
            clear(rows[i]);
            EXPECT_EQ(Game->score, scores[i]) << mode << ", clear " << i;
        }
    }
    EXPECT_EQ(ended, "");
}

TEST_F(Modes, ARaceEndsAtItsGoalWithTheTime) {
    int clears = 0;
    Game->lines_event.connect(this, [&] { ++clears; });
    const auto race = [&](const char* mode, int fours) {
        start(mode);
        advance_ms(12'000);
        for (int i = 0; i < fours; ++i) {
            EXPECT_TRUE(Game->in_game);
            clear(4);
        }
        EXPECT_FALSE(Game->in_game) << mode;
        EXPECT_EQ(Game->score, Game->end_time_ms - Game->start_time_ms) << mode;
        EXPECT_GE(Game->score, 12'000) << mode;
        EXPECT_TRUE(Game->challenge.ready()) << mode;
    };
    race("tetris", 1);
    race("7tetris", 7);
    race("sprint", 10);
    EXPECT_EQ(ended, "won won won ");
    EXPECT_EQ(clears, 6 + 9);   // the winning clear has no event of its own
    EXPECT_EQ(Game->level, 1);
}

TEST_F(Modes, TwoHundredPieces) {
    start("snsracer");
    EXPECT_FALSE(Game->srs);
    for (int i = 0; Game->in_game && i < 300; ++i) {
        EXPECT_GE(Game->active.type, 6);
        Game->field = {};
        Game->hard_drop();
        steps(2);
    }
    EXPECT_EQ(Game->pieces_dropped, 200);
    EXPECT_EQ(ended, "won ");
    EXPECT_GT(Game->score, 0);
}

// Fault: a race that tops out must not count as a very fast one.
TEST_F(Modes, WhatAToppedOutRunScores) {
    struct {
        const char* mode;
        int score;
    } cases[] = {{"sprint", 0}, {"tetris", 0}, {"snsracer", 0}, {"puresurvival", 5}, {"marathon", 800}, {"quick", 4}};
    for (auto [mode, score] : cases) {
        start(mode);
        if (score >= 4 && Game->solo_mode != "puresurvival") clear(4);
        advance_ms(5500);
        top_out();
        EXPECT_EQ(Game->score, score) << mode;
        EXPECT_EQ(Game->scores.qualifies(), score > 0) << mode;
        EXPECT_EQ(Game->challenge.ready(), score > 0) << mode;
    }
}

TEST_F(Modes, DeadlinesEndTheRun) {
    for (auto [mode, seconds] : {std::pair{"quick", 180}, {"ultra", 120}}) {
        start(mode);
        clear(4);
        EXPECT_EQ(
            Game->solo_timer_text().substr(std::string("⏱ ").size()), mode == std::string("quick") ? "2:59" : "1:59");
        const int score = Game->score;
        for (int i = 0; i < seconds && Game->in_game; ++i) {
            Game->field = {};
            advance_ms(1000);
        }
        EXPECT_FALSE(Game->in_game);
        EXPECT_NEAR(double(Game->end_time_ms - Game->start_time_ms), seconds * 1000.0, 20);
        EXPECT_EQ(Game->score, score);
    }
    EXPECT_EQ(ended, "won won ");
}

TEST_F(Modes, SurvivalRowsComeFasterAndFaster) {
    std::vector<int64_t> at;
    Game->garbage_added.connect(this, [&] { at.push_back(now_ms() - Game->start_time_ms); });
    start("puresurvival");
    Game->apply_special_local(20, 1);   // a shield is for attacks
    for (int i = 0; i < 200; ++i) {
        advance_ms(1000);
        Game->field = {};
        Game->active.row = 1;
    }
    ASSERT_GT(at.size(), 70u);
    EXPECT_NEAR(double(at[0]), 6000, 20);
    EXPECT_NEAR(double(at[1] - at[0]), 4430, 20);
    EXPECT_NEAR(double(at[2] - at[1]), 4360, 20);
    EXPECT_NEAR(double(at[70] - at[69]), 850, 20);
}

TEST_F(Modes, SurvivalClearsTakeRowsFromTheBottom) {
    start("puresurvival");
    Game->field = board({"2...........", "11111111111.", "11111111111.", "3..........3", "4..........4"});
    drop(6, 1, 10);   // clears two rows, and the lowest row goes with them
    EXPECT_EQ(rows_of(Game->field), (Board{"...........1", "2..........1", "3..........3"}));
}

TEST_F(Modes, ClockLines) {
    struct {
        const char *mode, *text;
    } cases[] = {
        {"sprint", "⏱ 1:23.4   0/40"},
        {"snsracer", "⏱ 1:23.4   1/200"},
        {"tetris", "⏱ 1:23.4"},
        {"map", "⏱ 1:23"},
        {"quick", "⏱ 1:36"},
        {"ultra", "⏱ 0:36"},
        {"marathon", ""},
        {"", ""},
    };
    for (auto [mode, text] : cases) {
        start(mode);
        Game->start_time_ms = now_ms() - 83'456;
        if (std::string_view(mode) == "quick" || std::string_view(mode) == "ultra") {
            Game->lesson.no_gravity = true;
            advance_ms(83'456);
        }
        EXPECT_EQ(Game->solo_timer_text(), text) << mode;
    }
}

TEST_F(Modes, HighScores) {
    Settings->mode_scores.set("marathon", List{500, Map{{"score", 400}}});   // as old versions wrote them
    start("marathon");
    Game->score = 450;
    EXPECT_TRUE(Game->scores.qualifies());
    Game->scores.record("  Ann ");
    const auto entry = [](const Value& value) { return value["name"].text() + " " + value["score"].text(); };
    ASSERT_EQ(Game->scores.all().size(), 3u);
    EXPECT_EQ(entry(Game->scores.all()[0]), "— 500");
    EXPECT_EQ(entry(Game->scores.all()[1]), "Ann 450");
    EXPECT_EQ(Settings->last_winlist_name, "Ann");

    start("sprint");
    for (Game->score = 60'000; Game->score < 70'000; Game->score += 1000) Game->scores.record("");
    EXPECT_EQ(entry(Game->scores.all()[0]), "Player 60000");
    EXPECT_FALSE(Game->scores.qualifies());
    Game->score = 69'000;   // as good as the last one
    EXPECT_FALSE(Game->scores.qualifies());
    Game->score = 59'000;
    EXPECT_TRUE(Game->scores.qualifies());
    Game->scores.record("Bo");
    EXPECT_EQ(Game->scores.all().size(), 10u);
    EXPECT_EQ(entry(Game->scores.all()[0]), "Bo 59000");
    EXPECT_EQ(entry(Game->scores.all()[9]), "Player 68000");

    Game->start_local_game();
    Game->score = 100;
    EXPECT_FALSE(Game->scores.qualifies());
    Game->scores.record("Nobody");
    EXPECT_EQ(Settings->last_winlist_name, "Bo");
}

TEST_F(Modes, AChallengeDealsTheSamePieces) {
    const auto pieces = [this](const char* mode) {
        start(mode);
        std::vector<int> out;
        for (int i = 0; i < 40; ++i) {
            out.push_back(Game->active.type * 4 + Game->active.rot);
            Game->field = {};
            Game->hard_drop();
            steps(2);
        }
        return out;
    };
    Settings->solo_rotation = "srs";
    for (const char* mode : {"marathon", "map"}) {
        Game->challenge.answer({});
        const auto first = pieces(mode);
        const int seed = Game->challenge.seed;
        const std::string map = Game->challenge.map();
        EXPECT_GT(seed, 0);
        EXPECT_TRUE(Game->srs);
        EXPECT_NE(pieces(mode), first);

        Game->challenge.answer({mode, seed, 100, true, "Ann", map});
        EXPECT_EQ(pieces(mode), first);
        EXPECT_EQ(Game->challenge.map(), map);
        Game->challenge.answer({mode, seed, 100, false, "Ann", map});
        start(mode);
        EXPECT_FALSE(Game->srs);
    }
    start("sprint");   // another mode's challenge has no say
    EXPECT_TRUE(Game->srs);
    EXPECT_NE(Game->challenge.seed, Game->challenge.answered().seed);
}
