// Who draws which piece. One draw more or less, and the players of a room part.
#include "game_fixture.h"
#include <set>

class Sequence : public GameTest {
protected:
    Sequence() {
        Game->piece_spawned.connect(this, [this] {
            // Pieces that come back from the hold aren't dealt
            if (Game->pieces_dropped == int(dealt.size()) + 1)
                dealt.push_back(Game->active.type * 10 + Game->active.rot);
        });
    }
    std::vector<int> play(int seed, bool srs, int count, bool with_tricks) {
        dealt.clear();
        start_room({{"same_pieces", seed}, {"srs", srs}, {"specials_added", 0}});
        while (int(dealt.size()) < count) {
            steps(1);
            if (!Game->active.type) continue;
            if (with_tricks && dealt.size() % 7 == 3) Game->hold();
            if (with_tricks && dealt.size() % 11 == 5) Game->apply_special_local(8, 2);
            Game->field = {};
            if (Game->active.type) Game->hard_drop();
        }
        dealt.resize(size_t(count));
        return dealt;
    }
    std::vector<int> dealt;
};

TEST_F(Sequence, OneSeedDealsTheSamePiecesWhateverAPlayerDoes) {
    for (const bool srs : {false, true}) {
        const auto plain = play(4711, srs, 500, false);
        EXPECT_EQ(play(4711, srs, 500, true), plain);
        EXPECT_NE(play(4712, srs, 500, false), plain);
    }
}

// Worked out by hand from the rule: the draws of a type and a state for every entry, and an I after eleven others.
TEST_F(Sequence, ClassicEntriesDrawTypeAndState) {
    DelphiRandom rng(99);
    int sticks = 0, spawned = 0;
    std::vector<int> queue, expected;
    const auto fill = [&] {
        while (queue.size() < 3) {
            const bool none_queued =
                std::none_of(queue.begin(), queue.end(), [](int piece) { return piece / 10 == 6; });
            const bool overdue = spawned > 10 && none_queued && sticks * 100.0 / spawned < 100 / 7.0 - 2;
            const int type = overdue ? 6 : rng.randi_range(1, 7);
            constexpr int STATES[] = {0, 4, 4, 4, 2, 2, 2, 1};
            queue.push_back(type * 10 + rng.randi_range(0, STATES[type] - 1));
        }
    };
    fill();
    for (; spawned < 200; ++spawned) {
        const int piece = queue.front();
        queue.erase(queue.begin());
        fill();   // before the piece counts as spawned
        sticks += piece / 10 == 6;
        expected.push_back(piece);
    }
    EXPECT_EQ(play(99, false, 200, false), expected);
}

TEST_F(Sequence, SrsDealsEveryTypeOncePerSeven) {
    const auto pieces = play(5, true, 70, false);
    for (size_t bag = 0; bag < 10; ++bag) {
        std::set<int> types;
        for (size_t i = 0; i < 7; ++i) types.insert(pieces[bag * 7 + i] / 10);
        EXPECT_EQ(types.size(), 7u);
    }
}

TEST_F(Sequence, TheQueueAfterAStart) {
    start_room();
    EXPECT_EQ(Game->active.type, 0);
    EXPECT_EQ(Game->pieces_dropped, 0);
    EXPECT_EQ(Game->next_types.size(), 3u);
    Game->start_local_game();
    EXPECT_NE(Game->active.type, 0);
    EXPECT_EQ(Game->pieces_dropped, 1);
    EXPECT_EQ(Game->next_types.size(), 3u);
}

TEST_F(Sequence, MutantsHaveFiveCellsAndStayAwayFromSharedPieces) {
    start_room({{"piece_delay", 0}});
    Game->apply_special_local(21, 2);
    for (int i = 0; i < 6; ++i) {
        steps(1);
        EXPECT_EQ(Game->active_cells().size(), i < 5 ? 5u : 4u) << i;
        Game->field = {};
        Game->hard_drop();
    }
    start_room({{"piece_delay", 0}, {"same_pieces", 3}});
    Game->apply_special_local(21, 2);
    steps(1);
    EXPECT_EQ(Game->active_cells().size(), 4u);
}
