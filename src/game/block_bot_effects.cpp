// What happens to a CPU player's board besides its own pieces. Close to what happens to ours, but not the same: the
// differences are part of the game.
#include "game/block_bot.h"
#include "game/field_effects.h"
#include <algorithm>

namespace {
constexpr double BLACKOUT_S = 8, SHIELD_S = 12;
constexpr int RANDOM_CELLS = 12;
}

int BlockBot::clear_lines() {
    const auto rows = FieldEffects::full_rows(field);
    const size_t most = size_t(std::max(1, _rules->inventory_cap));
    for (const int row : rows)
        for (int col = 1; col <= BlockStack::W; ++col)
            if (const int v = FieldEffects::at(field, col, row); v >= Protocol::FIRST_SPECIAL)
                for (size_t i = 0; i < rows.size() && inventory.size() < most; ++i) inventory.push_back(v);
    for (const int row : rows) FieldEffects::remove_row(field, garbage, row);
    return int(rows.size());
}

void BlockBot::_insert_special_block() {
    std::vector<uint8_t*> colored;
    for (uint8_t& v : field)
        if (v >= 1 && v <= 5) colored.push_back(&v);
    if (!colored.empty())
        *colored[size_t(rng.range(0, int(colored.size()) - 1))] = uint8_t(_rules->draw_special(_draw()));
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
    if (shield && !FieldEffects::helps(code) && code != Special::SHIELD) {
        shield = false;
        return;
    }
    switch (code) {
        case Special::ADD_LINE:
            if (height() == BlockStack::H) alive = false;
            FieldEffects::push_random_row(field, garbage, mark, _draw());
            break;
        case Special::CLEAR_LINE:
        case Special::NUKE:
        case Special::RANDOM_CLEAR:
        case Special::CLEAR_SPECIALS:
        case Special::GRAVITY:
        case Special::QUAKE:
        case Special::BOMB:
        case Special::ZEBRA:
        case Special::LEFT_GRAVITY:
        case Special::CONCRETE: FieldEffects::apply(code, field, garbage, _draw(), RANDOM_CELLS); break;
        case Special::PIECE_CHANGE: break;   // its next piece is as good as another
        case Special::BLACKOUT:
            _blackout_t = BLACKOUT_S;
            apply_difficulty(std::max(1, difficulty - 1));
            break;
        case Special::SHIELD:
            shield = true;
            shield_t = SHIELD_S;
            break;
        case Special::MUTATION:
            if (!_mutate_left) _mutate_left = MUTATE_PIECES;
            break;
        default: add_garbage(1);
    }
    for (size_t i = 0; i < field.size(); ++i)
        if (!field[i]) garbage[i] = 0;
    if (height() == BlockStack::H) alive = false;
}
