#include "core/settings.h"
#include "game_fixture.h"

class Specials : public GameTest {
protected:
    Specials() {
        start_room({{"piece_delay", 100000}, {"special_set", "1"}}, Protocol::MODE_ZELVARIN, {1, 2, 3});
        Game->special_lost.connect(this, [this] { ++lost; });
        Game->special_event.connect(
            this, [this](int code, bool incoming) { events.push_back(incoming ? code : -code); });
    }
    Board after(int code, const Board& before, int from = 2) {
        Game->field = board(before);
        Game->apply_special_local(code, from);
        return rows_of(Game->field);
    }
    int lost = 0;
    std::vector<int> events;
};

TEST_F(Specials, WhatTheSettledOnesDo) {
    const Board before = {"1.a.........", "22#.........", "333333333333", "...4.......5"};
    struct {
        int code;
        Board after;
    } cases[] = {
        {7, {"1.a.........", "22#.........", "333333333333"}},
        {8, {}},
        {16, {"1a..........", "22#.........", "333333333333", "45.........."}},
        {99, before},
    };
    for (auto& [code, expected] : cases) EXPECT_EQ(after(code, before), expected) << code;
    // The blocks fall; then the full rows go, and what was in them is lost.
    EXPECT_EQ(after(12, {"1...........", "a2222.222222", "33333.333333", ".....4......", "11111.111111"}),
        (Board{"1...........", "a2222.222222", "33333.333333"}));
}

TEST_F(Specials, WhatTheRandomOnesKeep) {
    const Board before = {"aaaaaaaaaaaa", "1.2.3.4.5.#.", "123451234512"};
    const auto filled = [](const Field& f) { return 264 - std::count(f.begin(), f.end(), 0); };
    for (int round = 0; round < 50; ++round) {
        after(11, before);
        EXPECT_EQ(std::count(Game->field.begin(), Game->field.end(), 6), 0);
        EXPECT_EQ(filled(Game->field), filled(board(before)));
        after(9, before);
        EXPECT_GE(filled(Game->field), filled(board(before)) - 10);
        const Board zebra = after(15, {"123451234512"});
        EXPECT_TRUE(zebra[0] == ".2.4.1.3.5.2" || zebra[0] == "1.3.5.2.4.1.") << zebra[0];
        const Board concrete = after(19, {"1.1.........", "22.........."});
        EXPECT_TRUE(
            concrete == (Board{"#.#.........", "22.........."}) || concrete == (Board{"1.1.........", "##.........."}));
        after(13, {"1..........."});   // a shift to the left loses the block
        EXPECT_LE(filled(Game->field), 1);
        after(14, {"....o......."});
        EXPECT_EQ(std::count(Game->field.begin(), Game->field.end(), 14), 0);
        after(6, {});
        EXPECT_TRUE(filled(Game->field) >= 1 && filled(Game->field) <= 11);
    }
}

TEST_F(Specials, GarbageKeepsItsMarkWhereverItMoves) {
    Game->field = board({"1..a........", "..2........."});
    Game->garbage = {};
    Game->garbage[size_t(Protocol::idx(1, 21))] = 3;
    Game->garbage[size_t(Protocol::idx(4, 21))] = 3;
    Game->garbage[size_t(Protocol::idx(3, 22))] = 104;   // campaign fire comes back as 16
    Game->apply_special_local(12, 2);
    EXPECT_EQ(rows_of(Game->field), (Board{"1.2a........"}));
    EXPECT_EQ(Game->garbage[size_t(Protocol::idx(1, 22))], 3);
    EXPECT_EQ(Game->garbage[size_t(Protocol::idx(3, 22))], 16);
    EXPECT_EQ(Game->garbage[size_t(Protocol::idx(4, 22))], 0);
}

TEST_F(Specials, ASwitchedFieldIsTrimmedTo16Rows) {
    Board tall(20, "1...........");
    tall.back() = "2...........";
    tall.front() = "3...........";
    Game->opp_fields[2] = board(tall);
    Game->apply_special_local(10, 2);
    EXPECT_EQ(Game->field_height(), 16);
    EXPECT_EQ(rows_of(Game->field)[0], "3...........");
    EXPECT_EQ(rows_of(Game->field)[15], "1...........");
}

