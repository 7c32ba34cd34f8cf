// The sequence of pieces, their entry, rotation and collisions.
#include "game/game.h"
#include <algorithm>
#include <numeric>

void GameRules::_fill_next_queue() {
    while (next_types.size() < 3) {
        const bool fixed = !daily.seq.empty();
        const int type = fixed ? daily.deal() : _random_piece(*piece_rng);
        if (!type) break;                    // a fixed sequence is over
        const bool turned = fixed || !srs;   // one draw, also for the O with its single state
        next_types.push_back(type);
        next_rots.push_back(turned ? piece_rng->randi_range(0, Pieces::rotation_count(type, srs) - 1) : 0);
    }
    preview_changed.emit();
}

void GameRules::deal_anew(int64_t from_ms) {
    active = {};
    _buf_rot = 0;
    _dropped_ms = from_ms;
    next_types.clear();
    next_rots.clear();
    _bag.clear();
    _fill_next_queue();
}

int GameRules::_random_piece(DelphiRandom& source) {
    const bool mixed = map.on && std::any_of(piece_weights.begin() + 2, piece_weights.end(), [this](int weight) {
        return weight != piece_weights[1];
    });
    if (srs && !mixed) return _bag_next();   // a bag deals all seven types, whatever weights a map has
    const int total = std::accumulate(piece_weights.begin() + 1, piece_weights.end(), 0);

    // Nobody waits for an I for ever. This rule uses only counts that are the same for all players of a sequence, and
    // draws no random number.
    if (pieces_dropped > 10 && std::find(next_types.begin(), next_types.end(), Pieces::STICK) == next_types.end()) {
        const double want = (total > 0 ? piece_weights[Pieces::STICK] * 100.0 / total : 0.0) - 2.0;
        if (want > 0 && _sticks_spawned * 100.0 / pieces_dropped < want) return Pieces::STICK;
    }
    const int drawn = source.randi_range(1, std::max(1, total));
    int sum = 0;
    for (int type = 1; type <= Pieces::TYPE_COUNT; ++type)
        if (drawn <= (sum += piece_weights[size_t(type)])) return type;
    return 1;
}

int GameRules::_bag_next() {
    if (_bag.empty()) {
        _bag = {1, 2, 3, 4, 5, 6, 7};
        for (int i = 6; i > 0; --i) std::swap(_bag[size_t(i)], _bag[size_t(piece_rng->randi_range(0, i))]);
    }
    const int type = _bag.front();
    _bag.erase(_bag.begin());
    return type;
}

void GameRules::_spawn_next() {
    if (next_types.empty()) _fill_next_queue();
    if (next_types.empty()) {   // a fixed sequence is over
        active = {};
        return;
    }
    const int type = next_types.front();
    const int rot = next_rots.empty() ? 0 : next_rots.front();
    next_types.erase(next_types.begin());
    if (!next_rots.empty()) next_rots.erase(next_rots.begin());
    _fill_next_queue();
    _spawn_type(type, rot);
}

void GameRules::_spawn_type(int type, int spawn_rot) {
    _torn = false;
    active = {type, 0, 5, 1, {}};
    if (_mutate_left > 0 && !same_pieces) {
        active.mut = Pieces::mutant(type, srs, [this](size_t places) { return rng->randi() % places; });
        --_mutate_left;
    }
    const int states = _active_rot_count();
    active.rot = (spawn_rot % states + states) % states;
    can_hold = true;
    _down_check = false;
    ++pieces_dropped;
    if (type == Pieces::STICK) ++_sticks_spawned;
    piece_spawned.emit();
    assist.piece_came();
    stats_changed.emit();
    active_changed.emit();
    if (!active.type) return;   // a handler ended the game
    if (!_can_move(0, 0)) return _player_dead();
    if (const int dir = std::exchange(_buf_rot, 0)) rotate(dir);
}

void GameRules::rotate_next(int dir) {
    if (!playing || paused || dead || next_types.empty() || next_rots.empty() || !enhanced_features()) return;
    const int states = Pieces::rotation_count(next_types[0], srs);
    if (states < 2) return;
    next_rots[0] = (next_rots[0] + dir + states) % states;
    preview_changed.emit();
}

