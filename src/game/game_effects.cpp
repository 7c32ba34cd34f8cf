// What specials and garbage rows do to our own field. CPU players have effects of their own, which differ.
// Every random choice is one range draw, in the order in which it is made here.
#include "game/game.h"
#include "base/clock.h"
#include "core/garbage_brand_ids.h"
#include <algorithm>

namespace {
uint8_t& at(Field& field, int col, int row) { return field[size_t(Protocol::idx(col, row))]; }
bool is_color(int v) { return v >= 1 && v <= 5; }

// Effects that move cells around take the garbage mark along inside the cell.
bool moves_cells(int code) { return code == 7 || code == 8 || code == 9 || (code >= 12 && code <= 16); }
void tag_garbage(Field& field, const Field& garbage) {
    for (size_t i = 0; i < field.size(); ++i)
        if (garbage[i] && is_color(field[i])) field[i] = uint8_t(field[i] + GameRules::GARBAGE_TAG + 8 * (std::min<int>(garbage[i], 16) - 1));
}
void untag_garbage(Field& field, Field& garbage) {
    for (size_t i = 0; i < field.size(); ++i) {
        const int tagged = field[i] - GameRules::GARBAGE_TAG;
        garbage[i] = tagged > 0 ? uint8_t(1 + tagged / 8) : 0;
        if (tagged > 0) field[i] = uint8_t(tagged % 8);
    }
}
}

int GameRules::stack_height(const Field& board) {
    const auto top = std::find_if(board.begin(), board.end(), [](uint8_t v) { return v != 0; });
    return H - int(top - board.begin()) / W;
}
float GameRules::fill_ratio_bottom(int rows) const {
    rows = std::clamp(rows, 1, H);
    const auto filled = std::count_if(field.end() - rows * W, field.end(), [](uint8_t v) { return v != 0; });
    return float(filled) / float(rows * W);
}

bool GameRules::shield_active() const { return _shield && now_ms() < _shield_until; }
bool GameRules::blackout_active() const { return now_ms() < _blackout_until; }
double GameRules::shield_remaining() const { return _shield ? double(std::max<int64_t>(0, _shield_until - now_ms())) / 1000 : 0; }
double GameRules::blackout_remaining() const { return double(std::max<int64_t>(0, _blackout_until - now_ms())) / 1000; }
void GameRules::set_blackout(int64_t until_ms) { blackout_changed.emit(_blackout_until = until_ms); }
void GameRules::_end_blackout() {
    if (_blackout_until) set_blackout(0);
}
void GameRules::_drop_shield() {
    _shield = false;
    _shield_until = 0;
    shield_changed.emit(false);
}

void GameRules::apply_special_local(int code, int from_slot) {
    if (dead || !(in_game || playing)) return;
    if (shield_active() && code != 20 && from_slot != Net->our_slot) {
        _drop_shield();
        special_event.emit(code, true);
        return;
    }
    const int game = _game_gen;
    if (moves_cells(code)) tag_garbage(field, garbage);
    _run_effect(code, from_slot);
    if (moves_cells(code)) untag_garbage(field, garbage);
    resolve_overlap();
    if (game != _game_gen) return;
    our_field_changed.emit();
    mark_assist_dirty();
    send_field(true);
    special_event.emit(code, true);
}

void GameRules::_run_effect(int code, int from_slot) {
    switch (code) {
        case 6: return _sp_add_line(1, _garbage_mark(from_slot));
        case 7: return _sp_clear_line();
        case 8: field = {}; return;
        case 9: return _sp_random_clear();
        case 10: return _sp_switch(from_slot);
        case 11: return _sp_clear_specials();
        case 12: return _sp_gravity();
        case 13: return _sp_quake();
        case 14: return _sp_bomb();
        case 15: return _sp_zebra();
        case 16: return _sp_left_gravity();
        case 17: return _sp_piece_change();
        case 18: return set_blackout(now_ms() + BLACKOUT_MS);
        case 19: return _sp_concrete();
        case 20:
            _shield = true;
            _shield_until = now_ms() + SHIELD_MS;
            return shield_changed.emit(true);
        case 21:
            if (!_mutate_left) _mutate_left = MUTATE_PIECES;
            return;
        default:
            if (code >= 22 && code <= 28) _capsule_effect(code);
    }
}