TEST_F(Specials, AShieldAbsorbsOneAttackButNotOurOwnSpecials) {
    Game->apply_special_local(20, 1);
    Game->field = board({"1..........."});
    Game->apply_special_local(8, 1);
    EXPECT_TRUE(Game->lasting.shield());
    EXPECT_EQ(Game->field_height(), 0);
    Game->add_lines(4);
    EXPECT_FALSE(Game->lasting.shield());
    EXPECT_EQ(Game->field_height(), 0);
    EXPECT_EQ(events, (std::vector<int>{20, 8, 6}));
    Game->apply_special_local(20, 1);
    int ends = 0;
    Game->lasting.shield_changed.connect(this, [&ends](bool on) { ends += !on; });
    advance_ms(12'050);
    EXPECT_FALSE(Game->lasting.shield());
    EXPECT_EQ(ends, 1);
}

TEST_F(Specials, GarbageRowsHaveOneHoleAndTheirSendersMark) {
    int added = 0;
    Game->garbage_added.connect(this, [&](int rows) { added += rows; });
    Game->field = {};
    Game->add_lines(3, true, 4);
    for (int row = 20; row <= 22; ++row)
        for (int col = 1; col <= 12; ++col) {
            const size_t i = size_t(Protocol::idx(col, row));
            EXPECT_EQ(Game->garbage[i], Game->field[i] ? 4 : 0);
        }
    EXPECT_EQ(std::count(Game->field.end() - 36, Game->field.end(), 0), 3);

    Game->field = board(Board(21, "1..........."));
    Game->add_lines(3);   // the first row fits, the second ends the game
    EXPECT_TRUE(Game->dead);
    EXPECT_EQ(added, 6);
}

TEST_F(Specials, TheFieldLiftsAFallingPieceWhichLocks) {
    Game->field = {};
    put(7, 0, 5, 21);
    int locks = 0;
    Game->piece_locked.connect(this, [&] { ++locks; });
    Game->add_lines(2);
    EXPECT_EQ(locks, 1);
    EXPECT_EQ(rows_of(Game->field)[0], ".....22.....");
}

TEST_F(Specials, PlantingCountsRows) {
    start_room({{"lines_per_special", 3}, {"specials_added", 2}, {"special_set", "1"}, {"piece_delay", 100000}});
    Game->special_weights = {0, 0, 0, 1};   // only code 8
    const auto clear_two = [&] {
        Game->field = board({"5...........", "11111111111.", "11111111111."});
        drop(6, 1, 10);
        return std::count(Game->field.begin(), Game->field.end(), 8);
    };
    EXPECT_EQ(clear_two(), 0);
    EXPECT_EQ(clear_two(), 2);
    EXPECT_EQ(Game->lines_cleared, 1);

    start_room({{"lines_per_special", 1}, {"specials_added", 2'000'000'000}});   // a server may send anything
    clear_two();
    EXPECT_EQ(std::count_if(Game->field.begin(), Game->field.end(), [](int v) { return v >= 6; }), 13)
        << "three blocks, then the floor";
}

TEST_F(Specials, AClearTakesEachSpecialOncePerRow) {
    Game->inventory = std::vector<int>(15, 9);
    Game->field = board({"1111a111111.", "11111111111."});
    Game->specials_added = 0;
    drop(6, 1, 10);
    EXPECT_EQ(std::count(Game->inventory.begin(), Game->inventory.end(), 6), 2);
    EXPECT_EQ(Game->inventory.back(), 9) << "never behind the last one";

    Game->field = board({"1111a111111.", "11111111111.", "111b1111111."});
    drop(6, 1, 10);
    EXPECT_EQ(Game->inventory.size(), 18u);
    EXPECT_EQ(lost, 2);
}

TEST_F(Specials, TargetsAndKeys) {
    Game->opp_fields = {{3, {}}, {5, {}}};
    EXPECT_EQ(Game->targets.all(), (std::vector<int>{1, 3, 5}));
    Game->targets.cycle(1);   // none chosen yet: the first opponent
    EXPECT_EQ(Game->targets.chosen, 3);
    Game->targets.cycle(-2);
    EXPECT_EQ(Game->targets.chosen, 5);
    advance_ms(3100);
    EXPECT_EQ(Game->targets.chosen, 0);

    EXPECT_EQ(Game->targets.seat_for_key(4), 4);
    Settings->special_targeting = 1;
    const auto keys = [] {
        return std::vector<int>{Game->targets.seat_for_key(1), Game->targets.seat_for_key(2),
            Game->targets.seat_for_key(3), Game->targets.seat_for_key(4)};
    };
    EXPECT_EQ(keys(), (std::vector<int>{1, 3, 5, -1}));
    Game->opp_fields.erase(3);
    Game->opp_fields[6] = {};
    EXPECT_EQ(keys(), (std::vector<int>{1, -1, 5, -1}));
    EXPECT_EQ(Game->targets.number_of(6), 4);
    EXPECT_EQ(keys(), (std::vector<int>{1, -1, 5, 6}));
}

// Fault: the marks stayed on the others' wells until the next round.
TEST_F(Specials, WhoIsOutAimsAtNobody) {
    Game->opp_fields = {{2, {}}, {3, {}}};
    Game->targets.cycle(1);
    Net->special_received.emit(1, 7, 3);
    EXPECT_EQ(Game->targets.chosen, 2);
    EXPECT_EQ(Game->targets.attacker, 3);
    Game->field = board(Board(22, "1..........."));
    Game->add_lines(1);
    EXPECT_TRUE(Game->dead);
    EXPECT_EQ(Game->targets.chosen, 0);
    EXPECT_EQ(Game->targets.attacker, 0);
}

TEST_F(Specials, OneRevengeIsEnough) {
    Game->start_local_game({.bots = 2});
    Game->inventory = {7, 7, 7};
    Game->receive_special(7, 3);
    Game->use_special(2);
    EXPECT_EQ(Game->targets.attacker, 3);
    Game->use_special_revenge();
    EXPECT_EQ(Game->targets.attacker, 0);
    Game->use_special_revenge();
    EXPECT_EQ(Game->inventory.size(), 1u);
}

TEST_F(Specials, OfflineAUseNeedsSomebodyThere) {
    Game->start_local_game({.bots = 1});
    Game->inventory = {8, 7};
    Game->field = board({"1..........."});
    Game->use_special(3);
    EXPECT_EQ(Game->inventory.size(), 2u);
    events.clear();
    Game->use_special(1);
    EXPECT_EQ(Game->inventory, (std::vector<int>{7}));
    EXPECT_EQ(events, (std::vector<int>{8, -8}));
    EXPECT_EQ(Game->field_height(), 0);

    Game->start_local_game();   // alone, every key means the own field
    Game->inventory = {8};
    Game->use_special(3);
    EXPECT_TRUE(Game->inventory.empty());
}
