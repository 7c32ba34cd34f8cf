// What specials and garbage rows do to our own field, and to us.
#include "game/game.h"
#include "core/garbage_brand_ids.h"
#include "game/field_effects.h"
#include "net/net.h"
#include <algorithm>

static constexpr int BLACKOUT_MS = 8000;
static constexpr int RANDOM_CELLS = 10;   // how many cells "Random Blocks Clear" takes

int GameRules::stack_height(const Field& board) { return FieldEffects::stack_height(board); }
float GameRules::fill_ratio_bottom(int rows) const {
    rows = std::clamp(rows, 1, H);
    const auto filled = std::count_if(field.end() - rows * W, field.end(), [](uint8_t v) { return v != 0; });
    return float(filled) / float(rows * W);
}

void GameRules::apply_special_local(int code, int from_slot) {
    if (dead || !(in_game || playing)) return;
    if (lasting.shield() && code != Special::SHIELD && from_slot != Net->our_slot) {
        lasting.drop_shield();
        special_event.emit(code, true);
        return;
    }
    const int game = _game_gen;
    _run_effect(code, from_slot);
    resolve_overlap();
    if (game != _game_gen) return;
    our_field_changed.emit();
    assist.board_changed();
    send_field(true);
    special_event.emit(code, true);
}

static void fire_laser(GameRules& game) {   // down the piece's column
    const int col = std::clamp(game.middle_col(), 1, GameRules::W);
    game.laser_fired.emit(col);
    for (int row = 1; row <= GameRules::H; ++row) {
        const size_t at = size_t(Protocol::idx(col, row));
        if (game.field[at] != GameRules::CONCRETE) game.field[at] = game.garbage[at] = 0;
    }
}

void GameRules::_run_effect(int code, int from_slot) {
    switch (code) {
        case Special::ADD_LINE: return _sp_add_line(1, _garbage_mark(from_slot));
        case Special::SWITCH: return _sp_switch(from_slot);
        case Special::PIECE_CHANGE: return _sp_piece_change();
        case Special::BLACKOUT: return lasting.darken(BLACKOUT_MS);
        case Special::SHIELD: return lasting.raise_shield();
        case Special::MUTATION:
            if (!_mutate_left) _mutate_left = BlockBot::MUTATE_PIECES;
            return;
        case Special::LASER: return fire_laser(*this);
        case Special::SLOW: return lasting.slow_down();
        default:
            if (Special::is_capsule(code)) orbit.use(code);
            else FieldEffects::apply(code, field, garbage, _draw(), RANDOM_CELLS);
    }
}

// Random rows: "Add Line", sudden death, and the heights that a room starts with.
void GameRules::_sp_add_line(int count, int mark) {
    for (; count > 0; --count) {
        if (field_height() >= H) return _player_dead();
        FieldEffects::push_random_row(field, garbage, mark, _draw());
    }
}

void GameRules::_sp_switch(int from_slot) {
    const auto other = opp_fields.find(from_slot);
    if (from_slot != Net->our_slot && other != opp_fields.end()) {
        field = other->second;
        const auto layer = opp_garbage.find(from_slot);
        garbage = layer == opp_garbage.end() ? Field{} : layer->second;
    }
    FieldEffects::trim(field, garbage, FieldEffects::MOST_SWITCHED);
}
void GameRules::_sp_piece_change() {
    if (active.type) {
        const int type = _random_piece(*rng);
        active = {type, active.rot < Pieces::rotation_count(type, srs) ? active.rot : 0, active.col, active.row, {}};
        active.col = _inside_walls(active_cells(), active.col);
        active_changed.emit();
    } else if (!next_types.empty()) {
        next_types[0] = _random_piece(*rng);
        if (!next_rots.empty()) next_rots[0] = rng->randi_range(0, Pieces::rotation_count(next_types[0], srs) - 1);
        preview_changed.emit();
    }
}

void GameRules::add_lines(int count, bool attack, int mark) {
    if (dead || !(in_game || playing)) return;   // rows that arrive after the end have no effect
    if (attack && lasting.shield()) {
        lasting.drop_shield();
        special_event.emit(Special::ADD_LINE, true);
        return;
    }
    const int game = _game_gen;
    for (int i = 0; i < count; ++i) {
        if (field_height() >= H) {
            _player_dead();
            break;
        }
        FieldEffects::push_garbage_row(field, garbage, _next_garbage_hole(), mark, _draw());
    }
    if (mission.runner) mission.runner->rows_in += count;
    resolve_overlap();
    if (game != _game_gen) return;
    garbage_added.emit(count);
    our_field_changed.emit();
    assist.board_changed();
    send_field(true);
}

int GameRules::_next_garbage_hole() {
    if (!online() || !Net->clean_garbage) return rng->randi_range(1, W);
    if (!_gb_hole_col || rng->randi_range(0, 99) < Net->hole_change_chance) _gb_hole_col = rng->randi_range(1, W);
    return _gb_hole_col;
}

int GameRules::_garbage_mark(int from_slot) const {
    if (from_slot <= 0 || from_slot == Net->our_slot) return 1;
    const auto flair = Net->flair.find(from_slot);
    return flair == Net->flair.end() ? 1 : garbage_value_for(flair->second.garbage);
}

void GameRules::resolve_overlap() {
    if (!active.type || _can_move(0, 0)) return;
    while (active.row >= 1 && !_can_move(0, 0)) --active.row;
    if (active.row < 1) {
        active.row = 1;
        return _player_dead();
    }
    active_changed.emit();
    if (active.type) _lock_piece();
}
