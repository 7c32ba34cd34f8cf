// Two players at one device: their own rules, from the count-down to the end.
#include "game/local_versus.h"
#include <gtest/gtest.h>
#include <algorithm>

namespace {

using Event = LocalVersus::Event;

struct LocalVersusTest : testing::Test {
    static uint8_t& cell(LocalVersus::Player& p, int col, int row) {
        return p.board.field[size_t(Protocol::idx(col, row))];
    }
    static void fill(LocalVersus::Player& p, int top, int bottom, int hole = 0) {
        for (int row = top; row <= bottom; ++row)
            for (int col = 1; col <= 12; ++col) cell(p, col, row) = col == hole ? 0 : 1;
    }
    static int told(const LocalVersus& match, Event::Kind kind, int player) {
        return int(std::count_if(match.events.begin(), match.events.end(),
            [&](const Event& e) { return e.kind == kind && e.player == player; }));
    }
    struct Match : LocalVersus {
        explicit Match(Rules rules = {}, uint64_t seed = 5) : LocalVersus(rules, Random(seed)) { step(3); }
        Player &one = players[0], &two = players[1];
        void pass(double seconds) {
            for (int i = 0; i < int(seconds * 100 + 0.5); ++i) step(0.01);
        }
    };
};

}

TEST_F(LocalVersusTest, OnlyTwoRowsAndMoreAreSent) {
    struct {
        int cleared, sent;
    } cases[] = {{1, 0}, {2, 1}, {3, 2}, {4, 4}};
    for (auto [cleared, sent] : cases) {
        Match match({.specials = false});
        fill(match.one, 23 - cleared, 22);
        match.hard_drop(0);
        EXPECT_EQ(match.two.board.height(), sent) << "rows cleared: " << cleared;
        EXPECT_EQ(match.total_lines(), cleared);
        EXPECT_EQ(match.one.piece.row, 1) << "the next piece";
    }
}

TEST_F(LocalVersusTest, AComboEndsWithAPieceThatClearsNothing) {
    Match match({.specials = false});
    const auto drop = [&match](bool clears) {
        match.one.board.field = {};
        if (clears) fill(match.one, 22, 22);
        match.hard_drop(0);
    };
    for (const bool clears : {true, true, false, true}) drop(clears);
    EXPECT_EQ(told(match, Event::combo, 0), 1);
    drop(true);
    EXPECT_EQ(told(match, Event::combo, 0), 2);
    EXPECT_EQ(match.events.back().n, 2);
}

TEST_F(LocalVersusTest, RestsOnceHoweverItIsMovedAlongTheGround) {
    Match match;
    match.one.piece = {7, 0, 5, 21, {}};   // a square on the ground
    match.pass(0.76);
    ASSERT_TRUE(match.one.resting);
    match.pass(0.3);
    EXPECT_TRUE(match.move(0, 1));
    match.pass(0.2);
    EXPECT_EQ(told(match, Event::settled, 0), 1);

    Match edge;   // a piece that is pushed over an edge gets its full time again
    fill(edge.one, 22, 22);
    for (int col = 8; col <= 12; ++col) cell(edge.one, col, 22) = 0;
    edge.one.piece = {7, 0, 6, 20, {}};   // columns 7 and 8
    edge.pass(0.76);
    ASSERT_TRUE(edge.one.resting);
    edge.move(0, 1);
    EXPECT_FALSE(edge.one.resting);
}

TEST_F(LocalVersusTest, PiecesOfBothSystems) {
    Match same({.srs = true, .same_pieces = true});
    EXPECT_EQ(same.one.piece, same.two.piece);
    EXPECT_EQ(same.one.nexts, same.two.nexts);
    std::vector<int> first;
    for (int i = 0; i < 7; ++i) {
        first.push_back(same.one.piece.type);
        same.one.board.field = {};
        same.hard_drop(0);
    }
    std::sort(first.begin(), first.end());
    EXPECT_EQ(first, (std::vector{1, 2, 3, 4, 5, 6, 7})) << "a bag of seven";

    // The square turns only with SRS. The long piece has four states with SRS, else two
    for (const bool srs : {false, true}) {
        Match match({.srs = srs});
        match.one.piece = {7, 0, 5, 5, {}};
        match.events.clear();
        match.turn(0);
        EXPECT_EQ(told(match, Event::turned, 0), srs);
        match.one.piece = {6, 0, 5, 5, {}};
        match.turn(0);
        match.turn(0);
        EXPECT_EQ(match.one.piece.rot, srs ? 2 : 0);
    }
}

