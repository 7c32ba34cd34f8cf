// Cells (cx, cy) count from 0: column cx + 1, row cy + 1.
#include "game/orbit.h"
#include "game/game.h"
#include "game/special_codes.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr int LIVES_CAP = 5, GUN_CAP = 5, GRACE_MS = 5000, RESPAWN_MS = 3000;
constexpr int RUBBER_MS = 7000, PIERCE_HITS = 6, SEED_ROWS = 2, SEED_HOLE_GAP = 2, STRAIGHT_MAX = 2;
constexpr float SPEED = 9, CAPSULE_SPEED = 4.2f, BULLET_SPEED = 26;
constexpr float PADDLE_ANGLE = 0.78f, BAT_MIN = 0.55f, BAT_MAX = 0.92f, STRAIGHT_PART = 0.12f;
constexpr float BRANCH_SIN = 0.52991926f, BRANCH_COS = 0.8480481f;   // of 32 degrees
constexpr float R = Orbit::BALL_R, JUST = 0.001f;
constexpr int W = GameRules::W, H = GameRules::H;
constexpr struct {
    int code, weight;
} CAPSULES[] = {{Special::LASER, 6}, {Special::BREAK, 6}, {Special::MULTI_BALL, 6}, {Special::SLOW, 6},
    {Special::AMMO, 6}, {Special::EXTRA_BALL, 1}, {Special::RUBBER, 5}};

int cell_of(float place) { return int(std::floor(place)); }
float side_of(float speed) { return speed > 0 ? 1.f : speed < 0 ? -1.f : 0.f; }
float speed_of(const Ball& ball) { return std::hypot(ball.vx, ball.vy); }
float other_part(float speed, float part) { return std::sqrt(std::max(0.f, speed * speed - part * part)); }

// A ball that goes up and down for ever would never come back to the player: it is turned toward the middle.
void note_bounce(Ball& ball) {
    const float speed = speed_of(ball);
    if (speed <= JUST) return;
    if (std::abs(ball.vx) >= STRAIGHT_PART * speed) {
        ball.straight = 0;
        return;
    }
    if (++ball.straight <= STRAIGHT_MAX) return;
    ball.straight = 0;
    ball.vx = (ball.x < W / 2.f ? speed : -speed) * BRANCH_SIN;
    ball.vy = (ball.vy > JUST ? speed : -speed) * BRANCH_COS;
}

void bat(Ball& ball, int dir) {
    const float speed = speed_of(ball) > JUST ? speed_of(ball) : SPEED;
    const float across = std::clamp(std::abs(ball.vx), BAT_MIN * speed, BAT_MAX * speed);
    const float down = other_part(speed, across);
    ball.vx = float(dir) * across;
    ball.vy = ball.vy > JUST ? down : -down;
    ball.straight = 0;
}

}

void Orbit::begin() {
    on = true;
    _next_ball_ms = _game.clock_ms() + GRACE_MS;
    std::vector<int> holes;
    for (int row = 0; row < SEED_ROWS; ++row) {
        int col = 1;
        for (int tries = 0; tries < 40; ++tries) {
            col = _game.rng->randi_range(1, W);
            const auto is_far = [col](int hole) { return std::abs(hole - col) >= SEED_HOLE_GAP; };
            if (std::all_of(holes.begin(), holes.end(), is_far)) break;
        }
        holes.push_back(col);
    }
    for (int row = 0; row < SEED_ROWS; ++row)
        for (int col = 1; col <= W; ++col) {
            if (col == holes[size_t(row)]) continue;
            const size_t at = size_t(Protocol::idx(col, H - row));
            _game.field[at] = uint8_t(_game.rng->randi_range(1, 5));
            _game.garbage[at] = 1;
        }
    _game.our_field_changed.emit();
}

bool Orbit::_waits() const { return on && balls.empty() && !_game.dead && _game.playing; }
double Orbit::grace_left() const {
    return _waits() ? double(std::max<int64_t>(0, _next_ball_ms - _game.clock_ms())) / 1000 : 0;
}
int Orbit::grace_locks_left() const { return _waits() ? _grace_locks : 0; }
bool Orbit::rubber_active() const { return _game.clock_ms() < _rubber_until_ms; }

// ---- The piece as a bat

std::set<int> Orbit::_piece_columns() const {   // 0-based
    std::set<int> columns;
    for (const FieldCell& cell : _game.piece_cells()) columns.insert(cell.col - 1);
    return columns;
}

bool Orbit::_piece_covers(int cx, int cy) const {
    const Piece& piece = _game.active;
    if (!piece.type) return false;
    for (const Cell& cell : _game.active_cells())
        if (piece.row + cell.y - 1 == cy && _game.wrap_col(piece.col + cell.x) - 1 == cx) return true;
    return false;
}

void Orbit::_push_out_of_piece(Ball& ball) const {
    const int cx = cell_of(ball.x);
    int top = cell_of(ball.y), bottom = top;
    if (!_piece_covers(cx, top)) return;
    while (_piece_covers(cx, top - 1)) --top;
    while (_piece_covers(cx, bottom + 1)) ++bottom;
    const float above = float(top) - R - JUST, below = float(bottom + 1) + R + JUST;
    ball.y = ball.y - above <= below - ball.y ? above : below;
}

