#include "core/settings.h"
#include "game_fixture.h"
#include <set>

static std::set<std::pair<int, int>> corner_shape(const Cells& cells) {   // without the piece's place in its box
    int x = 9, y = 9;
    for (auto& c : cells) x = std::min(x, c.x), y = std::min(y, c.y);
    std::set<std::pair<int, int>> out;
    for (auto& c : cells) out.insert({c.x - x, c.y - y});
    return out;
}

TEST(Pieces, EveryStateIsTheLastOneTurnedClockwise) {
    for (const bool srs : {false, true})
        for (int type = 1; type <= 7; ++type)
            for (int rot = 0; rot < 4; ++rot) {
                Cells turned = Pieces::cells(type, rot, srs);
                ASSERT_EQ(turned.size(), 4u);
                for (Cell& cell : turned) cell = {3 - cell.y, cell.x, cell.v};
                EXPECT_EQ(corner_shape(turned), corner_shape(Pieces::cells(type, rot + 1, srs)))
                    << srs << " type " << type << " state " << rot;
            }
    EXPECT_EQ(Pieces::cells(1, 5, false), Pieces::cells(1, 1, false));
    // The skew pieces change places
    EXPECT_EQ(corner_shape(Pieces::cells(4, 0, false)), corner_shape(Pieces::cells(5, 0, true)));
    EXPECT_EQ(Pieces::color(4), 5);
}

// Fault: a sign turned over in a kick table leaves most spins right and one wrong.
TEST(Pieces, KicksOfATurnAndItsWayBackAreOpposite) {
    for (const int type : {1, 6})
        for (int from = 0; from < 4; ++from)
            for (const int to : {(from + 1) % 4, (from + 3) % 4}) {
                const auto there = Pieces::srs_kicks(type, from, to), back = Pieces::srs_kicks(type, to, from);
                ASSERT_EQ(there.size(), 5u);
                for (size_t i = 0; i < 5; ++i)
                    EXPECT_TRUE(there[i].dx == -back[i].dx && there[i].dy == -back[i].dy)
                        << type << ": " << from << to << " " << i;
            }
    EXPECT_EQ(Pieces::srs_kicks(7, 0, 1).size(), 1u);
    EXPECT_EQ(Pieces::srs_kicks(1, 0, 2).size(), 1u);
}

// Fault: with the kicks of the other pieces, or with left for right, a stick still turned, but not as players know it.
TEST(Pieces, TheStickHasKicksOfItsOwn) {
    constexpr struct {
        int from, to;
        Kick second, last;
    } cases[] = {{0, 1, {-2, 0}, {1, -2}}, {1, 2, {-1, 0}, {2, 1}}, {2, 3, {2, 0}, {-1, 2}}, {3, 0, {1, 0}, {-2, -1}}};
    for (const auto& [from, to, second, last] : cases) {
        const auto kicks = Pieces::srs_kicks(Pieces::STICK, from, to);
        ASSERT_EQ(kicks.size(), 5u);
        EXPECT_TRUE(kicks[1].dx == second.dx && kicks[1].dy == second.dy) << from << to;
        EXPECT_TRUE(kicks[4].dx == last.dx && kicks[4].dy == last.dy) << from << to;
    }
}

class Rotation : public GameTest {
protected:
    Rotation() {
        Game->start_local_game({.specials = false});
        Game->field = {};
        Game->piece_kicked.connect(this, [this](int dx, int dy) { kicks.push_back({dx, dy}); });
        Game->active_changed.connect(this, [this] { ++changes; });
    }
    void use_srs() {
        Settings->solo_rotation = "srs";
        Game->start_local_game({.specials = false});
        Game->field = {};
    }
    std::vector<std::pair<int, int>> kicks;
    int changes = 0;
};

TEST_F(Rotation, ClassicPiecesAreSetBackInsideTheWalls) {
    put(6, 1, -1, 3);   // upright in column 1
    Game->rotate();
    EXPECT_EQ(Game->active.col, 1);
    EXPECT_EQ(kicks, (std::vector<std::pair<int, int>>{{2, 0}}));
    put(1, 1, 0, 3);
    Game->rotate();
    EXPECT_EQ(Game->active.col, 0);
    EXPECT_EQ(Game->active.rot, 2);
    EXPECT_EQ(kicks.size(), 1u);

    const int moves = Game->moves_made;
    put(7);
    Game->rotate();   // a single state: not even a move
    EXPECT_EQ(Game->moves_made, moves);
}

TEST_F(Rotation, ClassicKicksAreTriedInOrder) {
    Game->field = board({"....1.......", "............", "............"});
    put(6, 0, 4, 19);   // turned it would stand in column 6, rows 19 to 22
    Game->field[size_t(Protocol::idx(6, 21))] = 1;
    Game->rotate();
    EXPECT_EQ(kicks, (std::vector<std::pair<int, int>>{{1, 0}}));   // column 5 is taken too
}

TEST_F(Rotation, SrsTakesTheFirstOffsetThatFits) {
    use_srs();
    struct {
        std::vector<int> blocked;
        std::pair<int, int> kick;
    } cases[] = {
        {{}, {0, 0}}, {{Protocol::idx(6, 21)}, {-1, 0}}, {{Protocol::idx(6, 21), Protocol::idx(5, 21)}, {-1, -1}}};
    for (auto& [blocked, kick] : cases) {
        Game->field = {};
        for (const int cell : blocked) Game->field[size_t(cell)] = 1;
        kicks.clear();
        put(1, 0, 5, 19);
        Game->rotate();
        EXPECT_EQ(Game->active.rot, 1);
        EXPECT_EQ(Game->active.col, 5 + kick.first);
        EXPECT_EQ(Game->active.row, 19 + kick.second);
        EXPECT_EQ(kicks.empty(), kick == std::pair(0, 0));
    }
    Game->field = {};
    Game->field[size_t(Protocol::idx(7, 20))] = 1;
    kicks.clear();
    put(Pieces::STICK, 0, 5, 17);
    Game->rotate();
    EXPECT_EQ(kicks, (std::vector<std::pair<int, int>>{{-2, 0}}));

    changes = 0;
    put(7, 0);
    Game->rotate();   // here the O turns on the spot
    EXPECT_EQ(Game->active.rot, 1);
    EXPECT_EQ(changes, 1);
}

TEST_F(Rotation, APressBeforeTheSpawnTurnsTheNextPiece) {
    Game->next_types = {6, 6, 6};
    Game->next_rots = {0, 0, 0};
    drop(7, 0, 5);
    Game->rotate(1);
    Game->rotate(-1);   // only the last turn counts
    steps(1);
    EXPECT_EQ(Game->active.type, 6);
    EXPECT_EQ(Game->active.rot, 1);
}
