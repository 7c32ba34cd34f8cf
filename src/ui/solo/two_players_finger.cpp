#include "ui/solo/two_players_finger.h"
#include "core/steering.h"
#include "ui/play/touch_input.h"
#include <algorithm>

// TAP and CREEP in units, FLICK_SPEED in cells a second, the others in cells
static constexpr float TAP = 18, CREEP = 10, CREEP_EXTRA = 0.45f, LEAST_FLICK = 2.5f, FLICK_SPEED = 28;

void TwoPlayersFinger::handle(const Event& e, float cell) {
    if (e.kind == Event::press && _touch.finger == NOBODY)
        _touch = {.finger = e.finger, .start = e.at, .last = e.at, .start_ms = e.ms, .last_ms = e.ms};
    if (e.finger != _touch.finger) return;
    if (e.kind == Event::move) _drag(e, cell);
    if (e.kind == Event::release) _release(e, cell);
    if (e.kind == Event::release || e.kind == Event::cancel) _touch = {};
}

void TwoPlayersFinger::_drag(const Event& e, float cell) {
    const Vec2 by = e.at - std::exchange(_touch.last, e.at);
    const float seconds = float(e.ms - std::exchange(_touch.last_ms, e.ms)) / 1000;
    _touch.moved |= (e.at - _touch.start).length() > TAP;
    _touch.falls |= TouchInput::vlock_trips({by, seconds}, cell);
    if (!_touch.falls) _follow_sideways(e.at.x, by.x, cell);
    for (_touch.down += std::max(0.f, by.y); _touch.down >= cell; _touch.down -= cell) _match.soft_drop(_player);
}

// The piece stays in its column until the finger is well inside the next one, and comes back as late.
void TwoPlayersFinger::_follow_sideways(float x, float dx, float cell) {
    const float way = (x - _touch.start.x) / cell;
    float dead_zone = std::clamp(float(steering().touch_move_deadzone), 0.5f, 1.3f);
    if (steering().touch_creep_guard && std::abs(dx) <= CREEP) dead_zone += CREEP_EXTRA;
    int target = _touch.columns;
    while (way - float(target) > dead_zone) ++target;
    while (float(target) - way > dead_zone) --target;
    const int dir = target > _touch.columns ? 1 : -1;
    while (_touch.columns != target && _match.move(_player, dir)) _touch.columns += dir;
    // At a wall, the finger can turn back at once
    if (_touch.columns != target) _touch.start.x = x - float(_touch.columns) * cell;
}

void TwoPlayersFinger::_release(const Event& e, float cell) const {
    const float down = (e.at.y - _touch.start.y) / cell,
                seconds = std::max(0.001f, float(e.ms - _touch.start_ms) / 1000);
    if (!_touch.moved) _match.turn(_player);
    else if (down >= LEAST_FLICK && down / seconds >= FLICK_SPEED) _match.hard_drop(_player);
}