// Where a ball strikes the piece decides how far it leaves to the side.
void Orbit::_deflect(Ball& ball) const {
    const float speed = speed_of(ball);
    if (speed <= JUST) {
        ball.vy = -ball.vy;
        return;
    }
    const std::set<int> columns = _piece_columns();
    const auto hit = columns.find(cell_of(ball.x));
    const float place = float(std::distance(columns.begin(), hit));
    const float offset = columns.size() > 1 ? place / float(columns.size() - 1) * 2 - 1 : 0;
    ball.vx = offset * speed * PADDLE_ANGLE;
    const float up = std::sqrt(std::max(0.09f * speed * speed, speed * speed - ball.vx * ball.vx));
    ball.vy = ball.vy > 0 ? -up : up;
}

void Orbit::piece_moved(int dx) {
    if (!on) return;
    const int dir = dx > 0 ? 1 : -1;
    for (Ball& ball : balls) {
        int col = -1, row = 0;
        for (const float down : {-0.7f * R, 0.f, 0.7f * R})
            for (const float x : {ball.x - float(dir) * R, ball.x})
                if (_piece_covers(cell_of(x), cell_of(ball.y + down))) {
                    col = cell_of(x);
                    row = cell_of(ball.y + down);
                }
        if (col < 0) continue;
        while (col + dir >= 0 && col + dir < W && _piece_covers(col + dir, row)) col += dir;
        const int landing = col + dir;
        if (landing < 0 || landing >= W || _solid(landing, row)) continue;
        ball.x = dir > 0 ? float(landing) + R + JUST : float(landing + 1) - R - JUST;
        bat(ball, dir);
    }
}

// ---- The step

bool Orbit::step(float seconds) {
    bool broke = _step_balls(_game.lasting.slow() ? seconds / 2 : seconds);
    if (balls_left <= 0) return false;
    broke |= _step_bullets(seconds);
    for (Capsule& capsule : caps) capsule.y += CAPSULE_SPEED * seconds;
    std::erase_if(caps, [](const Capsule& capsule) { return capsule.y > H; });

    // Last, because a handler of the signal may end the round.
    _catch_capsules([this](const Capsule& capsule) { return _piece_covers(cell_of(capsule.x), cell_of(capsule.y)); });
    if (!broke) return true;
    _game.our_field_changed.emit();
    _game.send_field();
    return true;
}

bool Orbit::_solid(int cx, int cy) const {
    return cx >= 0 && cx < W && cy >= 0 && cy < H && _game.field[size_t(Protocol::idx(cx + 1, cy + 1))] != 0;
}

bool Orbit::_break(int cx, int cy) {
    const size_t at = size_t(Protocol::idx(cx + 1, cy + 1));
    const int value = _game.field[at];
    if (!value || value == GameRules::CONCRETE || rubber_active()) return false;
    if (value >= Protocol::FIRST_SPECIAL) caps.push_back({float(cx) + 0.5f, 0.2f, _draw_capsule()});
    _game.field[at] = _game.garbage[at] = 0;
    return true;
}

int Orbit::_draw_capsule() {
    int total = 0;
    for (const auto& capsule : CAPSULES) total += capsule.weight;
    int drawn = _game.rng->randi_range(1, total);
    for (const auto& capsule : CAPSULES)
        if ((drawn -= capsule.weight) <= 0) return capsule.code;
    return Special::RUBBER;
}

// Each cell costs a ball one of its piercing hits, however many steps the ball takes to pass through it.
bool Orbit::_pierces(int cx, int cy) {
    const int cell = Protocol::idx(cx + 1, cy + 1);
    if (std::find(_pierced.begin(), _pierced.end(), cell) != _pierced.end()) return true;
    if (_pierce_left <= 0) return false;
    _pierced.push_back(cell);
    --_pierce_left;
    return true;
}

void Orbit::_add_ball() {
    const float across = SPEED * 0.62f;
    balls.push_back({6, 1.5f, _game.rng->randi_range(0, 1) ? across : -across, SPEED * 0.78f, 0});
}

