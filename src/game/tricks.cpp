#include "game/tricks.h"
#include "game/game.h"
#include "net/net.h"
#include <algorithm>

namespace {
constexpr float METER_PER_LINE = 0.085f;
constexpr int TAUNT_EVERY_MS = 15'000, GUST_EVERY_MS = 620, FAKE_MS = 900;
}

void Tricks::start(const std::string& trick, int ms) {
    const int64_t now = _game.clock_ms();
    _ends_ms[trick] = now + ms;
    if (trick == "crosswind") _gust_at_ms = now + GUST_EVERY_MS;
}

bool Tricks::on(std::string_view trick) const {
    const auto end = _ends_ms.find(trick);
    return end != _ends_ms.end() && _game.clock_ms() < end->second;
}

void Tricks::end_all() { _ends_ms.clear(); }

void Tricks::postpone(int64_t ms) {
    _gust_at_ms += ms;
    for (auto& [trick, end] : _ends_ms) end += ms;
}

void Tricks::step(int64_t now) {
    if (!on("crosswind") || !_game.active.type || now < _gust_at_ms) return;
    _gust_at_ms = now + GUST_EVERY_MS;
    const int drawn = _game.rng->randi_range(0, 1) ? 1 : -1;
    Piece& piece = _game.active;
    for (const int side : {drawn, -drawn}) {
        if (_game.collides(_game.active_cells(), piece.col + side, piece.row)) continue;
        piece.col += side;
        _game.active_changed.emit();
        return felt.emit("crosswind", side);
    }
}

// Another type every 900 ms and in every place, and never the real one.
int Tricks::shown_type(int real, int index) const {
    if (!on("pounce")) return real;
    const int64_t salt = _game.clock_ms() / FAKE_MS * 31 + index * 7;
    const int fake = int((real + 1 + salt % 6) % Pieces::TYPE_COUNT) + 1;
    return fake != real ? fake : real % Pieces::TYPE_COUNT + 1;
}

// ---- The super meter and the taunt

void Tricks::set_meter(float to) {
    meter_changed.emit(meter = to);
    if (_game.online()) Net->send_vs_meter(to);
}

void Tricks::fill_meter(int lines, int combo, int four_rows) {
    if (meter >= 1 || on("brimstone")) return;
    float gain = METER_PER_LINE * float(lines);
    if (lines >= 4) gain *= 1.6f;
    if (combo > 1) gain *= 1 + float(std::min(combo - 1, 5)) * 0.12f;
    if (four_rows >= 1) gain *= 1.25f;
    set_meter(std::min(1.f, meter + gain));
}

bool Tricks::fire_super() {
    if (!_game.versus_active() || !_game.playing || meter < 1 || taunting()) return false;
    set_meter(0);
    Net->send_vs_super();
    return true;
}

bool Tricks::taunting() const { return _game.clock_ms() < _taunt_ends_ms; }
bool Tricks::taunt_ready() const { return _game.clock_ms() - _taunt_at_ms >= TAUNT_EVERY_MS; }

bool Tricks::taunt() {
    if (!_game.versus_active() || !Net->vs_taunts_ok || _game.dead || !taunt_ready()) return false;
    _taunt_at_ms = _game.clock_ms();
    _taunt_ends_ms = _taunt_at_ms + TAUNT_MS;
    Net->send_vs_taunt();
    return true;
}
