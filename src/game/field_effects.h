// What rising rows and specials do to a field, ours or a CPU player's. Every random choice takes one draw, always in
// the same order, so that players who share a seed draw alike.
#pragma once
#include "game/special_codes.h"
#include "net/protocol_field.h"
#include <functional>
#include <vector>

namespace FieldEffects {

using Draw = std::function<int(int low, int high)>;   // both included

inline uint8_t& at(Field& field, int col, int row) { return field[size_t(Protocol::idx(col, row))]; }
int stack_height(const Field&);
std::vector<int> full_rows(const Field&);   // from the top; a row with concrete never counts

void remove_row(Field&, Field& garbage, int row);   // what is above moves down
constexpr int MOST_SWITCHED = 16;                   // rows that stay of a board that players swap
void trim(Field&, Field& garbage, int rows);        // takes out the lowest rows until so many are left
void push_garbage_row(Field&, Field& garbage, int hole, int mark, const Draw&);
void push_random_row(Field&, Field& garbage, int mark, const Draw&);   // neither empty nor full

constexpr bool helps(int special) {   // good for the player whose field it hits
    return special == Special::CLEAR_LINE || special == Special::NUKE || special == Special::GRAVITY
        || special == Special::LEFT_GRAVITY;
}

// Applies a special that changes cells and nothing else; others have no effect here. Garbage marks travel with their
// cells. random_cells: how many cells RANDOM_CLEAR takes
void apply(int special, Field&, Field& garbage, const Draw&, int random_cells);

}