// A ball moves an eighth of a cell at a time at most, so that it can't jump over anything.
bool Orbit::_move(Ball& ball, float seconds) {
    bool broke = false;
    _push_out_of_piece(ball);
    const auto inside = [&] { return _solid(cell_of(ball.x), cell_of(ball.y)); };
    if (inside()) {   // rising rows have covered the ball: blocks that it can't break lift it
        const int at = Protocol::idx(cell_of(ball.x) + 1, cell_of(ball.y) + 1);
        const bool passes = std::find(_pierced.begin(), _pierced.end(), at) != _pierced.end();
        if (!passes && (_game.field[size_t(at)] == GameRules::CONCRETE || rubber_active()))
            while (inside()) ball.y = std::floor(ball.y) - R - JUST;
    }

    float x = ball.x + ball.vx * seconds;
    if (x < R) {
        x = R;
        ball.vx = std::abs(ball.vx);
    } else if (x > W - R) {
        x = W - R;
        ball.vx = -std::abs(ball.vx);
    }
    const int cx = cell_of(x + side_of(ball.vx) * R), row = cell_of(ball.y);
    if (_solid(cx, row)) {
        broke |= _break(cx, row);
        if (_pierces(cx, row)) ball.x = x;
        else ball.vx = -ball.vx;
    } else if (_piece_covers(cx, row)) ball.vx = -ball.vx;
    else ball.x = x;

    float y = ball.y + ball.vy * seconds;
    if (y < R) {
        y = R;
        ball.vy = std::abs(ball.vy);
        note_bounce(ball);
    }
    const int col = cell_of(ball.x), cy = cell_of(y + side_of(ball.vy) * R);
    if (_solid(col, cy)) {
        broke |= _break(col, cy);
        if (_pierces(col, cy)) ball.y = y;
        else {
            ball.vy = -ball.vy;
            note_bounce(ball);
        }
    } else if (_piece_covers(col, cy)) {
        _deflect(ball);
        note_bounce(ball);
    } else {
        ball.y = y;
        if (!_solid(cx, row) && !inside()) _pierced.clear();   // out in the open again
    }
    return broke;
}

bool Orbit::_step_balls(float seconds) {
    if (balls.empty()) {
        if (_grace_locks <= 0 && _game.clock_ms() >= _next_ball_ms) _add_ball();
        return false;
    }
    bool broke = false;
    for (size_t i = balls.size(); i-- > 0;) {
        Ball& ball = balls[i];
        const int parts = std::max(1, int(std::ceil((std::abs(ball.vx) + std::abs(ball.vy)) * seconds * 8)));
        for (int part = 0; part < parts; ++part) broke |= _move(ball, seconds / float(parts));
    }
    std::erase_if(balls, [](const Ball& ball) { return ball.y - R > H; });
    if (balls.empty()) {
        --balls_left;
        _next_ball_ms = _game.clock_ms() + RESPAWN_MS;
        _grace_locks = 0;
    }
    return broke;
}

// ---- Capsules

template <class Reached> void Orbit::_catch_capsules(Reached reached) {
    std::vector<int> caught;
    std::erase_if(caps, [&](const Capsule& capsule) {
        if (!reached(capsule)) return false;
        caught.push_back(capsule.code);
        return true;
    });
    for (const int code : caught) _game.take_capsule(code);
}

void Orbit::piece_dropped(int from_row, int to_row) {
    if (!on) return;
    _catch_capsules([from_row, to_row, columns = _piece_columns()](const Capsule& capsule) {
        const int row = cell_of(capsule.y);
        return columns.contains(cell_of(capsule.x)) && row >= from_row - 2 && row <= to_row + 2;
    });
}

void Orbit::use(int code) {
    if (!on) return;
    if (code == Special::BREAK) {
        _rubber_until_ms = 0;
        _pierce_left = PIERCE_HITS;
    }
    if (code == Special::MULTI_BALL) _add_ball();
    if (code == Special::AMMO) shots = std::min(GUN_CAP, shots + 2);
    if (code == Special::EXTRA_BALL) balls_left = std::min(LIVES_CAP, balls_left + 1);
    if (code == Special::RUBBER) {
        _pierce_left = 0;
        _rubber_until_ms = _game.clock_ms() + RUBBER_MS;
    }
}

// ---- The gun

int Orbit::_lowest_piece_row(int col) const {
    int lowest = 0;
    for (const FieldCell& cell : _game.piece_cells())
        if (cell.col == col) lowest = std::max(lowest, cell.row);
    return lowest;
}

int Orbit::fire_target_row() const {
    if (!on || !_game.active.type) return 0;
    const int col = _game.middle_col();
    for (int row = _lowest_piece_row(col) + 1; row <= H; ++row)
        if (_game.field[size_t(Protocol::idx(col, row))]) return row;
    return 0;
}

bool Orbit::fire() {
    if (!on || !_game.can_act() || shots <= 0) return false;
    const int col = _game.middle_col(), row = _lowest_piece_row(col);
    if (!row) return false;
    --shots;
    bullets.push_back({float(col) - 0.5f, float(row)});
    return true;
}

bool Orbit::_step_bullets(float seconds) {
    const int parts = std::max(1, int(std::ceil(BULLET_SPEED * seconds * 2)));
    bool broke = false;
    for (Vec2& shot : bullets)
        for (int part = 0; part < parts && shot.y < H; ++part) {
            shot.y += BULLET_SPEED * seconds / float(parts);
            if (!_solid(cell_of(shot.x), cell_of(shot.y))) continue;
            broke |= _break(cell_of(shot.x), cell_of(shot.y));
            shot.y = H;   // spent
        }
    std::erase_if(bullets, [](Vec2 shot) { return shot.y >= H; });
    return broke;
}

void Orbit::piece_locked() {
    if (_grace_locks > 0) --_grace_locks;
}
void Orbit::rows_cleared(int count) {
    if (on) shots = std::min(GUN_CAP, shots + count);
}
