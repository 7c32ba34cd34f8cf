#include "ui/play/touch_input.h"
#include "core/steering.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/field/play_keys.h"
#include <algorithm>

namespace {
constexpr float USUAL_CELL = 24, TAP_MAX_PX = 18;
// CPS: cells a second
constexpr float MIN_DROP_CELLS = 2.5f, FLICK_CPS = 28, UPFLICK_MIN_CELLS = 1.5f, UPFLICK_CPS = 24;
constexpr float VLOCK_CPS = 27, VLOCK_CELLS = 0.3f, SHORTEST_STROKE = 1 / 240.f;
constexpr float CREEP_PX = 10, CREEP_EXTRA = 0.45f;
constexpr float EMOTE_UP_CELLS = 1.8f, EMOTE_KEEP_CELLS = 0.8f, EMOTE_DWELL_S = 0.2f;
constexpr float TZ_DECIDE = 0.12f, TZ_SWIPE_CELLS = 0.7f;
constexpr int MOST_STEPS = 24;   // steps of the piece for one event or frame

bool is_live() {
    return steering().touch_scheme != TouchInput::buttons && (Game->playing || (Game->in_game && Game->dead));
}
}

TouchInput::TouchInput(Table table) : _table(std::move(table)) {}

float TouchInput::_cell() const {
    const float cell = _table.cell();
    return cell > 0 ? cell : USUAL_CELL;
}
bool TouchInput::vlock_trips(const Stroke& stroke, float cell) {
    const float down = stroke.by.y;
    return down / cell / std::max(stroke.seconds, SHORTEST_STROKE) > VLOCK_CPS && down > std::abs(stroke.by.x)
        && down > VLOCK_CELLS * cell;
}

// ---- The finger ----

void TouchInput::handle(Event& e) {
    if (e.kind == Event::press) {
        if (!_wheel) _begin(e);   // a second finger doesn't take the wheel from the first
    } else if (e.finger == _finger) {
        if (e.kind == Event::move && is_live()) _drag(e);
        if (e.kind == Event::release) _release(e);
        if (e.kind == Event::cancel && std::exchange(_wheel, false)) _table.hide_wheel();
        if (e.kind == Event::release || e.kind == Event::cancel) _finger = NOBODY;
    }
    e.used = true;
}

void TouchInput::_begin(const Event& e) {
    _finger = is_live() ? e.finger : NOBODY;
    _start = _last = e.at;
    _start_ms = _last_ms = e.ms;
    _piece = NO_PIECE;
    _moved = _over = _locked = _swipe = false;
    _columns = _zone = _zone_moves = 0;
    _down = _held_up = 0;
    _adopt();
    const Rect well = _table.well();
    if (steering().touch_scheme == zones && well.has(e.at)) _zone = e.at.x < well.center().x ? -1 : 1;
    _wait = TZ_DECIDE;
}

bool TouchInput::_adopt() {
    if (_over || !Game->playing) return false;
    const bool there = Game->active.type != 0;
    if (_piece == NO_PIECE && there) _piece = Game->pieces_dropped;
    _over = _piece != NO_PIECE && (!there || _piece != Game->pieces_dropped);
    return there && !_over;
}

void TouchInput::_drag(const Event& e) {
    const Vec2 by = e.at - _last;
    const float seconds = float(e.ms - _last_ms) / 1000;
    _last = e.at;
    _last_ms = e.ms;
    if (_wheel || Game->dead || !_adopt()) return;

    if ((e.at - _start).length() > TAP_MAX_PX && !std::exchange(_moved, true) && steering().touch_scheme == assist)
        Game->assist.dismiss();
    if (steering().touch_scheme == zones) {
        _drag_zone();
        if (_swipe) _follow_down(by.y);
        return;
    }
    _locked = _locked || vlock_trips({by, seconds}, _cell());
    if (!_locked) _follow_sideways(e.at.x, by.x);
    _follow_down(by.y);
}

