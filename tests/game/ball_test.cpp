#include "game_fixture.h"

namespace {

struct BallTest : GameTest {
    BallTest() {
        Game->solo_orbit = true;
        Game->round_seed = 5;
        Game->start_local_game({.specials = false});
        Game->lesson.no_gravity = true;
    }
    // Only this ball, and no piece in its way.
    Ball& only(Ball ball) {
        Game->orbit.balls = {ball};
        put(1, 0, 1, 1);
        return Game->orbit.balls[0];
    }
    static long blocks() { return 264 - std::count(Game->field.begin(), Game->field.end(), 0); }
    static int& cell(int col, int row) {
        static int copy;
        copy = Game->field[size_t(Protocol::idx(col, row))];
        return copy;
    }
};

}

TEST_F(BallTest, TheFirstBallWaitsForTimeAndLocks) {
    EXPECT_EQ(std::count(Game->field.begin(), Game->field.end(), 0), 264 - 22) << "two rows with a hole each";
    advance_ms(5100);
    EXPECT_TRUE(Game->orbit.balls.empty());
    EXPECT_EQ(Game->orbit.grace_locks_left(), 3);
    for (int i = 0; i < 3; ++i) drop(7, 0, 1 + 2 * i);
    steps(2);
    ASSERT_EQ(Game->orbit.balls.size(), 1u);
    EXPECT_FLOAT_EQ(std::abs(Game->orbit.balls[0].vx), 5.58f);
}

TEST_F(BallTest, OnlyTheLastBallCostsALife) {
    put(1, 0, 1, 1);
    Game->orbit.balls = {{3, 22.2f, 0, 9, 0}, {9, 5, 0, 1, 0}};
    steps(10);
    EXPECT_EQ(Game->orbit.balls.size(), 1u);
    EXPECT_EQ(Game->orbit.balls_left, 3);
    Game->orbit.balls = {{3, 22.2f, 0, 9, 0}};
    steps(10);
    EXPECT_EQ(Game->orbit.balls_left, 2);
    EXPECT_NEAR(Game->orbit.grace_left(), 3, 0.2);
    advance_ms(3100);
    EXPECT_EQ(Game->orbit.balls.size(), 1u) << "whatever the locks";
    Game->apply_special_local(27, 1);   // an extra ball
    EXPECT_EQ(Game->orbit.balls_left, 3);
    Game->orbit.balls_left = 1;
    Game->orbit.balls = {{3, 22.2f, 0, 9, 0}};
    steps(10);
    EXPECT_TRUE(Game->dead);
}

TEST_F(BallTest, ConcreteHoldsRubberHoldsAndPiercingGoesThrough) {
    const auto fly = [this](int value, int code) {
        Game->field = Game->garbage = {};
        for (int row = 12; row <= 14; ++row)
            for (int col = 1; col <= 12; ++col) Game->field[size_t(Protocol::idx(col, row))] = uint8_t(value);
        only({6.5f, 9, 0.9f, 30, 0});
        if (code) Game->apply_special_local(code, 1);
        steps(20);
        return Game->orbit.balls.empty() || Game->orbit.balls[0].y > 15;
    };
    EXPECT_FALSE(fly(GameRules::CONCRETE, 0));   // no ball passes through a wall, however fast
    EXPECT_EQ(blocks(), 36);
    EXPECT_FALSE(fly(3, 28)) << "rubber";
    EXPECT_EQ(blocks(), 36);
    EXPECT_TRUE(fly(GameRules::CONCRETE, 23)) << "three rows, six hits";
    EXPECT_EQ(blocks(), 36);
    EXPECT_EQ(cell(7, 12), GameRules::CONCRETE);
    EXPECT_EQ(Game->orbit.pierce_left(), 3);
}

// Fault: a ball that concrete rose over hung in it for ever, and its life could not be lost.
TEST_F(BallTest, RisingConcreteTakesABallAlong) {
    only({6.5f, 20.5f, 0.9f, 9, 0});
    Game->field = board({"############", "############"});
    steps(2);
    EXPECT_LT(Game->orbit.balls[0].y, 20);
    EXPECT_LT(Game->orbit.balls[0].vy, 0);
}

