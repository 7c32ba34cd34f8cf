// The ball mode: balls eat the stack from inside, and the falling piece is the bat.
// Places are real numbers in cells from the top left corner; a 0-based cell (cx, cy) is column cx + 1, row cy + 1.
#include "game/game.h"
#include "base/log.h"
#include "game/special_codes.h"
#include "net/net.h"
#include <algorithm>
#include <cmath>
#include <set>

namespace {

constexpr int LIVES_CAP = 5, GUN_CAP = 5, GRACE_MS = 5000, RESPAWN_MS = 3000;
constexpr int SLOW_MS = 8000, RUBBER_MS = 7000, PIERCE_HITS = 6, SEED_ROWS = 2, SEED_HOLE_GAP = 2, STRAIGHT_MAX = 2, LOG_MS = 2000;
constexpr float SPEED = 9, CAPSULE_SPEED = 4.2f, BULLET_SPEED = 26;
constexpr float PADDLE_ANGLE = 0.78f, BAT_MIN = 0.55f, BAT_MAX = 0.92f, STRAIGHT_PART = 0.12f;
constexpr float BRANCH_SIN = 0.52991926f, BRANCH_COS = 0.8480481f;   // of 32 degrees
constexpr float R = GameRules::BALL_R, JUST = 0.001f;
constexpr struct { int code, weight; } CAPSULES[] = {{Special::LASER, 6}, {Special::BREAK, 6}, {Special::MULTI_BALL, 6}, {Special::SLOW, 6}, {Special::AMMO, 6},
    {Special::EXTRA_BALL, 1}, {Special::RUBBER, 5}};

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
    ball.vx = (ball.x < GameRules::W / 2.f ? speed : -speed) * BRANCH_SIN;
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

void GameRules::_start_balls() {
    _ball_grace_ms = clock_ms() + GRACE_MS;
    _seed_floor();
    balls_changed.emit();
}

void GameRules::_seed_floor() {
    std::vector<int> holes;
    for (int row = 0; row < SEED_ROWS; ++row) {
        int col = 1;
        for (int tries = 0; tries < 40; ++tries) {
            col = rng->randi_range(1, W);
            if (std::all_of(holes.begin(), holes.end(), [col](int hole) { return std::abs(hole - col) >= SEED_HOLE_GAP; })) break;
        }
        holes.push_back(col);
    }
    for (int row = 0; row < SEED_ROWS; ++row)
        for (int col = 1; col <= W; ++col) {
            if (col == holes[size_t(row)]) continue;
            const size_t at = size_t(Protocol::idx(col, H - row));
            field[at] = uint8_t(rng->randi_range(1, 5));
            garbage[at] = 1;
        }
    our_field_changed.emit();
}

double GameRules::ball_grace_left() const {
    const bool waits = ball_active() && balls.empty() && !dead && playing;
    return waits ? double(std::max<int64_t>(0, _ball_grace_ms - clock_ms())) / 1000 : 0;
}
int GameRules::ball_grace_locks_left() const {
    const bool waits = ball_active() && balls.empty() && !dead && playing;
    return waits ? std::max(0, _ball_grace_locks) : 0;
}
bool GameRules::ball_grace_pending() const { return ball_grace_left() > 0 || ball_grace_locks_left() > 0; }
bool GameRules::slow_active() const { return clock_ms() < _slow_until_ms; }
bool GameRules::rubber_active() const { return clock_ms() < _rubber_until_ms; }
bool GameRules::pierce_active() const { return _pierce_left > 0; }
int GameRules::pierce_left() const { return _pierce_left; }

// ---- The piece as a bat

std::vector<std::array<int, 2>> GameRules::paddle_cells() const {
    std::vector<std::array<int, 2>> out;
    if (!active.type) return out;
    for (const Cell& cell : active_cells()) out.push_back({wrap_col(active.col + cell.x) - 1, active.row + cell.y - 1});
    return out;
}

std::set<int> GameRules::_paddle_columns() const {
    std::set<int> columns;
    for (const auto& [col, row] : paddle_cells()) columns.insert(col);
    return columns;
}

bool GameRules::_piece_covers(int cx, int cy) const {
    if (!active.type) return false;
    for (const Cell& cell : active_cells())
        if (active.row + cell.y - 1 == cy && wrap_col(active.col + cell.x) - 1 == cx) return true;
    return false;
}

void GameRules::_push_out_of_piece(Ball& ball) const {
    const int cx = cell_of(ball.x);
    int top = cell_of(ball.y), bottom = top;
    if (!_piece_covers(cx, top)) return;
    while (_piece_covers(cx, top - 1)) --top;
    while (_piece_covers(cx, bottom + 1)) ++bottom;
    const float above = float(top) - R - JUST, below = float(bottom + 1) + R + JUST;
    ball.y = ball.y - above <= below - ball.y ? above : below;
}

// Where a ball strikes the piece decides how far it leaves to the side.
void GameRules::_deflect(Ball& ball) const {
    const float speed = speed_of(ball);
    if (speed <= JUST) {
        ball.vy = -ball.vy;
        return;
    }
    const std::set<int> columns = _paddle_columns();
    const auto hit = columns.find(cell_of(ball.x));
    const float place = float(std::distance(columns.begin(), hit));
    const float offset = columns.size() > 1 ? place / float(columns.size() - 1) * 2 - 1 : 0;
    ball.vx = offset * speed * PADDLE_ANGLE;
    const float up = std::sqrt(std::max(0.09f * speed * speed, speed * speed - ball.vx * ball.vx));
    ball.vy = ball.vy > 0 ? -up : up;
}

void GameRules::_bat_balls(int dx) {
    const int dir = dx > 0 ? 1 : -1;
    for (size_t i = 0; i < balls.size(); ++i) {              // a handler may empty the list
        Ball& ball = balls[i];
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
        if (landing < 0 || landing >= W || _ball_solid(landing, row)) continue;
        ball.x = dir > 0 ? float(landing) + R + JUST : float(landing + 1) - R - JUST;
        bat(ball, dir);
        paddle_hit.emit();
    }
}

// ---- The step

void GameRules::_step_ball_modes(float seconds) {
    if (!playing || dead) return;
    _step_balls(seconds);
    if (!in_game || dead) return;
    _step_caps(seconds);
    _step_bullets(seconds);
}

bool GameRules::_ball_solid(int cx, int cy) const {
    return cx >= 0 && cx < W && cy >= 0 && cy < H && field[size_t(Protocol::idx(cx + 1, cy + 1))] != 0;
}

bool GameRules::_ball_break(int cx, int cy) {
    const size_t at = size_t(Protocol::idx(cx + 1, cy + 1));
    const int value = field[at];
    if (!value || value == CONCRETE || rubber_active()) return false;
    if (value >= Protocol::FIRST_SPECIAL) caps.push_back({float(cx) + 0.5f, 0.2f, _draw_capsule()});
    field[at] = garbage[at] = 0;
    ball_broke.emit(cx + 1, cy + 1);
    return true;
}

int GameRules::_draw_capsule() {
    int total = 0;
    for (const auto& capsule : CAPSULES) total += capsule.weight;
    int drawn = rng->randi_range(1, total);
    for (const auto& capsule : CAPSULES)
        if ((drawn -= capsule.weight) <= 0) return capsule.code;
    return Special::RUBBER;
}

// A hit is spent for each cell, not for each touch: concrete stays, and a ball takes several steps to pass it.
bool GameRules::_pierces(int cx, int cy) {
    const int cell = Protocol::idx(cx + 1, cy + 1);
    if (std::find(_pierced.begin(), _pierced.end(), cell) != _pierced.end()) return true;
    if (_pierce_left <= 0) return false;
    _pierced.push_back(cell);
    pierce_changed.emit(--_pierce_left);
    return true;
}

void GameRules::_add_ball() {
    const float across = SPEED * 0.62f;
    balls.push_back({6, 1.5f, rng->randi_range(0, 1) ? across : -across, SPEED * 0.78f, 0});
    balls_changed.emit();
}

// An eighth of a cell at most, so that nothing is passed unseen. True when a block broke.
bool GameRules::_move_ball(Ball& ball, float seconds) {
    bool broke = false;
    _push_out_of_piece(ball);
    const auto inside = [&] { return _ball_solid(cell_of(ball.x), cell_of(ball.y)); };
    if (inside()) {                                          // rows rose over it: those that it can't break take it along
        const int at = Protocol::idx(cell_of(ball.x) + 1, cell_of(ball.y) + 1);
        const bool passes = std::find(_pierced.begin(), _pierced.end(), at) != _pierced.end();
        if (!passes && (field[size_t(at)] == CONCRETE || rubber_active()))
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
    if (_ball_solid(cx, row)) {
        broke |= _ball_break(cx, row);
        if (_pierces(cx, row)) ball.x = x;
        else ball.vx = -ball.vx;
    } else if (_piece_covers(cx, row))
        ball.vx = -ball.vx;
    else
        ball.x = x;

    float y = ball.y + ball.vy * seconds;
    if (y < R) {
        y = R;
        ball.vy = std::abs(ball.vy);
        note_bounce(ball);
    }
    const int col = cell_of(ball.x), cy = cell_of(y + side_of(ball.vy) * R);
    if (_ball_solid(col, cy)) {
        broke |= _ball_break(col, cy);
        if (_pierces(col, cy)) ball.y = y;
        else {
            ball.vy = -ball.vy;
            note_bounce(ball);
        }
    } else if (_piece_covers(col, cy)) {
        _deflect(ball);
        note_bounce(ball);
        paddle_hit.emit();
    } else {
        ball.y = y;
        if (!_ball_solid(cx, row) && !inside()) _pierced.clear();   // out in the open again
    }
    return broke;
}

void GameRules::_step_balls(float seconds) {
    const int64_t now = clock_ms();
    if (netbot && now >= _ball_log_ms) {
        _ball_log_ms = now + LOG_MS;
        const std::string ball = balls.empty() ? "none" : fmt("x=%.1f y=%.1f vx=%.1f vy=%.1f", balls[0].x, balls[0].y, balls[0].vx, balls[0].vy);
        log_info("[NETBOT] %s: ball %s | lives %d | grace locks %d, %dms | stack %d cells", Net->nick, ball, balls_left, _ball_grace_locks,
                 std::max<int64_t>(0, _ball_grace_ms - now), _filled_cells());
    }
    if (slow_active()) seconds /= 2;
    if (balls.empty()) {
        if (_ball_grace_locks <= 0 && now >= _ball_grace_ms) _add_ball();
        return;
    }

    bool broke = false;
    for (size_t i = balls.size(); i-- > 0;) {
        Ball ball = balls[i];                                // handlers may empty the list
        const int parts = std::max(1, int(std::ceil((std::abs(ball.vx) + std::abs(ball.vy)) * seconds * 8)));
        for (int part = 0; part < parts; ++part) broke |= _move_ball(ball, seconds / float(parts));
        if (i >= balls.size()) return;
        balls[i] = ball;
        if (ball.y - R <= H) continue;
        balls.erase(balls.begin() + std::ptrdiff_t(i));
        if (balls.empty()) {
            --balls_left;
            if (netbot) log_info("[NETBOT] %s: last ball drained, %d ball(s) left, stack %d cells", Net->nick, balls_left, _filled_cells());
            _ball_grace_ms = now + RESPAWN_MS;
            _ball_grace_locks = 0;
        }
        balls_changed.emit();
        if (balls_left <= 0) return _player_dead();
    }
    if (broke) _show_broken();
}

int GameRules::_filled_cells() const {
    return int(std::count_if(field.begin(), field.end(), [](int value) { return value != 0; }));
}

void GameRules::_show_broken() {
    our_field_changed.emit();
    send_field();
}

// ---- Capsules

void GameRules::_bank_capsule(int code) {
    if (int(inventory.size()) >= inventory_cap) return capsule_wasted.emit(code);
    inventory.push_back(code);
    inventory_changed.emit();
    capsule_caught.emit(code);
}

void GameRules::_catch_capsules(const std::function<bool(const Capsule&)>& reached) {
    std::vector<int> caught;
    std::erase_if(caps, [&](const Capsule& capsule) {
        if (!reached(capsule)) return false;
        caught.push_back(capsule.code);
        return true;
    });
    for (const int code : caught) _bank_capsule(code);       // last: handlers may change the list
}

void GameRules::_step_caps(float seconds) {
    for (Capsule& capsule : caps) capsule.y += CAPSULE_SPEED * seconds;
    std::erase_if(caps, [](const Capsule& capsule) { return capsule.y > H; });
    _catch_capsules([this](const Capsule& capsule) { return _piece_covers(cell_of(capsule.x), cell_of(capsule.y)); });
}

void GameRules::_sweep_catch(int from_row, int to_row) {
    _catch_capsules([from_row, to_row, columns = _paddle_columns()](const Capsule& capsule) {
        const int row = cell_of(capsule.y);
        return columns.contains(cell_of(capsule.x)) && row >= from_row - 2 && row <= to_row + 2;
    });
}

void GameRules::_capsule_effect(int code) {
    const auto set_pierce = [this](int hits) { pierce_changed.emit(_pierce_left = hits); };
    if (code == Special::LASER) {                            // down the piece's column, in every mode
        const int col = std::clamp(fire_col(), 1, W);
        laser_fired.emit(col);
        for (int row = 1; row <= H; ++row) {
            const size_t at = size_t(Protocol::idx(col, row));
            if (field[at] != CONCRETE) field[at] = garbage[at] = 0;
        }
    }
    if (code == Special::SLOW) _slow_until_ms = clock_ms() + SLOW_MS;
    if (!ball_active()) return;
    if (code == Special::BREAK) {
        _rubber_until_ms = 0;
        set_pierce(PIERCE_HITS);
    }
    if (code == Special::MULTI_BALL) _add_ball();
    if (code == Special::AMMO) shots = std::min(GUN_CAP, shots + 2);
    if (code == Special::EXTRA_BALL) balls_left = std::min(LIVES_CAP, balls_left + 1);
    if (code == Special::RUBBER) {
        set_pierce(0);
        _rubber_until_ms = clock_ms() + RUBBER_MS;
    }
    if (code >= Special::AMMO) balls_changed.emit();
}

// ---- The gun

int GameRules::fire_col() const {
    if (!active.type) return W / 2;
    std::set<int> columns;
    for (const Cell& cell : active_cells()) columns.insert(active.col + cell.x);
    return columns.empty() ? W / 2 : wrap_col(*std::next(columns.begin(), std::ptrdiff_t(columns.size() / 2)));
}

int GameRules::_lowest_piece_row(int col) const {
    int lowest = 0;
    for (const auto& [cx, cy] : paddle_cells())
        if (cx + 1 == col) lowest = std::max(lowest, cy + 1);
    return lowest;
}

int GameRules::fire_target_row() const {
    if (!ball_active() || !active.type) return 0;
    const int col = fire_col();
    for (int row = _lowest_piece_row(col) + 1; row <= H; ++row)
        if (field[size_t(Protocol::idx(col, row))]) return row;
    return 0;
}

bool GameRules::fire_shot() {
    if (!ball_active() || !can_act() || shots <= 0) return false;
    const int col = fire_col(), row = _lowest_piece_row(col);
    if (!row) return false;
    --shots;
    bullets.push_back({float(col) - 0.5f, float(row)});
    balls_changed.emit();
    return true;
}

void GameRules::_step_bullets(float seconds) {
    bool broke = false;
    std::vector<Vec2> flying;
    const int game = _game_gen, parts = std::max(1, int(std::ceil(BULLET_SPEED * seconds * 2)));
    for (Vec2 shot : std::exchange(bullets, {})) {           // handlers may fire or begin another game
        bool spent = false;
        for (int part = 0; part < parts && !spent; ++part) {
            shot.y += BULLET_SPEED * seconds / float(parts);
            const int cx = cell_of(shot.x), cy = cell_of(shot.y);
            spent = cy >= H || _ball_solid(cx, cy);
            if (cy < H && spent) broke |= _ball_break(cx, cy);
        }
        if (!spent) flying.push_back(shot);
    }
    if (game != _game_gen) return;
    bullets.insert(bullets.begin(), flying.begin(), flying.end());
    if (broke) _show_broken();
}

void GameRules::_gun_reward(int count) {
    if (!ball_active() || count <= 0 || shots >= GUN_CAP) return;
    shots = std::min(GUN_CAP, shots + count);
    balls_changed.emit();
}

// ---- The seam. The field wraps round, so a piece can lie across both walls and land with one side only.

std::map<int, Cells> GameRules::_seam_parts() const {
    std::map<int, Cells> laps;
    if (active.type)
        for (const Cell& cell : active_cells()) laps[int(std::floor(float(active.col + cell.x - 1) / W))].push_back(cell);
    return laps;
}

bool GameRules::piece_straddles_seam() const { return ball_active() && _seam_parts().size() > 1; }

bool GameRules::_try_seam_tear() {
    const auto parts = _seam_parts();
    Cells live;
    FieldCells stuck;
    for (const auto& [lap, cells] : parts) {
        if (!_collides(cells, active.col, active.row + 1)) live.insert(live.end(), cells.begin(), cells.end());
        else
            for (const Cell& cell : cells) stuck.push_back({wrap_col(active.col + cell.x), active.row + cell.y, cell.v});
    }
    if (live.empty() || stuck.empty()) return false;

    const int game = _game_gen;
    const FieldCells settled = _settle_cells(stuck);
    active.mut = {live};
    active.rot = 0;
    _torn = true;
    can_hold = _down_check = false;
    _moved_down_ms = clock_ms();
    piece_torn.emit(settled);
    piece_settled.emit(settled);
    our_field_changed.emit();
    const int cleared = _clear_lines();
    if (game != _game_gen || !in_game) return true;
    _gun_reward(cleared);
    _update_combo(cleared);
    if (cleared > 0) {
        _maybe_level_up();
        resolve_overlap();                                   // what lay above the rows may have come down on the rest
    }
    our_field_changed.emit();
    send_field(cleared > 0);
    return true;
}
