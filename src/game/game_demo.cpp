// The game plays itself: demonstrations, and clients that test a server.
#include "game/game.h"
#include "base/log.h"
#include "net/net.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr int AP_FIRST_MS = 500, AP_INTERVAL_MS = 360, SHOWCASE_MS = 120;
}

void GameRules::start_attract(int num_bots) {
    attract_mode = true;
    _ap_bot = std::make_unique<BlockBot>(1, 3, 3, _bot_random(1));
    _ap_bot->skill.mistake = 0;
    _ap_next_ms = clock_ms() + AP_FIRST_MS;
    if (!game_ended.is_connected(this)) game_ended.connect(this, &GameRules::_attract_again);   // it may also win
    start_local_game(num_bots, true);
}

void GameRules::_attract_again() {
    _demo = later(this, [this] { start_attract(); });
}

void GameRules::enable_netbot() {
    netbot = true;
    _ap_bot = std::make_unique<BlockBot>(1, 3, 3, _bot_random(1));
    _ap_next_ms = clock_ms() + AP_FIRST_MS;
}

bool GameRules::_demo_takes_topout() {
    if (netbot) {
        const char* via = active.type ? "no room for the piece" : ball_active() && balls.empty() ? "last ball" : "rising rows";
        log_info("[NETBOT] %s: DIED via %s, balls_left=%d, pieces=%d", Net->nick, via, balls_left, pieces_dropped);
    }
    if (attract_mode) _attract_again();
    return attract_mode;
}

void GameRules::_step_autopilot(int64_t now) {
    if (!(attract_mode || netbot) || !_ap_bot || now < _ap_next_ms || !can_act()) return;
    const bool chases = netbot_showcase && ball_active();
    _ap_next_ms = now + (chases ? SHOWCASE_MS : AP_INTERVAL_MS);
    if (chases && !balls.empty()) _steer_to_ball();
    else if (netbot_drain) _steer_to_drain();
    else _steer();
}

// To the place that the search has chosen, and down.
void GameRules::_steer() {
    _ap_bot->field = field;
    const int type = active.type;
    const auto to = _ap_bot->choose_placement(type).value_or(BlockBot::Placement{active.rot, active.col});
    for (int turns = 0; turns < 4 && active.rot != to.rot; ++turns) rotate(1);
    for (int moves = 0; moves < W && active.col < to.col && move(1); ++moves) {}
    for (int moves = 0; moves < W && active.col > to.col && move(-1); ++moves) {}
    if (netbot) {
        if (active.rot != to.rot || active.col != to.col)
            log_info("[NETBOT] %s: MISSTEER type=%d want col=%d rot=%d, got col=%d rot=%d (ball=%s)", Net->nick, type, to.col, to.rot, active.col, active.rot, ball_active() ? "true" : "false");
        _fire_at_random();
    }
    hard_drop();
}

void GameRules::_fire_at_random() {
    Random& random = _ap_bot->rng;
    if (ball_active() && random.real() < 0.25f) fire_shot();
    if (inventory.empty() || random.real() >= 0.12f) return;
    std::vector<int> seats;
    for (auto& [slot, player] : Net->players)
        if (slot != Net->our_slot && !_opp_dead.contains(slot)) seats.push_back(slot);
    const bool at_itself = seats.empty() || random.real() < 0.2f;
    use_special(at_itself ? Net->our_slot : seats[size_t(random.range(0, int(seats.size()) - 1))]);
}

// Gravity does the rest.
void GameRules::_steer_to_drain() {
    if (pieces_dropped == _nb_steered) return;
    _nb_steered = pieces_dropped;
    const int col = pieces_dropped * 5 % W;
    for (int moves = 0; moves < W && active.col != col && move(active.col < col ? 1 : -1); ++moves) {}
}

// Under the first ball that comes down; until one does, slowly to where the piece belongs.
void GameRules::_steer_to_ball() {
    if (pieces_dropped != _sc_piece) {
        _sc_piece = pieces_dropped;
        _ap_bot->field = field;
        _sc_place = _ap_bot->choose_placement(active.type).value_or(BlockBot::Placement{active.rot, active.col});
    }
    const auto step_by = [this](int columns) {               // the shorter way round; false when it is there
        columns = (columns % W + W) % W;
        if (columns) move(columns <= W / 2 ? 1 : -1);
        return columns != 0;
    };

    int top = H;
    for (auto [col, row] : paddle_cells()) top = std::min(top, row);
    const Ball ball = balls[0];
    if (ball.vy > 0 && ball.y < float(top)) {
        float x = wrap(ball.x + ball.vx * (float(top) - BALL_R - ball.y) / ball.vy, 2 * W);
        if (x > W) x = 2 * W - x;                            // thrown back by a wall
        step_by(std::clamp(int(x) + 1, 1, W) - fire_col());
    } else if (active.rot != _sc_place.rot)
        rotate(1);
    else if (!step_by(_sc_place.col - active.col))
        soft_drop();
    if (shots > 0 && _ap_bot->rng.real() < 0.05f) fire_shot();
}

void GameRules::start_tspin_demo() {
    start_local_game(0, false);
    _tspin(0);
}

// The same spin over and over; nothing falls by itself.
void GameRules::_tspin(int step) {
    if (!playing) return;
    int pause = 450, next = step + 1;
    switch (step) {
        case 0:
            _steps.stop();
            debug_srs_tspin();
            pause = 750;
            break;
        case 1: rotate(1); break;
        case 2: move(-1); break;
        case 3:
            if (!_can_move(0, 1)) break;
            soft_drop();
            pause = 50;
            next = step;
            break;
        case 4:
            rotate(1);
            pause = 700;
            break;
        case 5:
            hard_drop();
            pause = 1900;
            next = 0;
    }
    _demo = after_ms(this, pause, [this, next, game = _game_gen] {
        if (game == _game_gen) _tspin(next);
    });
}