// Fault: at 20 frames a second a shot passed a closed row.
TEST_F(BallTest, ShotsStopAtTheFirstBlockAlsoInLongFrames) {
    Game->field = board({"############", "222222222222"});
    put(7, 0, 5, 1);
    Game->orbit.balls = {{1, 3, 0, 0, 0}};
    const int row = Game->orbit.fire_target_row();
    EXPECT_EQ(row, 21);
    ASSERT_TRUE(Game->orbit.fire());
    for (int i = 0; i < 40; ++i) Game->step(1 / 20.f);
    EXPECT_TRUE(Game->orbit.bullets.empty());
    EXPECT_EQ(rows_of(Game->field), (Board{"############", "222222222222"}));
    EXPECT_EQ(Game->orbit.shots, 2);
}

TEST_F(BallTest, ABrokenSpecialDropsACapsuleFromTheTop) {
    Game->field = {};
    Game->field[size_t(Protocol::idx(7, 12))] = 13;
    only({6.5f, 10, 0.9f, 9, 0});
    steps(8);
    ASSERT_EQ(Game->orbit.caps.size(), 1u);
    EXPECT_LT(Game->orbit.caps[0].y, 2);
    const int code = Game->orbit.caps[0].code;
    EXPECT_TRUE(code >= 22 && code <= 28);
    Game->orbit.balls = {{1, 3, 0, 0, 0}};
    put(6, 0, 5, 8);
    for (int i = 0; i < 200 && !Game->orbit.caps.empty(); ++i) frame();
    EXPECT_EQ(Game->inventory, std::vector<int>{code});
}

TEST_F(BallTest, AStraightBallIsTurnedAndTheBatSteers) {
    Game->field = board({"############"});
    only({5.5f, 19, 0, 12, 0});
    for (int i = 0; i < 400 && Game->orbit.balls[0].vx == 0; ++i) frame();
    EXPECT_NEAR(Game->orbit.balls[0].vx, 12 * std::sin(32 * TAU / 360), 0.01) << "toward the middle";

    Game->field = {};
    put(6, 0, 5, 10);   // a lying I
    const FieldCells bat = Game->piece_cells();
    const auto [left, right] =
        std::minmax_element(bat.begin(), bat.end(), [](auto& a, auto& b) { return a.col < b.col; });
    if (left->col != right->col) {
        Game->orbit.balls = {{float(left->col) - 0.5f, float(left->row) - 1.6f, 0, 9, 0}};
        steps(4);
        EXPECT_NEAR(Game->orbit.balls[0].vx, -9 * 0.78f, 0.01);
        EXPECT_LT(Game->orbit.balls[0].vy, 0);
    }
}

// Only the side that lands stays; the rest falls on and can't be turned or held.
TEST_F(BallTest, APieceTearsOnTheSeam) {
    Game->field = {};
    Game->field[size_t(Protocol::idx(12, 20))] = 3;
    Game->orbit.balls = {{6, 3, 0, 0, 0}};
    const Cells lying = [] {
        for (int rot = 0; rot < 4; ++rot)
            if (const Cells& cells = Pieces::cells(6, rot); cells[0].y == cells[3].y) return cells;
        return Cells();
    }();
    int rot = 0;
    while (Pieces::cells(6, rot) != lying) ++rot;
    put(6, rot, 11 - lying[0].x, 19 - lying[0].y);   // columns 11, 12, 1, 2
    ASSERT_TRUE(Game->piece_straddles_seam());
    Game->hard_drop();
    EXPECT_TRUE(Game->piece_is_torn());
    EXPECT_EQ(cell(11, 19), 1);
    EXPECT_EQ(cell(12, 19), 1);
    EXPECT_EQ(cell(1, 19), 0);
    const Piece rest = Game->active;
    Game->rotate();
    Game->hold();
    EXPECT_EQ(Game->active, rest);
    Game->hard_drop();
    EXPECT_EQ(cell(1, 22), 1);
    EXPECT_EQ(cell(2, 22), 1);
    EXPECT_FALSE(Game->piece_is_torn());
}
