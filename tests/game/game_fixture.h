// The rules without a window and without a connection, on a clock that the test moves.
// Boards are written as their lowest rows: "." empty, "1" to "5" colours, letters specials as on the wire, "#"
// concrete.
#pragma once
#include "base/frame.h"
#include "base/frame_loop.h"
#include "game/game.h"
#include "net/net.h"
#include "support/scratch_folder.h"
#include <gtest/gtest.h>

using Board = std::vector<std::string>;

inline Field board(const Board& lowest) {
    Field field{};
    size_t at = field.size() - lowest.size() * GameRules::W;
    for (const std::string& row : lowest) {
        EXPECT_EQ(row.size(), size_t(GameRules::W)) << row;
        for (const char c : row)
            field[at++] = uint8_t(c == '#'               ? GameRules::CONCRETE
                                  : c >= '1' && c <= '5' ? c - '0'
                                                         : Protocol::spec_to_num({&c, 1}));
    }
    return field;
}
inline Board rows_of(const Field& field) {   // from the highest one that holds a block
    Board out;
    for (size_t row = 0; row < GameRules::H; ++row) {
        std::string text;
        for (size_t col = 0; col < GameRules::W; ++col) {
            const int v = field[row * GameRules::W + col];
            const std::string letter = Protocol::num_to_spec(v);
            text += v == 0                   ? "."
                  : v <= 5                   ? std::to_string(v)
                  : v == GameRules::CONCRETE ? "#"
                  : letter.empty()           ? "?"
                                             : letter;
        }
        if (!out.empty() || text != std::string(GameRules::W, '.')) out.push_back(text);
    }
    return out;
}

class GameTest : public testing::Test, public Owner, public FakeTime {
protected:
    GameTest();
    ~GameTest() override;

    // Starts a round as a server would, but without one. We have seat 1 of `seats`.
    void start_room(
        const Map& cfg = {}, const char* mode = Protocol::MODE_ZELVARIN, std::initializer_list<int> seats = {1, 2}) {
        Net->mode = mode;
        Net->our_slot = 1;
        Net->players.clear();
        for (const int seat : seats) Net->players[seat] = {.nick = "P" + std::to_string(seat)};
        Game->start_networked_game(cfg);
    }
    void put(int type, int rot = 0, int col = 5, int row = 1) { Game->active = {type, rot, col, row, {}}; }
    void drop(int type, int rot, int col) {   // straight down
        put(type, rot, col);
        EXPECT_TRUE(Game->hard_drop());
    }
    void steps(int count) {
        for (int i = 0; i < count; ++i) frame();
    }

    ScratchFolder folder;
};
