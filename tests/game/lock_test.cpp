// Gravity, controls, lock and line clears.
#include "game_fixture.h"

class Play : public GameTest {
protected:
    Play() {
        Game->start_local_game({.specials = false});
        Game->field = {};
        Game->piece_locked.connect(this, [this] { ++locks; });
        Game->lines_event.connect(
            this, [this](int count, const std::vector<int>& rows) { cleared_count = count, cleared = rows; });
        Game->attack_made.connect(this, [this](int, int code) { sent -= code; });
        Game->clear_notice.connect(this, [this](const std::string&, const std::string& kind, int strength) {
            notices.push_back(kind + std::to_string(strength));
        });
    }
    void clear_rows(int count) {   // an I upright in column 12
        Game->field = board(Board(size_t(count), "11111111111."));
        if (count < 4) Game->field[0 + 12 * 10] = 3;   // something stays
        drop(6, 1, 10);
    }
    int locks = 0, cleared_count = 0, sent = 0;
    std::vector<int> cleared;
    std::vector<std::string> notices;
};

TEST_F(Play, APieceFallsEvery990MsAndLocksOnTheSecondRowAtRest) {
    put(7, 0, 5, 20);
    advance_ms(1980);
    EXPECT_EQ(Game->active.row, 21);
    EXPECT_EQ(locks, 0);
    advance_ms(1000);
    EXPECT_EQ(locks, 1);
    advance_ms(20);
    EXPECT_NE(Game->active.type, 0);   // offline the next piece comes at once
}

TEST_F(Play, LevelsSetTheSpeed) {
    struct {
        int level, ms;
    } cases[] = {{-3, 1000}, {1, 990}, {10, 900}, {50, 500}, {71, 290}, {97, 30}, {99, 10}, {100, 1}, {4000, 1}};
    for (auto [level, ms] : cases) {
        start_room({{"start_level", level}});
        EXPECT_EQ(Game->grav_interval_ms, ms) << level;
    }
}

TEST_F(Play, AtFullSpeedEightRowsFallInAStep) {
    start_room({{"start_level", 100}});
    steps(1);
    Game->field = {};
    put(7);
    const int from = Game->active.row;
    steps(1);
    EXPECT_NEAR(Game->active.row - from, 8, 1);
}

