// Rounds as a seed, the player's inputs, and a checksum after every lock. A file in tests/game/rounds/ begins with how
// the round starts, as JSON; every other line is one piece: inputs, then the checksum. A number waits as many steps.
//
//   l r  move             c x  turn clockwise, back    s h  soft, hard drop     o   hold     n  turn the next piece
//   L R  far left, right  !    special on ourselves    >    on a target         d   thrown away
//   ga   garbage arrives (a: 1 row, b: 2 …)            ia   a special arrives, by its letter
//
// Rounds are kept: a change that breaks one parts players of different versions. When a rule is meant to change, record
// anew with RECORD_ROUNDS=1 game_test --gtest_filter='RecordedRounds.*'
#pragma once
#include "base/frame.h"
#include "base/frame_loop.h"
#include "base/value.h"
#include <string>

void start_recorded(const Map& start);
void play_inputs(FakeTime&, std::string_view inputs);
std::string checksum();   // of all that players share or see
// Low and flat, and now and then something else; gives the inputs
std::string play_piece(FakeTime&, uint32_t& chance);
