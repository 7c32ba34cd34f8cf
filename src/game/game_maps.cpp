// Designed maps and the generated maze.
#include "game/game.h"
#include <algorithm>

const List& GameRules::_load_maps() { return _maps_cache; }
Map GameRules::pick_random_map() { return {}; }
void GameRules::_build_map_stack() {}
void GameRules::_apply_map_rules(const Map&) {}
void GameRules::_apply_map_to_game() {}
void GameRules::_build_generated_maze() {}
void GameRules::_step_map(int64_t) {}

Field GameRules::_map_layout(const List& rows) {
    Field board{};
    for (size_t row = 0; row < std::min(rows.size(), size_t(H)); ++row) {
        const std::string text = rows[row].text();
        for (size_t col = 0; col < std::min(text.size(), size_t(W)); ++col) {
            const char c = text[col];
            board[row * W + col] = uint8_t(c >= '0' && c <= '5' ? c - '0' : Protocol::spec_to_num({&c, 1}));
        }
    }
    return board;
}
