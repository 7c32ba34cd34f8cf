#include "game/local_versus.h"
#include "core/cosmetics.h"
#include "game/field_effects.h"
#include <algorithm>
#include <numeric>

namespace {
constexpr int W = Protocol::FIELD_WIDTH, H = Protocol::FIELD_HEIGHT;
constexpr int SPAWN_COL = 5, PREVIEWS = 3, LINES_PER_LEVEL = 5, QUAD = 4;
constexpr double LOCK_S = 0.45, SLOWEST = 0.75, FASTEST = 0.12, PER_LEVEL = 0.88, FOG_S = 8;
constexpr int ROWS_SENT[] = {0, 0, 1, 2, 4};   // by rows cleared
// From Protocol::FIRST_SPECIAL on
constexpr int SPECIAL_WEIGHTS[] = {19, 12, 3, 13, 3, 12, 6, 11, 10, 3, 8, 5, 12, 10, 8};
constexpr Kick CLASSIC_KICKS[] = {{0, 0}, {-1, 0}, {1, 0}, {-2, 0}, {2, 0}};

int draw_special(Random& random) {
    int left = random.range(1, std::accumulate(std::begin(SPECIAL_WEIGHTS), std::end(SPECIAL_WEIGHTS), 0)), i = 0;
    while ((left -= SPECIAL_WEIGHTS[i]) > 0) ++i;
    return Protocol::FIRST_SPECIAL + i;
}
}

// ---- Players and pieces

LocalVersus::Player::Player(int number, const Rules& rules, Random own, Random pieces)
    : board(number, 3, 3, own), _pieces(pieces) {
    board.specials_enabled = rules.specials;
}
LocalVersus::LocalVersus(Rules rules, Random random) : LocalVersus(rules, random, random.next()) {}
LocalVersus::LocalVersus(Rules rules, Random& random, uint64_t pieces)
    : rules(rules), players{{1, rules, Random(random.next()), Random(pieces)},
                        {2, rules, Random(random.next()), rules.same_pieces ? Random(pieces) : Random(random.next())}} {
    for (Player& p : players) {
        while (p.nexts.size() < PREVIEWS) p.nexts.push_back(_next_type(p));
        _spawn(p);
    }
}

int LocalVersus::_next_type(Player& p) {
    if (!rules.srs) return p._pieces.range(1, Pieces::TYPE_COUNT);
    if (p._bag.empty()) {
        p._bag.resize(Pieces::TYPE_COUNT);
        std::iota(p._bag.begin(), p._bag.end(), 1);
        p._pieces.shuffle(p._bag);
    }
    const int type = p._bag.back();
    p._bag.pop_back();
    return type;
}
int LocalVersus::_states(int type) const {   // how many turns lead back to the first state
    int count = 1;
    while (&Pieces::cells(type, count, rules.srs) != &Pieces::cells(type, 0, rules.srs)) ++count;
    return count;
}

void LocalVersus::_spawn(Player& p) {
    p.piece = {p.nexts.front(), 0, SPAWN_COL, 1, {}};
    p.nexts.erase(p.nexts.begin());
    p.nexts.push_back(_next_type(p));
    p.can_hold = true;
    p.resting = false;
    p.drop_t = p.lock_t = 0;
    if (!_fits(p, p.piece)) _lose(p);
}

bool LocalVersus::_fits(const Player& p, const Piece& piece) const {
    const Cells& cells = Pieces::cells(piece.type, piece.rot, rules.srs);
    return std::all_of(cells.begin(), cells.end(), [&](const Cell& cell) {
        const int col = piece.col + cell.x, row = piece.row + cell.y;
        return col >= 1 && col <= W && row <= H && (row < 1 || !p.board.field[size_t(Protocol::idx(col, row))]);
    });
}
int LocalVersus::landing_row(const Player& p) const {
    int row = p.piece.row;
    while (p.piece.type && _fits(p, row + 1)) ++row;
    return row;
}
double LocalVersus::row_seconds(int level) {
    double seconds = SLOWEST;
    for (int i = 1; i < level && seconds > FASTEST; ++i) seconds *= PER_LEVEL;
    return std::max(seconds, FASTEST);
}