TEST_F(Play, APauseLeavesThePieceWhereItWas) {
    put(7, 0, 5, 5);
    advance_ms(500);
    const int row = Game->active.row;
    const float progress = Game->fall_progress();
    Game->set_paused(true);
    advance_ms(10'000);
    EXPECT_EQ(Game->active.row, row);
    EXPECT_NEAR(Game->fall_progress(), progress, 0.04);
    EXPECT_FALSE(Game->move(1));
    Game->set_paused(false);
    frame();
    EXPECT_EQ(Game->active.row, row);
    EXPECT_NEAR(Game->fall_progress(), progress, 0.04);
}

TEST_F(Play, SoftDropArmsAndThenLocks) {
    std::vector<std::pair<int, int>> blocked;
    Game->move_blocked.connect(this, [&](int dx, int dy) { blocked.push_back({dx, dy}); });
    put(7, 0, 5, 20);
    Game->soft_drop();
    EXPECT_EQ(Game->active.row, 21);
    for (int i = 0; i < 5; ++i) Game->soft_drop(false);   // a finger never locks
    EXPECT_EQ(locks, 0);
    EXPECT_EQ(blocked.size(), 5u);
    Game->soft_drop();
    EXPECT_EQ(locks, 1);

    put(7, 0, 1, 5);   // its cells stand in columns 2 and 3
    blocked.clear();
    Game->slam(1);
    EXPECT_EQ(Game->active.col, 10);
    EXPECT_EQ(blocked, (std::vector<std::pair<int, int>>{{1, 0}}));
}

TEST_F(Play, HardDropTellsWhereThePieceLanded) {
    int distance = 0, drops = 0;
    FieldCells landed;
    Game->hard_dropped.connect(
        this, [&](const FieldCells& cells, int rows) { landed = cells, distance = rows, ++drops; });
    const int moves = Game->moves_made;
    put(6, 0, 5, 1);
    Game->hard_drop();
    EXPECT_EQ(distance, 21);
    EXPECT_EQ(landed, (FieldCells{{5, 22, 1}, {6, 22, 1}, {7, 22, 1}, {8, 22, 1}}));
    put(6, 0, 1, 22);
    Game->hard_drop();   // rests already
    EXPECT_EQ(drops, 1);
    EXPECT_EQ(locks, 2);
    EXPECT_EQ(Game->moves_made, moves + 2);
}

TEST_F(Play, HoldActsOncePerPiece) {
    Game->next_types = {1, 2, 3};
    put(6, 1, 5, 4);
    const int dropped = Game->pieces_dropped;
    Game->hold();
    EXPECT_EQ(Game->held_type, 6);
    EXPECT_EQ(Game->active.type, 1);
    EXPECT_EQ(Game->pieces_dropped, dropped + 1);
    Game->hold();
    EXPECT_EQ(Game->held_type, 6);

    drop(7, 0, 1);
    steps(1);
    EXPECT_EQ(Game->active.type, 2);
    put(2, 0, 0, 7);      // in columns 1 to 3
    Game->held_rot = 0;   // the I lies now and would begin in column 0
    Game->hold();
    EXPECT_EQ(Game->active, (Piece{6, 0, 1, 7, {}}));
    EXPECT_EQ(Game->held_type, 2);
}

// Fault: a piece from the hold that stood in blocks stayed there.
TEST_F(Play, APieceFromTheHoldIsPushedOutOfBlocksAndLocks) {
    Game->field = board({"1111.1111111", "1111.1111111", "1111.1111111", "1111.1111111"});
    Game->held_type = 7;
    put(6, 1, 3, 19);
    Game->hold();
    EXPECT_EQ(locks, 1);
    EXPECT_EQ(rows_of(Game->field)[0], "...22.......") << "the O stands on the shaft";
}

TEST_F(Play, TheLessonsGateControls) {
    Game->lesson.controls = {"move"};
    put(1, 0, 5, 5);
    EXPECT_FALSE(Game->hard_drop());
    Game->rotate();
    EXPECT_EQ(Game->active.rot, 0);
    EXPECT_TRUE(Game->move(1));
    Game->lesson.controls.clear();
    Game->lesson.no_gravity = true;
    advance_ms(5000);
    EXPECT_EQ(Game->active.row, 5);
}

TEST_F(Play, FullRowsGoAndTheRowsBetweenStay) {
    Game->field = board({"33333333333.", "4....4......", "55555555555.", "1.#1.1.1.1.1"});
    Game->garbage = board({"...2........", "1...........", "............", "............"});
    drop(6, 1, 10);
    EXPECT_EQ(cleared, (std::vector<int>{19, 21}));
    EXPECT_EQ(rows_of(Game->field), (Board{"...........1", "4....4.....1", "1.#1.1.1.1.1"}));
    EXPECT_EQ(Game->garbage[size_t(Protocol::idx(1, 21))], 1);
    EXPECT_EQ(Game->cleared_garbage, (FieldCells{{4, 19, 2}}));
}

TEST_F(Play, ConcreteKeepsARow) {
    Game->field = board({"1111#111111."});
    drop(6, 1, 10);
    EXPECT_EQ(cleared_count, 0);
}

TEST_F(Play, WhatAClearSendsAndSays) {
    struct {
        int rows, sent;
    } cases[] = {{1, 0}, {2, 1}, {3, 2}, {4, 4}};
    for (auto [rows, expected] : cases) {
        sent = 0;
        clear_rows(rows);
        EXPECT_EQ(cleared_count, rows);
        EXPECT_EQ(sent, expected) << rows;
    }
    EXPECT_EQ(Game->total_lines, 10);
    EXPECT_EQ(notices, (std::vector<std::string>{"combo2", "combo3", "combo4", "allclear9"}));

    notices.clear();
    put(7, 0, 1);
    Game->hard_drop();   // breaks the combo, not the back-to-back
    Game->field = {};
    clear_rows(4);
    EXPECT_EQ(notices, (std::vector<std::string>{"b2b4", "allclear9"}));
    EXPECT_EQ(Game->best_combo, 4);
    EXPECT_EQ(Game->g_tetris, 2);

    clear_rows(1);   // breaks the back-to-back
    notices.clear();
    clear_rows(4);
    EXPECT_EQ(notices, (std::vector<std::string>{"combo3", "allclear9"}));
}

TEST_F(Play, LevelsRiseWithRows) {
    start_room({{"start_level", 1}, {"lines_per_level", 2}, {"level_inc", 1}, {"piece_delay", 0}});
    std::vector<int> levels;
    Game->level_changed.connect(this, [&](int level) { levels.push_back(level); });
    for (const int rows : {1, 1, 3}) clear_rows(rows);
    EXPECT_EQ(levels, (std::vector<int>{2, 3}));

    // Fault: a server's huge increment ran over.
    start_room({{"start_level", 2'000'000'000}, {"lines_per_level", 1}, {"level_inc", 2'000'000'000}});
    clear_rows(4);
    EXPECT_EQ(Game->level, INT32_MAX);
}