void GameRules::_push_rows_up() {
    for (Field* layer : {&field, &garbage}) {
        std::copy(layer->begin() + W, layer->end(), layer->begin());
        std::fill(layer->end() - W, layer->end(), 0);
    }
}

// Random rows: "Add Line", sudden death, and the heights that a room starts with.
void GameRules::_sp_add_line(int count, int mark) {
    for (; count > 0; --count) {
        if (field_height() >= H) return _player_dead();
        _push_rows_up();
        for (int blocks = 0; blocks < 1 || blocks > W - 1;) {
            blocks = 0;
            for (int col = 1; col <= W; ++col) {
                const int v = rng->randi_range(0, 5);
                at(field, col, H) = uint8_t(v);
                at(garbage, col, H) = uint8_t(v ? mark : 0);
                blocks += v > 0;
            }
        }
    }
}

void GameRules::_sp_clear_line() { _remove_row(H); }

void GameRules::_sp_random_clear() {
    for (int i = 0; i < 10; ++i) {
        const int col = rng->randi_range(1, W), row = rng->randi_range(1, H);
        at(field, col, row) = 0;
    }
}

void GameRules::_sp_switch(int from_slot) {
    const auto other = opp_fields.find(from_slot);
    if (from_slot != Net->our_slot && other != opp_fields.end()) {
        field = other->second;
        const auto layer = opp_garbage.find(from_slot);
        garbage = layer == opp_garbage.end() ? Field{} : layer->second;
    }
    _trim_to_16(field, garbage);
}
void GameRules::_trim_to_16(Field& board, Field& layer) {
    const int rows = stack_height(board) - 16;
    if (rows <= 0) return;
    for (Field* f : {&board, &layer}) {                      // the lowest rows go
        std::copy_backward(f->begin(), f->end() - rows * W, f->end());
        std::fill_n(f->begin(), rows * W, 0);
    }
}

void GameRules::_sp_clear_specials() {
    for (uint8_t& v : field)
        if (v >= 6 && v <= 21) v = uint8_t(rng->randi_range(1, 5));
}

void GameRules::_sp_gravity() {
    for (int col = 1; col <= W; ++col) {
        int to = H;
        for (int row = H; row >= 1; --row)
            if (const uint8_t v = std::exchange(at(field, col, row), 0)) at(field, col, to--) = v;
    }
    for (int row = 1; row <= H; ++row) {
        const uint8_t* cells = &at(field, 1, row);
        if (std::none_of(cells, cells + W, [](uint8_t v) { return v == 0 || v == CONCRETE; })) _remove_row(row);
    }
}

void GameRules::_sp_quake() {
    for (int row = 1; row <= H; ++row) {
        const int drawn = rng->randi_range(1, 22), shifts = (drawn <= 1) + (drawn <= 4) + (drawn <= 11);
        if (!shifts) continue;
        uint8_t* cells = &at(field, 1, row);
        if (rng->randi_range(1, 2) == 1) {
            std::copy(cells + shifts, cells + W, cells);
            std::fill_n(cells + W - shifts, shifts, 0);
        } else {
            std::copy_backward(cells, cells + W - shifts, cells + W);
            std::fill_n(cells, shifts, 0);
        }
    }
}

// A bomb throws the cells around it; one that lands on a cell not scanned yet explodes in turn.
void GameRules::_sp_bomb() {
    for (int col = 1; col <= W; ++col)
        for (int row = 1; row <= H; ++row) {
            if (at(field, col, row) != 14) continue;
            at(field, col, row) = uint8_t(rng->randi_range(1, 5));
            for (int c = std::max(1, col - 1); c <= std::min(W, col + 1); ++c)
                for (int r = std::max(1, row - 1); r <= std::min(H, row + 1); ++r) {
                    const int to_col = rng->randi_range(1, W), to_row = rng->randi_range(1, H);
                    at(field, to_col, to_row <= 6 ? to_row + 6 : to_row) = at(field, c, r);
                    at(field, c, r) = 0;
                }
        }
}