// ---- Time

void LocalVersus::step(double seconds) {
    if (_paused) return;
    for (Player& p : players) p.fog = std::max(0., p.fog - seconds);
    if (state == over) over_s += seconds;
    if (state == count && (left -= seconds) <= 0) state = play;
    else if (state == play)
        for (Player& p : players) {
            if (p.board.shield && (p.board.shield_t -= seconds) <= 0) p.board.shield = false;
            if (state == play) _fall(p, seconds);   // the first one may have won in this very step
        }
}

void LocalVersus::_fall(Player& p, double seconds) {
    const bool free = _fits(p, p.piece.row + 1);
    if ((p.drop_t += seconds) >= row_seconds(p.level)) {
        p.drop_t = 0;
        if (free) ++p.piece.row;
        else p.resting = true;
    }
    if (!p.resting) return;
    if (free) {
        p.resting = false;
        p.lock_t = 0;
    } else if ((p.lock_t += seconds) >= LOCK_S) _lock(p);
}

// ---- What a player does

LocalVersus::Player* LocalVersus::_active(int player) { return state == play && !_paused ? &players[player] : nullptr; }

// Pushing a piece along the ground doesn't delay its lock. The time starts anew only when the piece can fall again.
void LocalVersus::_place(Player& p, const Piece& piece) {
    p.piece = piece;
    if (!p.resting || !_fits(p, p.piece.row + 1)) return;
    p.resting = false;
    p.lock_t = 0;
}
bool LocalVersus::move(int player, int dx) {
    Player* const p = _active(player);
    if (!p) return false;
    Piece moved = p->piece;
    moved.col += dx;
    if (!_fits(*p, moved)) return false;
    _place(*p, moved);
    return true;
}
void LocalVersus::turn(int player) {
    Player* const p = _active(player);
    const int states = p ? _states(p->piece.type) : 1;
    if (states == 1) return;
    Piece turned = p->piece;
    turned.rot = (turned.rot + 1) % states;
    const std::span<const Kick> kicks =
        rules.srs ? Pieces::srs_kicks(turned.type, p->piece.rot, turned.rot) : CLASSIC_KICKS;
    for (const Kick kick : kicks) {
        turned.col = p->piece.col + kick.dx;
        turned.row = p->piece.row + kick.dy;
        if (!_fits(*p, turned)) continue;
        _place(*p, turned);
        return _tell(Event::turned, *p);
    }
}
void LocalVersus::soft_drop(int player) {
    Player* const p = _active(player);
    if (!p || !_fits(*p, p->piece.row + 1)) return;
    ++p->piece.row;
    p->drop_t = 0;
}
void LocalVersus::hard_drop(int player) {
    Player* const p = _active(player);
    if (!p) return;
    const int landing = landing_row(*p);
    _tell(Event::dropped, *p, landing - p->piece.row);
    p->piece.row = landing;
    events.back().cells = _lying(*p);
    _lock(*p);
}
void LocalVersus::hold(int player) {
    Player* const p = _active(player);
    if (!p || !p->can_hold) return;
    const int type = std::exchange(p->held, p->piece.type);
    if (type) {
        p->piece = {type, 0, SPAWN_COL, 1, {}};
        _resettle(*p);
    } else _spawn(*p);
    p->can_hold = false;
}
void LocalVersus::discard(int player) {
    Player* const p = _active(player);
    if (p && !p->board.inventory.empty()) p->board.inventory.erase(p->board.inventory.begin());
}

// ---- A piece comes to rest

FieldCells LocalVersus::_lying(const Player& p) const {
    FieldCells lying;
    for (const Cell& cell : cells(p))
        if (p.piece.row + cell.y >= 1) lying.push_back({p.piece.col + cell.x, p.piece.row + cell.y, cell.v});
    return lying;
}

