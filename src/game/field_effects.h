// What rising rows and specials do to a field, ours or a CPU player's. Every random choice is one draw, in the order
// in which it is made here: players who share a seed draw alike.
#pragma once
#include "net/protocol_field.h"
#include <functional>
#include <vector>

namespace FieldEffects {

using Draw = std::function<int(int low, int high)>;          // both included

inline uint8_t& at(Field& field, int col, int row) { return field[size_t(Protocol::idx(col, row))]; }
int stack_height(const Field&);
std::vector<int> full_rows(const Field&);                    // from the top; a row with concrete never counts

void remove_row(Field&, Field& garbage, int row);            // what is above moves down
void push_garbage_row(Field&, Field& garbage, int hole, int mark, const Draw&);
void push_random_row(Field&, Field& garbage, int mark, const Draw&);   // neither empty nor full

constexpr bool helps(int special) { return special == 7 || special == 8 || special == 12 || special == 16; }   // whoever's field it hits

// The specials that change cells and nothing else: 7 to 9, 11 to 16 and 19. Garbage marks travel with their cells.
void apply(int special, Field&, Field& garbage, const Draw&, int random_cells);   // how many cells 9 takes

}