void GameRules::_sp_zebra() {
    for (int col = rng->randi_range(0, 1) ? 1 : 2; col <= W; col += 2)
        for (int row = 1; row <= H; ++row) at(field, col, row) = 0;
}

void GameRules::_sp_left_gravity() {
    for (int row = 1; row <= H; ++row) {
        uint8_t* cells = &at(field, 1, row);
        std::fill(std::remove(cells, cells + W, 0), cells + W, 0);
    }
}

void GameRules::_sp_piece_change() {
    if (active.type) {
        const int type = _random_piece(*rng);
        active = {type, active.rot < Pieces::rotation_count(type) ? active.rot : 0, active.col, active.row, {}};
        active.col = _inside_walls(active_cells(), active.col);
        active_changed.emit();
    } else if (!next_types.empty()) {
        next_types[0] = _random_piece(*rng);
        if (!next_rots.empty()) next_rots[0] = rng->randi_range(0, Pieces::rotation_count(next_types[0]) - 1);
        preview_changed.emit();
    }
}

void GameRules::_sp_concrete() {
    std::vector<int> rows;
    for (int row = 1; row <= H; ++row)
        if (std::any_of(&at(field, 1, row), &at(field, 1, row) + W, [](uint8_t v) { return v != 0; })) rows.push_back(row);
    if (rows.empty()) return;
    uint8_t* cells = &at(field, 1, rows[size_t(rng->randi_range(0, int(rows.size()) - 1))]);
    std::replace_if(cells, cells + W, [](uint8_t v) { return v != 0; }, uint8_t(CONCRETE));
}

void GameRules::add_lines(int count, bool attack, int mark) {
    if (dead || !(in_game || playing)) return;               // one that arrives after the end has no effect
    if (attack && shield_active()) {
        _drop_shield();
        special_event.emit(6, true);
        return;
    }
    const int game = _game_gen;
    for (int i = 0; i < count; ++i) {
        if (field_height() >= H) {
            _player_dead();
            break;
        }
        _push_rows_up();
        const int hole = _next_garbage_hole();
        for (int col = 1; col <= W; ++col) {
            if (col == hole) continue;
            at(field, col, H) = uint8_t(rng->randi_range(1, 5));
            at(garbage, col, H) = uint8_t(mark);
        }
    }
    if (episode) episode->rows_in += count;
    resolve_overlap();
    if (game != _game_gen) return;
    garbage_added.emit(count);
    our_field_changed.emit();
    mark_assist_dirty();
    send_field(true);
}

int GameRules::_next_garbage_hole() {
    if (!_online() || !Net->clean_garbage) return rng->randi_range(1, W);
    if (!_gb_hole_col || rng->randi_range(0, 99) < Net->hole_change_chance) _gb_hole_col = rng->randi_range(1, W);
    return _gb_hole_col;
}

int GameRules::_garbage_mark(int from_slot) const {
    if (from_slot <= 0 || from_slot == Net->our_slot) return 1;
    const auto flair = Net->flair.find(from_slot);
    return flair == Net->flair.end() ? 1 : garbage_value_for(flair->second.garbage);
}

void GameRules::_timed_add_line() {
    _sp_add_line(1);
    if (dead) return;
    resolve_overlap();
    our_field_changed.emit();
    send_field(true);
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

void GameRules::build_garbage(int rows) {
    for (int row = H; row > H - std::min(rows, H); --row) {
        const int hole = rng->randi_range(1, W);
        for (int col = 1; col <= W; ++col) at(field, col, row) = uint8_t(col == hole ? 0 : rng->randi_range(1, 5));
    }
    our_field_changed.emit();
}