const Cells& GameRules::_active_cells_rot(int rot) const {
    return active.mut.empty() ? Pieces::cells(active.type, rot, srs) : active.mut[size_t(rot) % active.mut.size()];
}
const Cells& GameRules::active_cells() const { return _active_cells_rot(active.rot); }
FieldCells GameRules::piece_cells() const {
    FieldCells out;
    if (!active.type) return out;
    for (const Cell& cell : active_cells()) out.push_back({wrap_col(active.col + cell.x), active.row + cell.y, cell.v});
    return out;
}
int GameRules::middle_col() const {
    if (!active.type) return W / 2;
    std::set<int> columns;
    for (const Cell& cell : active_cells()) columns.insert(active.col + cell.x);
    return columns.empty() ? W / 2 : wrap_col(*std::next(columns.begin(), std::ptrdiff_t(columns.size() / 2)));
}
int GameRules::_active_rot_count() const {
    return active.mut.empty() ? Pieces::rotation_count(active.type, srs) : int(active.mut.size());
}

// The most frequent test of all, so it allocates nothing. Cells above the top never meet a block.
bool GameRules::collides(const Cells& cells, int col, int row) const {
    const bool wraps = orbit.on;
    for (const Cell& cell : cells) {
        int c = col + cell.x;
        const int r = row + cell.y;
        if (r > H) return true;
        if (wraps) c = wrap_col(c);
        else if (c < 1 || c > W) return true;
        if (r >= 1 && field[size_t(Protocol::idx(c, r))]) return true;
    }
    return false;
}

int GameRules::ghost_row() const {
    int row = active.row;
    if (active.type)
        while (!collides(active_cells(), active.col, row + 1)) ++row;
    return row;
}

void GameRules::rotate(int dir) {
    if (!lesson.allows("rotate")) return;
    if (tricks.on("clothesline")) {
        move_blocked.emit(0, 0);
        if (active.type) tricks.felt.emit("clothesline", 0);
        return;
    }
    if (_torn) return;
    if (!can_act()) {
        if (playing && !dead && !paused && !active.type && !classic_server()) _buf_rot = dir;
        return;
    }
    const int states = _active_rot_count();
    if (states <= 1) return;
    assist.piece_turned();
    ++moves_made;

    const int rot = (active.rot + dir + states) % states;
    if (active.mut.empty() && srs) {
        for (const Kick kick : Pieces::srs_kicks(active.type, active.rot, rot))
            if (_turn_to(rot, active.col + kick.dx, active.row + kick.dy, kick.dx, kick.dy)) return;
        return;
    }

    const int col = _inside_walls(_active_cells_rot(rot), active.col);
    if (_turn_to(rot, col, active.row, col - active.col, 0) || classic_server()) return;
    for (auto [dx, dy] : {Kick{-1, 0}, Kick{1, 0}, Kick{0, -1}, Kick{-1, -1}, Kick{1, -1}, Kick{-2, 0}, Kick{2, 0}})
        if (_turn_to(rot, col + dx, active.row + dy, dx, dy)) return;
}

bool GameRules::_turn_to(int rot, int col, int row, int dx, int dy) {
    if (collides(_active_cells_rot(rot), col, row)) return false;
    active.rot = rot;
    active.col = col;
    active.row = row;
    active_changed.emit();
    if (dx || dy) piece_kicked.emit(dx, dy);
    return true;
}

// A shape that passes a wall is set back inside. Where the field wraps there are no walls.
int GameRules::_inside_walls(const Cells& cells, int col) const {
    if (orbit.on || cells.empty()) return col;
    const auto [least, most] =
        std::minmax_element(cells.begin(), cells.end(), [](auto& a, auto& b) { return a.x < b.x; });
    if (col + most->x > W) col = W - most->x;
    if (col + least->x < 1) col = 1;
    return col;
}

void GameRules::load_tspin() {
    if (online() || !playing || dead) return;
    srs = true;
    _bag.clear();
    field = {};
    const auto fill = [this](int row, std::initializer_list<int> holes) {
        for (int col = 1; col <= W; ++col)
            if (std::find(holes.begin(), holes.end(), col) == holes.end()) field[size_t(Protocol::idx(col, row))] = 2;
    };
    for (int row = 16; row <= 21; ++row) fill(row, {5, 6, 7});
    field[size_t(Protocol::idx(7, 20))] = 2;
    fill(22, {6});
    _buf_rot = 0;
    next_types = {1, 1, 1};
    next_rots = {0, 0, 0};
    our_field_changed.emit();
    preview_changed.emit();
    _spawn_type(1);
}
