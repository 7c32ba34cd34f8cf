// The fixed step, gravity, and the player's controls.
#include "game/game.h"
#include "base/counters.h"
#include "net/net.h"
#include <algorithm>
#include <cmath>

static Counter step_time("game_step");

static constexpr int LONGEST_GAP_MS = 1000;
static constexpr double OVERCLOCK = 3;   // times as fast

// Counts it as a break when the program stood still for a while, as on a machine that slept. Online the round went on.
void GameRules::_notice_gap() {
    const int64_t gap = clock_ms() - _last_step_ms;
    if (gap <= LONGEST_GAP_MS || !local_game || paused || !playing || autopilot.demo) return;
    _break_ms += gap;
    woken.emit();
}

void GameRules::step(float seconds) {
    const Timed timed(step_time);
    _notice_gap();
    const int64_t now = clock_ms();
    if (paused && !_break_from) {   // by the server: all clocks run on, but the piece waits where it is
        _moved_down_ms += now - _last_step_ms;
        _dropped_ms += now - _last_step_ms;
    }
    _last_step_ms = now;
    if (paused || !in_game || mission.step_hold(now)) return;
    if (!_step_room(now, seconds) || !playing || dead) return;
    if (!_step_solo(now) || !in_game || dead) return;

    if (!active.type) {
        if (now - _dropped_ms < piece_delay_ms) return;
        _spawn_next();
        _moved_down_ms = now;
        return;
    }
    tricks.step(now);
    if (!lesson.no_gravity) _gravity(now);
}

bool GameRules::_step_room(int64_t now, float seconds) {
    _timeline_sample(now);
    lasting.step(now);
    targets.step(now);
    assist.step(now);

    if (_sd_next_ms && !dead && now >= _sd_next_ms) {
        _sd_next_ms = secs_between_add > 0 ? now + secs_between_add * int64_t(1000) : 0;
        _sp_add_line(1);
        if (!in_game || dead) return false;
        resolve_overlap();
        our_field_changed.emit();
        send_field(true);
        if (!in_game || dead) return false;
    }
    if (orbit.on && playing && !dead) {
        autopilot.log_balls(now);
        if (!orbit.step(seconds)) _player_dead();
        if (!in_game || dead) return false;
    }
    if (!bots.empty()) _tick_bots(seconds);
    if (!in_game) return false;
    autopilot.step(now);
    if (in_game && map.on) map.step(now);
    return in_game;
}

bool GameRules::_step_solo(int64_t now) {
    const int game = _game_gen;
    solo().step(*this, now);
    return in_game && game == _game_gen && !journey.frozen();
}

std::string GameRules::solo_timer_text() const { return playing && start_time_ms ? solo().clock(*this) : ""; }

void GameRules::_gravity(int64_t now) {
    const int64_t interval = std::max<int64_t>(classic_server() ? 4 : 2, int64_t(grav_ms()));
    bool moved = false;
    while (active.type && now - _moved_down_ms >= interval) {
        _moved_down_ms += interval;
        if (_can_move(0, 1)) {
            ++active.row;
            _down_check = false;
            moved = true;
        } else if (!_down_check) _down_check = true;
        else {
            _lock_piece();
            break;
        }
    }
    // After a lock there is no piece, unless the rest of a torn one still falls
    if (moved && active.type) active_changed.emit();
}
void GameRules::restart_gravity() { _moved_down_ms = _dropped_ms = clock_ms(); }
void GameRules::postpone(int64_t ms) {
    _moved_down_ms += ms;
    _dropped_ms += ms;
    tricks.postpone(ms);
}

double GameRules::grav_ms() const {
    double ms = grav_interval_ms;
    if (lasting.slow()) ms *= 2;
    if (tricks.on("overclock")) ms /= OVERCLOCK;
    return ms;
}

float GameRules::fall_progress() const {
    if (!active.type || lesson.no_gravity || !_steps.running() || !_can_move(0, 1)) return 0;
    const int64_t now = mission.held() ? mission.held_from_ms() : paused ? _last_step_ms : clock_ms();
    return float(std::clamp(double(now - _moved_down_ms) / std::max(1.0, grav_ms()), 0.0, 1.0));
}

bool GameRules::classic_server() const { return online() && Net->mode != Protocol::MODE_ZELVARIN; }
bool GameRules::enhanced_features() const { return !classic_server(); }

bool GameRules::can_act() const {
    return playing && !paused && !dead && active.type && !journey.frozen() && !mission.held();
}

bool GameRules::move(int dx) {
    if (!can_act() || !lesson.allows("move")) return false;
    if (tricks.on("mirror")) {
        dx = -dx;
        tricks.felt.emit("mirror", dx);
    }
    if (!_can_move(dx, 0)) {
        move_blocked.emit(dx, 0);
        return false;
    }
    active.col += dx;
    ++moves_made;
    orbit.piece_moved(dx);
    active_changed.emit();
    return true;
}

void GameRules::slam(int dir) {
    const auto at_edge = [this, dir] {   // where the field wraps, a piece would go round it for ever
        const FieldCells cells = piece_cells();
        const auto touches = [dir](const FieldCell& cell) { return cell.col == (dir < 0 ? 1 : W); };
        return orbit.on && !piece_straddles_seam() && std::any_of(cells.begin(), cells.end(), touches);
    };
    for (int moves = 0; moves < W && !at_edge() && move(dir); ++moves) {}
}

void GameRules::soft_drop(bool can_lock) {
    if (!can_act() || !lesson.allows("soft")) return;
    if (tricks.on("deadweight")) return tricks.felt.emit("deadweight", 0);
    if (_can_move(0, 1)) {
        ++active.row;
        _down_check = false;
        active_changed.emit();
    } else if (!_down_check || !can_lock) {
        _down_check = true;
        move_blocked.emit(0, 1);
    } else _lock_piece();
}

bool GameRules::hard_drop() {
    if (!can_act() || !lesson.allows("hard")) return false;
    if (tricks.on("deadweight")) {
        move_blocked.emit(0, 1);
        tricks.felt.emit("deadweight", 0);
        return false;
    }
    ++moves_made;
    const int from = active.row;
    active.row = ghost_row();
    if (const int distance = active.row - from) {
        orbit.piece_dropped(from, active.row);
        hard_dropped.emit(piece_cells(), distance);
    }
    active_changed.emit();
    if (active.type) _lock_piece();
    return true;
}

void GameRules::hold() {
    if (_torn || !can_act() || !can_hold || !enhanced_features() || !lesson.allows("hold") || !daily.seq.empty())
        return;
    const int type = std::exchange(held_type, active.type), rot = std::exchange(held_rot, active.rot);
    auto mut = std::exchange(held_mut, active.mut);
    if (type) _restore_from_hold(type, rot, std::move(mut));
    else _spawn_next();
    can_hold = false;
    preview_changed.emit();
    hold_used.emit();
}

// The piece that comes back takes the place of the one that went in.
void GameRules::_restore_from_hold(int type, int rot, std::vector<Cells> mut) {
    active = {type, 0, active.col, active.row, std::move(mut)};
    active.rot = rot % _active_rot_count();
    const Cells& cells = active_cells();
    const auto [highest, lowest] =
        std::minmax_element(cells.begin(), cells.end(), [](auto& a, auto& b) { return a.y < b.y; });
    active.col = _inside_walls(cells, active.col);
    active.row = std::min(active.row, H - lowest->y);
    active.row = std::max(active.row, 1 - highest->y);
    piece_spawned.emit();
    assist.piece_came();
    stats_changed.emit();
    active_changed.emit();
    resolve_overlap();
}
