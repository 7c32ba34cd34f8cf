// Places for the piece that a phone offers to tap.
#include "core/settings.h"
#include "game_fixture.h"
#include "platform/system/system.h"

class Assist : public GameTest {
protected:
    Assist() {
        pretended.phone = true;
        Settings->touch_scheme = 3;
        Game->start_local_game({.specials = false});
        Game->assist.changed.connect(this, [this] { ++changes; });
    }
    ~Assist() override { pretended.phone = was_phone; }

    void spawn(int type, const Board& before) {
        Game->field = board(before);
        put(type);
        Game->assist.find_slots();
    }
    const bool was_phone = pretended.phone;
    int changes = 0;
};

TEST_F(Assist, OffersUpToThreePlacesFarEnoughApart) {
    for (const int type : {1, 2, 3, 4, 5, 6, 7}) {
        spawn(type, {"11..11111..1", "11..11111..1"});
        const auto& slots = Game->assist.slots;
        ASSERT_GE(slots.size(), 2u) << type;
        ASSERT_LE(slots.size(), 3u) << type;
        std::vector<float> centers;
        for (auto [rot, col, row] : slots) {
            float center = 0;
            for (auto& cell : Pieces::cells(type, rot)) center += float(col + cell.x) / 4;
            for (const float other : centers) EXPECT_GE(std::abs(other - center), 3) << type;
            centers.push_back(center);
        }
    }
    EXPECT_EQ(Game->assist.slots[0].row, 21);   // a square: into one of the gaps
    EXPECT_EQ(Game->assist.slots[1].row, 21);
}

TEST_F(Assist, OffersNothingWhereItMustNot) {
    EXPECT_FALSE(Game->assist.slots.empty()) << "from the first piece on";
    struct {
        const char* why;
        std::function<void()> change;
    } cases[] = {
        {"another scheme", [] { Settings->touch_scheme = 2; }},
        {"a desktop", [] { pretended.phone = false; }},
        {"a mutant", [] { Game->active.mut = Pieces::mutant(1, false, [](size_t) { return 0; }); }},
        {"no piece", [] { Game->active = {}; }},
        {"a full field", [] { Game->field = board(Board(22, "1.1111111111")); }},
    };
    for (auto& [why, change] : cases) {
        Settings->touch_scheme = 3;
        pretended.phone = true;
        spawn(1, {});
        EXPECT_FALSE(Game->assist.slots.empty());
        change();
        Game->assist.find_slots();
        EXPECT_TRUE(Game->assist.slots.empty()) << why;
    }
}

TEST_F(Assist, ABurstOfChangesCostsOneSearch) {
    changes = 0;
    Game->add_lines(1);
    advance_ms(150);
    Game->add_lines(1);
    advance_ms(200);
    EXPECT_EQ(changes, 0);
    advance_ms(50);
    EXPECT_EQ(changes, 1);
}

TEST_F(Assist, TurningByHandHidesThePlacesUntilTheNextPiece) {
    spawn(1, {});
    Game->rotate();
    EXPECT_TRUE(Game->assist.slots.empty());
    Game->add_lines(1);
    advance_ms(300);
    EXPECT_TRUE(Game->assist.slots.empty());
    Game->hard_drop();
    steps(1);
    EXPECT_FALSE(Game->assist.slots.empty());
}

TEST_F(Assist, ATapDropsThePieceWhereItWasShown) {
    const Board before = {"11..11111111", "11..11111111"};
    spawn(7, before);
    Game->assist.drop_at(3);
    Game->assist.drop_at(-1);
    Game->lesson.controls = {"move"};
    Game->assist.drop_at(0);
    Game->lesson.controls = {};
    EXPECT_EQ(rows_of(Game->field), before);
    Game->assist.drop_at(0);
    EXPECT_EQ(rows_of(Game->field), Board());
    EXPECT_TRUE(Game->assist.slots.empty());

    Board tower(12, "1111........");   // the piece has sunk past the top of it
    spawn(6, tower);
    const auto flat =
        std::find_if(Game->assist.slots.begin(), Game->assist.slots.end(), [](auto& slot) { return slot.row < 12; });
    ASSERT_NE(flat, Game->assist.slots.end());
    Game->active.col = 7;
    Game->active.row = 15;
    Game->assist.drop_at(int(flat - Game->assist.slots.begin()));
    tower.insert(tower.begin(), "1111........");
    EXPECT_EQ(rows_of(Game->field), tower);
}

// Fault: what had changed since the places were computed could take the piece into a block.
TEST_F(Assist, AStalePlaceIsComputedAnew) {
    spawn(7, {});
    const auto slot = Game->assist.slots[0];
    for (int row = 1; row <= 22; ++row) Game->field[size_t(Protocol::idx(slot.col + 1, row))] = 1;
    const Field before = Game->field;
    Game->assist.drop_at(0);
    EXPECT_EQ(Game->field, before);
    EXPECT_EQ(Game->active.type, 7);
}
