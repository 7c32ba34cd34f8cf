// What happens to a CPU player's board besides its own pieces. Close to what happens to ours, but not the same: the
// differences are part of the game.
#include "game/block_bot.h"
#include "game/field_effects.h"
#include <algorithm>

namespace {
constexpr double BLACKOUT = 8, SHIELD = 12;                  // seconds
constexpr int RANDOM_CELLS = 12;
}

int BlockBot::clear_lines() {
    const auto rows = FieldEffects::full_rows(field);
    const size_t most = size_t(std::max(1, _rules->inventory_cap));
    for (const int row : rows)
        for (int col = 1; col <= BlockStack::W; ++col)
            if (const int v = FieldEffects::at(field, col, row); v >= 6)
                for (size_t i = 0; i < rows.size() && inventory.size() < most; ++i) inventory.push_back(v);
    for (const int row : rows) FieldEffects::remove_row(field, garbage, row);
    return int(rows.size());
}

void BlockBot::_insert_special_block() {
    std::vector<uint8_t*> colored;
    for (uint8_t& v : field)
        if (v >= 1 && v <= 5) colored.push_back(&v);
    if (!colored.empty()) *colored[size_t(rng.range(0, int(colored.size()) - 1))] = uint8_t(_rules->draw_special(_draw()));
}

void BlockBot::add_garbage(int rows, int mark) {
    if (!alive || rows <= 0) return;
    if (shield) {
        shield = false;
        shield_t = 0;
        return;
    }
    for (; rows > 0; --rows) {
        if (height() == BlockStack::H) alive = false;
        const int hole = rng.range(1, BlockStack::W);
        FieldEffects::push_garbage_row(field, garbage, hole, mark, _draw());
    }
}

void BlockBot::apply_special(int code, int mark) {
    if (!alive) return;
    if (shield && !FieldEffects::helps(code) && code != 20) {
        shield = false;
        return;
    }
    switch (code) {
        case 6:
            if (height() == BlockStack::H) alive = false;
            FieldEffects::push_random_row(field, garbage, mark, _draw());
            break;
        case 7: case 8: case 9: case 11: case 12: case 13: case 14: case 15: case 16: case 19:
            FieldEffects::apply(code, field, garbage, _draw(), RANDOM_CELLS);
            break;
        case 17: break;                                      // its next piece is as good as another
        case 18:
            _blackout_t = BLACKOUT;
            apply_difficulty(std::max(1, difficulty - 1));
            break;
        case 20:
            shield = true;
            shield_t = SHIELD;
            break;
        case 21:
            if (!_mutate_left) _mutate_left = MUTATE_PIECES;
            break;
        default: add_garbage(1);
    }
    for (size_t i = 0; i < field.size(); ++i)
        if (!field[i]) garbage[i] = 0;
    if (height() == BlockStack::H) alive = false;
}