TEST_F(LocalVersusTest, HoldsOnceAPieceAndNeverInsideBlocks) {
    Match match;
    const int first = match.one.piece.type, next = match.one.nexts.front();
    match.hold(0);
    match.hold(0);
    EXPECT_EQ(match.one.held, first);
    EXPECT_EQ(match.one.piece.type, next);

    match.one.can_hold = true;   // a high stack where the held piece comes back
    fill(match.one, 1, 22, 1);
    match.one.piece = {6, 1, 0, -6, {}};
    match.hold(0);
    for (const Cell& at : match.cells(match.one)) EXPECT_LT(match.one.piece.row + at.y, 1);
    EXPECT_EQ(match.state, LocalVersus::play);
}

TEST_F(LocalVersusTest, Specials) {
    constexpr int CLEAR_LINE = 7, NUKE = 8, SWITCH = 10, BLACKOUT = 18, SHIELD = 20;
    Match match;
    const auto use = [&](int special, bool on_oneself) {
        match.one.board.inventory = {special};
        match.use_special(0, on_oneself);
        EXPECT_TRUE(match.one.board.inventory.empty());
    };
    cell(match.one, 3, 21) = CLEAR_LINE;   // a special counts for each row of the clear
    for (int col = 1; col <= 12; ++col)
        cell(match.one, col, 22) = 1, cell(match.one, col, 21) = col == 3 ? CLEAR_LINE : 1;
    match.hard_drop(0);
    EXPECT_EQ(match.one.board.inventory, (std::vector{CLEAR_LINE, CLEAR_LINE}));

    match.one.board.field = match.two.board.field = {};
    use(SWITCH, true);
    EXPECT_EQ(match.one.board.height(), 1) << "one's own field can't be switched: a row comes instead";
    use(SWITCH, false);
    EXPECT_EQ(match.one.board.height(), 0);
    EXPECT_EQ(match.two.board.height(), 1);

    use(SHIELD, false);   // helps the other player
    fill(match.one, 19, 22);
    match.hard_drop(0);
    EXPECT_EQ(match.two.board.height(), 1) << "absorbed whole";
    EXPECT_FALSE(match.two.board.shield);
    use(SHIELD, false);
    use(NUKE, false);
    EXPECT_EQ(match.two.board.height(), 0);
    EXPECT_TRUE(match.two.board.shield) << "what helps passes it";
    match.two.board.shield = false;

    use(BLACKOUT, false);
    match.pass(5);
    use(BLACKOUT, false);
    match.pass(5);
    EXPECT_NEAR(match.two.fog, 3, 0.1);
}

// Fault: the winner got another piece, and a full well of his own became a death field, too.
TEST_F(LocalVersusTest, TheFirstDeathEndsIt) {
    Match match;
    fill(match.two, 1, 22, 12);   // one row more is too much
    match.two.piece = {6, 1, 10, -6, {}};
    fill(match.one, 2, 22, 12);
    fill(match.one, 21, 22);
    match.one.piece = {6, 1, 10, -1, {}};
    const Field before = match.one.board.field;
    match.hard_drop(0);
    ASSERT_EQ(match.state, LocalVersus::over);
    EXPECT_EQ(match.winner, 0);
    EXPECT_TRUE(match.one.board.alive);
    EXPECT_EQ(match.one.piece.type, 0);
    EXPECT_EQ(match.one.board.field[Protocol::idx(5, 22)], before[Protocol::idx(5, 20)]);
    EXPECT_EQ(told(match, Event::died, 1), 1);
    const Field after = match.one.board.field;
    match.hard_drop(0);
    match.pass(10);
    EXPECT_EQ(match.one.board.field, after);
    EXPECT_FALSE(match.move(0, 1));
}

TEST_F(LocalVersusTest, FasterUpToLevel16) {
    EXPECT_DOUBLE_EQ(LocalVersus::row_seconds(1), 0.75);
    EXPECT_NEAR(LocalVersus::row_seconds(10), 0.2374, 0.0001);
    EXPECT_DOUBLE_EQ(LocalVersus::row_seconds(16), 0.12);
    EXPECT_DOUBLE_EQ(LocalVersus::row_seconds(400), 0.12);
}
