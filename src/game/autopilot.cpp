#include "game/autopilot.h"
#include "base/log.h"
#include "game/game.h"
#include "net/net.h"
#include <algorithm>
#include <cmath>

static constexpr int FIRST_MS = 500, INTERVAL_MS = 360, CHASE_MS = 120, LOG_MS = 2000;
static constexpr int W = GameRules::W, H = GameRules::H;

void Autopilot::forget() {
    static_cast<AutopilotState&>(*this) = {};
    _tspin_step.stop();
}

void Autopilot::_prepare() {
    _search = std::make_unique<BlockBot>(1, 3, 3, _game.bot_random(1), _game);
    _next_ms = _game.clock_ms() + FIRST_MS;
}

void Autopilot::start_demo(int num_bots) {
    demo = true;
    _prepare();
    _search->skill.mistake = 0;
    if (!_game.game_ended.is_connected(this))   // the demonstration goes on after a win, too
        _game.game_ended.connect(this, &Autopilot::_begin_again);
    _game.start_local_game({.bots = num_bots});
}
void Autopilot::_begin_again() {
    _restart = later(this, [this] { start_demo(); });
}

void Autopilot::take_over(Way way) {
    on = true;
    _way = way;
    _prepare();
}

bool Autopilot::takes_topout() {
    const Orbit& orbit = _game.orbit;
    if (on) {
        const bool out_of_balls = orbit.on && orbit.balls.empty();
        const char* via = _game.active.type ? "no room for the piece" : out_of_balls ? "last ball" : "rising rows";
        log_info("[NETBOT] %s: DIED via %s, balls_left=%d, pieces=%d", Net->nick, via, orbit.balls_left,
            _game.pieces_dropped);
    }
    if (demo) _begin_again();
    return demo;
}

void Autopilot::log_balls(int64_t now) {
    if (!on || now < _next_log_ms) return;
    _next_log_ms = now + LOG_MS;
    const Orbit& orbit = _game.orbit;
    const Ball ball = orbit.balls.empty() ? Ball() : orbit.balls[0];
    const Field& field = _game.field;
    const size_t cells = field.size() - size_t(std::count(field.begin(), field.end(), 0));
    log_info("[NETBOT] %s: ball x=%.1f y=%.1f vx=%.1f vy=%.1f | balls left %d | waits for %d pieces, %.1fs | "
             "stack %d cells",
        Net->nick, ball.x, ball.y, ball.vx, ball.vy, orbit.balls_left, orbit.grace_locks_left(), orbit.grace_left(),
        cells);
}

void Autopilot::step(int64_t now) {
    if (!(demo || on) || !_search || now < _next_ms || !_game.can_act()) return;
    const bool chases = _way == chases_balls && _game.orbit.on;
    _next_ms = now + (chases ? CHASE_MS : INTERVAL_MS);
    if (chases && !_game.orbit.balls.empty()) _chase_ball();
    else if (_way == lets_fall) _only_steer();
    else _place_piece();
}

// Steers the piece to the place that the search has chosen and drops it.
void Autopilot::_place_piece() {
    const Piece& piece = _game.active;
    _search->field = _game.field;
    const int type = piece.type;
    const auto to = _search->choose_placement(type).value_or(BlockBot::Placement{piece.rot, piece.col});
    for (int turns = 0; turns < 4 && piece.rot != to.rot; ++turns) _game.rotate(1);
    for (int moves = 0; moves < W && piece.col < to.col && _game.move(1); ++moves) {}
    for (int moves = 0; moves < W && piece.col > to.col && _game.move(-1); ++moves) {}
    if (on) {
        if (piece.rot != to.rot || piece.col != to.col)
            log_info("[NETBOT] %s: MISSTEER type=%d want col=%d rot=%d, got col=%d rot=%d (ball=%s)", Net->nick, type,
                to.col, to.rot, piece.col, piece.rot, _game.orbit.on ? "true" : "false");
        _fire_at_random();
    }
    _game.hard_drop();
}

void Autopilot::_fire_at_random() {
    Random& random = _search->rng;
    if (_game.orbit.on && random.real() < 0.25f) _game.orbit.fire();
    if (_game.inventory.empty() || random.real() >= 0.12f) return;
    std::vector<int> seats;
    for (auto& [slot, player] : Net->players)
        if (slot != Net->our_slot && !_game.is_slot_dead(slot)) seats.push_back(slot);
    const bool at_itself = seats.empty() || random.real() < 0.2f;
    _game.use_special(at_itself ? Net->our_slot : seats[size_t(random.range(0, int(seats.size()) - 1))]);
}

// Moves pieces sideways only; gravity brings them down.
void Autopilot::_only_steer() {
    const int number = _game.pieces_dropped, to = number * 5 % W;
    if (std::exchange(_steered_piece, number) == number) return;
    const int& col = _game.active.col;
    for (int moves = 0; moves < W && col != to && _game.move(col < to ? 1 : -1); ++moves) {}
}

// Keeps the piece under the first ball that comes down. Without one, the piece goes slowly to its place.
void Autopilot::_chase_ball() {
    const Piece& piece = _game.active;
    if (std::exchange(_planned_piece, _game.pieces_dropped) != _game.pieces_dropped) {
        _search->field = _game.field;
        _plan = _search->choose_placement(piece.type).value_or(BlockBot::Placement{piece.rot, piece.col});
    }
    const auto step_by = [this](int columns) {   // moves the piece the shorter way round; false when it has arrived
        columns = (columns % W + W) % W;
        if (columns) _game.move(columns <= W / 2 ? 1 : -1);
        return columns != 0;
    };

    int top = H;
    for (const FieldCell& cell : _game.piece_cells()) top = std::min(top, cell.row - 1);
    const Ball ball = _game.orbit.balls[0];
    if (ball.vy > 0 && ball.y < float(top)) {
        float x = wrap(ball.x + ball.vx * (float(top) - Orbit::BALL_R - ball.y) / ball.vy, 2 * W);
        if (x > W) x = 2 * W - x;   // thrown back by a wall
        step_by(std::clamp(int(x) + 1, 1, W) - _game.middle_col());
    } else if (piece.rot != _plan.rot) _game.rotate(1);
    else if (!step_by(_plan.col - piece.col)) _game.soft_drop();
    if (_game.orbit.shots > 0 && _search->rng.real() < 0.05f) _game.orbit.fire();
}

// ---- The same T-spin over and over; nothing falls by itself

void Autopilot::start_tspin() {
    _game.start_local_game({.specials = false});
    _show_tspin(0);
}

void Autopilot::_show_tspin(int step) {
    if (!_game.playing) return;
    int pause = 450, next = step + 1;
    switch (step) {
        case 0:
            _game.freeze();
            _game.load_tspin();
            pause = 750;
            break;
        case 1: _game.rotate(1); break;
        case 2: _game.move(-1); break;
        case 3:
            if (_game.ghost_row() == _game.active.row) break;
            _game.soft_drop();
            pause = 50;
            next = step;
            break;
        case 4:
            _game.rotate(1);
            pause = 700;
            break;
        case 5:
            _game.hard_drop();
            pause = 1900;
            next = 0;
    }
    _tspin_step = after_ms(this, pause, [this, next] { _show_tspin(next); });
}
