#include "game/lasting.h"
#include "game/game.h"
#include <algorithm>

static constexpr int SHIELD_MS = 12'000, SLOW_MS = 8000;

void Lasting::step(int64_t now) {
    if (_shield && now >= _shield_ends_ms) drop_shield();
}

bool Lasting::shield() const { return _shield && _game.clock_ms() < _shield_ends_ms; }
bool Lasting::blackout() const { return _game.clock_ms() < _blackout_ends_ms; }
bool Lasting::slow() const { return _game.clock_ms() < _slow_ends_ms; }
double Lasting::shield_left() const {
    return _shield ? double(std::max<int64_t>(0, _shield_ends_ms - _game.clock_ms())) / 1000 : 0;
}
double Lasting::blackout_left() const {
    return double(std::max<int64_t>(0, _blackout_ends_ms - _game.clock_ms())) / 1000;
}

void Lasting::raise_shield() {
    _shield = true;
    _shield_ends_ms = _game.clock_ms() + SHIELD_MS;
    shield_changed.emit(true);
}
void Lasting::drop_shield() {
    if (!_shield) return;
    _shield = false;
    _shield_ends_ms = 0;
    shield_changed.emit(false);
}
void Lasting::darken(int ms) { blackout_changed.emit(_blackout_ends_ms = _game.clock_ms() + ms); }
void Lasting::slow_down() { _slow_ends_ms = _game.clock_ms() + SLOW_MS; }

void Lasting::end_shield_and_blackout() {
    drop_shield();
    if (_blackout_ends_ms) blackout_changed.emit(_blackout_ends_ms = 0);
}