void LocalVersus::_lock(Player& p) {
    BlockBot& board = p.board;
    FieldCells lying = _lying(p);
    for (const FieldCell& at : lying) board.field[size_t(Protocol::idx(at.col, at.row))] = uint8_t(at.v);
    p.piece.type = 0;
    Event clear{Event::cleared, _number(p), 0, {}, FieldEffects::full_rows(board.field), board.field, board.garbage};
    const int rows = clear.n = board.clear_lines();
    if (rows) events.push_back(std::move(clear));
    else {
        _tell(Event::settled, p);
        events.back().cells = std::move(lying);
    }
    _count_clear(p, rows);
    for (int i = 0; i < rows && rules.specials; ++i) _insert_special(p);
    _send_rows(_other(p), ROWS_SENT[std::min(rows, QUAD)]);
    if (state != over) _spawn(p);
}

void LocalVersus::_count_clear(Player& p, int rows) {
    if (!rows) {
        p.combo = 0;
        return;
    }
    if (++p.combo >= 2) _tell(Event::combo, p, p.combo);
    p.quads = rows == QUAD ? p.quads + 1 : 0;
    if (p.quads >= 2) _tell(Event::back_to_back, p, p.quads);
    if (p.board.height() == 0) _tell(Event::all_clear, p);
    p.lines += rows;
    const int level = 1 + p.lines / LINES_PER_LEVEL;
    if (level <= p.level) return;
    p.level = level;
    _tell(Event::level, p, level);
}
void LocalVersus::_insert_special(Player& p) {
    std::vector<uint8_t*> colored;
    for (uint8_t& value : p.board.field)
        if (value >= 1 && value <= 5) colored.push_back(&value);
    if (!colored.empty())
        *colored[size_t(p.board.rng.range(0, int(colored.size()) - 1))] = uint8_t(draw_special(p.board.rng));
}

// ---- What they do to each other

void LocalVersus::_send_rows(Player& to, int rows) {
    if (!rows) return;
    to.board.add_garbage(rows);
    _tell(Event::hit, to, rows);
    if (to.board.alive) _resettle(to);
    else _lose(to);
}

void LocalVersus::use_special(int player, bool on_oneself) {
    Player* const p = _active(player);
    if (!p || p->board.inventory.empty()) return;
    const int special = p->board.inventory.front();
    p->board.inventory.erase(p->board.inventory.begin());
    Player& target = on_oneself ? *p : _other(*p);
    _tell(Event::sent_special, target, special);
    if (!on_oneself) _tell(Event::hit, target);
    if (on_oneself) _apply(*p, special);
    else if (special == Special::PIECE_CHANGE) _change_piece(target);
    else if (special == Special::BLACKOUT) target.fog = FOG_S;
    else if (special == Special::SWITCH) {
        std::swap(p->board.field, target.board.field);
        std::swap(p->board.garbage, target.board.garbage);
        for (Player& each : players) _resettle(each);
    } else _apply(target, special);
}
void LocalVersus::_apply(Player& to, int special) {
    to.board.apply_special(special);
    if (!to.board.alive) _lose(to);
    else if (special != Special::CLEAR_SPECIALS && special != Special::SHIELD) _resettle(to);
}
void LocalVersus::_change_piece(Player& p) {
    p.piece.type = _next_type(p);
    if (p.piece.rot >= _states(p.piece.type)) p.piece.rot = 0;
    if (!_fits(p, p.piece)) p.piece = {p.piece.type, 0, SPAWN_COL, 1, {}};
}

// After the field has moved under the piece, lifts the piece until it fits, above the well if need be.
void LocalVersus::_resettle(Player& p) {
    while (!_fits(p, p.piece)) --p.piece.row;
    p.resting = false;
    p.lock_t = 0;
}

void LocalVersus::_lose(Player& p) {
    state = over;
    winner = 1 - _number(p);
    p.board.alive = false;
    p.board.garbage = {};
    const std::string design = Cosmetics ? Cosmetics->death_field_cells() : std::string();
    for (size_t i = 0; i < p.board.field.size(); ++i)
        p.board.field[i] = uint8_t(design.size() == p.board.field.size() ? design[i] - '0' : p.board.rng.range(1, 5));
    for (Player& each : players) each.piece.type = 0;
    _tell(Event::died, p);
}

void LocalVersus::_tell(Event::Kind kind, const Player& p, int n) { events.push_back({kind, _number(p), n}); }