// The piece stays in its column until the finger is well inside the next one, and comes back as late.
void TouchInput::_follow_sideways(float x, float dx) {
    const float cell = _cell(), way = (x - _start.x) / cell;
    float dead_zone = std::clamp(float(steering().touch_move_deadzone), 0.5f, 1.3f);
    if (steering().touch_creep_guard && std::abs(dx) <= CREEP_PX) dead_zone += CREEP_EXTRA;
    int target = _columns;
    while (way - float(target) > dead_zone) ++target;
    while (float(target) - way > dead_zone) --target;

    const int dir = target > _columns ? 1 : -1;
    for (int steps = 0; _columns != target && steps < MOST_STEPS && Game->move(dir); ++steps) {
        _columns += dir;
        _moved = true;   // no tap, even if a small cell is narrower than a tap may be
    }
    if (_columns != target) _start.x = x - float(_columns) * cell;   // at a wall, the finger can turn back at once
}
void TouchInput::_follow_down(float dy) {
    const float cell = _cell();
    _down += std::max(0.f, dy);
    for (int steps = 0; _down >= cell && steps < MOST_STEPS; ++steps) {
        _down -= cell;
        Game->soft_drop(false);
    }
}

void TouchInput::_release(const Event& e) {
    if (std::exchange(_wheel, false)) return _table.close_wheel();
    if (!is_live() || Game->dead) return;
    const float ms = std::max(1.f, float(e.ms - _start_ms));
    if (steering().touch_scheme == zones) _release_zone(ms);
    else if (_moved) _flick(ms);
    else _tap();
}

bool TouchInput::_flicks_down(float ms) const {
    return _cells_down() >= MIN_DROP_CELLS && _cells_down() * 1000 / ms >= FLICK_CPS;
}
void TouchInput::_flick(float ms) {
    const float down = _cells_down();
    if (_flicks_down(ms)) {
        if (_adopt()) drop_piece();
    } else if (down <= -UPFLICK_MIN_CELLS && down * 1000 / ms <= -UPFLICK_CPS) Game->use_special(Net->our_slot);
}
void TouchInput::_tap() {
    if (_table.tap_name(_start)) return;
    if (const int seat = _table.seat_at(_start)) return Game->use_special(seat);
    if (!_adopt()) return;
    const int suggestion =
        steering().touch_scheme == assist && !Game->assist.slots.empty() ? _table.suggestion_at(_start) : -1;
    if (suggestion >= 0) Game->assist.drop_at(suggestion);
    else turn_piece(1);
}

// ---- Tap zones ----

void TouchInput::_drag_zone() {
    if (_swipe || _zone_moves > 0 || std::abs(_cells_down()) <= TZ_SWIPE_CELLS) return;
    _swipe = true;
    _zone = 0;
    if (_cells_down() < 0) turn_piece(1);
}
void TouchInput::_release_zone(float ms) {
    if (!_adopt()) return;
    if (_swipe && _flicks_down(ms)) drop_piece();
    else if (_zone && !_zone_moves) Game->move(_zone);
}

// ---- Time passes while the finger is down ----

void TouchInput::step(float seconds) {
    if (_finger == NOBODY || !is_live()) return;
    if (steering().touch_scheme == zones) _step_zone(seconds);
    else _step_wheel(seconds);
}

// A finger held above its start opens the wheel, and then points at a message.
void TouchInput::_step_wheel(float seconds) {
    if (_wheel || _locked) return;
    const float least = _held_up > 0 ? EMOTE_KEEP_CELLS : EMOTE_UP_CELLS;
    _held_up = -_cells_down() >= least ? _held_up + seconds : 0;
    if (_held_up < EMOTE_DWELL_S) return;
    _wheel = true;
    _table.open_wheel();
}
void TouchInput::_step_zone(float seconds) {
    if (!_zone || !_adopt()) return;
    _wait -= seconds;
    for (int steps = 0; _wait <= 0 && steps < MOST_STEPS; ++steps) {
        const int pause_ms = _zone_moves++ == 0 ? std::max(50, steering().das_ms) : std::max(10, steering().arr_ms);
        _wait += float(pause_ms) / 1000;
        if (!Game->move(_zone)) _wait = std::max(_wait, float(pause_ms) / 1000);
    }
}
