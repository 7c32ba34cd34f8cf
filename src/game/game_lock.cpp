// A piece comes to rest: lock, line clear, what it sends, combos, levels. The order is a contract.
#include "game/game.h"
#include "game/field_effects.h"
#include "net/classic_rows.h"
#include "net/net.h"
#include <algorithm>
#include <cmath>

// Writes the cells that lie inside the field and gives them back.
static FieldCells settle(Field& field, const FieldCells& cells) {
    FieldCells out;
    for (const FieldCell& cell : cells) {
        if (cell.col < 1 || cell.col > GameRules::W || cell.row < 1 || cell.row > GameRules::H) continue;
        field[size_t(Protocol::idx(cell.col, cell.row))] = uint8_t(cell.v);
        out.push_back(cell);
    }
    return out;
}

void GameRules::_lock_piece() {
    if (orbit.on && _try_seam_tear()) return;
    const int game = _game_gen;
    const FieldCells cells = settle(field, piece_cells());
    active = {};
    _torn = false;
    orbit.piece_locked();
    piece_locked.emit();
    piece_settled.emit(cells);
    our_field_changed.emit();

    const int cleared = _clear_lines();
    if (game != _game_gen) return;   // the end of this game began the next one
    orbit.rows_cleared(cleared);
    _update_combo(cleared);
    if (cleared > 0) _maybe_level_up();
    our_field_changed.emit();
    send_field(cleared > 0);
    _dropped_ms = clock_ms();
    solo().locked(*this);
}

// ---- The seam. In Orbit the field wraps round, so a piece can lie across both walls and land with one side only.

// The piece's cells by lap round the field.
static std::map<int, Cells> seam_parts(const GameRules& game) {
    std::map<int, Cells> laps;
    if (game.active.type)
        for (const Cell& cell : game.active_cells()) {
            const float lap = std::floor(float(game.active.col + cell.x - 1) / GameRules::W);
            laps[int(lap)].push_back(cell);
        }
    return laps;
}

bool GameRules::piece_straddles_seam() const { return orbit.on && seam_parts(*this).size() > 1; }

bool GameRules::_try_seam_tear() {
    const auto parts = seam_parts(*this);
    Cells live;
    FieldCells stuck;
    for (const auto& [lap, cells] : parts) {
        if (!collides(cells, active.col, active.row + 1)) live.insert(live.end(), cells.begin(), cells.end());
        else
            for (const Cell& cell : cells)
                stuck.push_back({wrap_col(active.col + cell.x), active.row + cell.y, cell.v});
    }
    if (live.empty() || stuck.empty()) return false;

    const int game = _game_gen;
    const FieldCells settled = settle(field, stuck);
    active.mut = {live};
    active.rot = 0;
    _torn = true;
    can_hold = _down_check = false;
    _moved_down_ms = clock_ms();
    piece_settled.emit(settled);
    our_field_changed.emit();
    const int cleared = _clear_lines();
    if (game != _game_gen || !in_game) return true;
    orbit.rows_cleared(cleared);
    _update_combo(cleared);
    if (cleared > 0) {
        _maybe_level_up();
        resolve_overlap();   // blocks that came down may overlap what is left of the piece
    }
    our_field_changed.emit();
    send_field(cleared > 0);
    return true;
}

// ---- Rows

int GameRules::_clear_lines() {
    const std::vector<int> rows = FieldEffects::full_rows(field);
    if (rows.empty()) return 0;
    const int count = int(rows.size());

    for (const int row : rows)
        for (int col = 1; col <= W; ++col)
            if (const int v = field[size_t(Protocol::idx(col, row))]; v >= Protocol::FIRST_SPECIAL)
                _insert_special(v, count);
    cleared_cells.clear();
    cleared_garbage.clear();
    for (const int row : rows)
        for (int col = 1; col <= W; ++col) {
            const size_t at = size_t(Protocol::idx(col, row));
            cleared_cells.push_back({col, row, field[at]});
            if (garbage[at] > 1) cleared_garbage.push_back({col, row, garbage[at]});
        }
    // From the top, so that the numbers below stay right
    for (const int row : rows) FieldEffects::remove_row(field, garbage, row);

    total_lines += count;
    lines_cleared += count;
    if (count >= 4) ++g_tetris;
    const int game = _game_gen;
    solo().cleared(*this, count, rows);
    if (!in_game || game != _game_gen) return count;
    _place_specials_if_due();
    lines_event.emit(count, rows);
    solo().after_clear(*this, count);
    if (classic && count >= 2) _send_cleared(count);
    stats_changed.emit();
    return count;
}

void GameRules::_send_cleared(int count) {
    const int rows = classic_rows(count);
    solo().rows_sent(*this, rows);
    if (!online()) attack_made.emit(0, -rows);
    else if (!Net->sniper_mode && !tricks.on("brimstone")) {
        Net->send_lines_to_all(count, rows);
        attack_made.emit(0, -rows);
    }
    if (local_vs) local_vs->player_sent(rows);
    else send_rows_to_bots(rows, own_garbage_mark());
}

void GameRules::_update_combo(int count) {
    if (count == 0) {
        _combo = 0;
        return;
    }
    best_combo = std::max(best_combo, ++_combo);
    if (_combo >= 2) clear_notice.emit(tr("%d× COMBO", _combo), "combo", _combo);
    if (count >= 4) {
        best_b2b = std::max(best_b2b, ++_b2b);
        if (_b2b >= 2) clear_notice.emit(tr("BACK-TO-BACK ×%d", _b2b), "b2b", _b2b + 2);
    } else _b2b = 0;
    if (field == Field{}) clear_notice.emit(tr("ALL CLEAR"), "allclear", 9);
    if (!versus_active()) return;
    Net->send_vs_clear(count);
    if (versus_active()) tricks.fill_meter(count, _combo, _b2b);
}

void GameRules::_maybe_level_up() {
    const int64_t steps = std::max(0, total_lines - _level_lines_base) / lines_per_level;
    _change_level(int(std::clamp<int64_t>(start_level + steps * level_inc, INT32_MIN, INT32_MAX)));
}
void GameRules::_change_level(int to) {
    if (to == level) return;
    level = to;
    _player_levels[Net->our_slot] = level;
    _apply_room_speed();
    level_changed.emit(level);
    if (online()) Net->send_level(level);
}
void GameRules::_on_player_level(int slot, int to) {
    _player_levels[slot] = to;
    if (in_game && average_levels) _apply_room_speed();
}

void GameRules::_apply_room_speed() { grav_interval_ms = _interval_for_level(_speed_level()); }

int GameRules::_speed_level() const {
    if (!average_levels || !online()) return level;
    std::vector<int> seats;
    for (auto& [slot, player] : Net->players) seats.push_back(slot);
    if (Net->our_slot > 0 && !Net->is_spectating && !Net->players.contains(Net->our_slot))
        seats.push_back(Net->our_slot);
    if (seats.empty()) return level;
    int64_t sum = 0;
    for (const int slot : seats) {
        const auto known = _player_levels.find(slot);
        sum += known == _player_levels.end() ? start_level : known->second;
    }
    return int(sum / int64_t(seats.size()));
}

int GameRules::_interval_for_level(int lv) const {
    return std::max(map.on ? 30 : 1, 1000 - 10 * std::clamp(lv, 0, 100));
}
