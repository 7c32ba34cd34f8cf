// The fighting mode: knockdowns in place of deaths, rounds, the super meter, and the tricks of an opponent.
#include "game/game.h"
#include "net/net.h"
#include <algorithm>

namespace { constexpr float METER_PER_LINE = 0.085f; }

bool GameRules::versus_active() const { return local_vs ? in_game : _online() && Net->versus_mode && in_game; }

void GameRules::_set_meter(float to) {
    vs_meter_changed.emit(vs_meter = to);
    if (_online()) Net->send_vs_meter(to);
}

// Play goes on, whatever stopped it, with the next piece.
void GameRules::_vs_go_on() {
    our_field_changed.emit();
    send_field(true);
    _spawn_next();
    _restart_gravity();
}

void GameRules::_knock_down() {
    field = garbage = {};
    _combo = _b2b = 0;
    pieces_dropped = std::max(0, pieces_dropped - 1);
    _remove_active();
}
void GameRules::_clear_for_round() {
    field = garbage = {};
    inventory.clear();
    inventory_changed.emit();
    _combo = _b2b = 0;
}

void GameRules::_versus_knockdown() {
    _knock_down();
    _drop_shield();
    _end_blackout();
    our_field_changed.emit();
    send_field(true);
    Net->send_vs_knockdown();
    if (!in_game || !playing) return;   // the referee ended the match, or the round
    _spawn_next();
    _restart_gravity();
}

void GameRules::_vs_clear_round_effects() {
    _vs_fx.clear();
    _crosswind_at = 0;
    if (_shield || _shield_until) _drop_shield();
    _end_blackout();
    _mutate_left = 0;
    _torn = false;
    _buf_rot = 0;
}

void GameRules::_on_vs_state(int round_no) {
    const int before = _vs_seen_round;
    if (round_no == before) return;
    _vs_seen_round = round_no;
    if (_vs_on_hold && before <= 0 && versus_active()) return;   // rejoined a match that is paused
    const bool held = std::exchange(_vs_on_hold, false);
    if (round_no <= 1 || !versus_active()) return;   // the start of the game has begun the first round

    if (!held) {
        _clear_for_round();
        _vs_round_level_reset();
        _vs_clear_round_effects();
    }
    _go_on();
    dead = false;
    playing = true;
    if (_vs_pause_from >= 0) _vs_paused_ms += clock_ms() - _vs_pause_from;
    _vs_pause_from = -1;
    if (!_steps.running()) _start_steps();
    _vs_go_on();
}

void GameRules::vs_intermission(bool clear) {
    if (!versus_active()) return;
    if (active.type) pieces_dropped = std::max(0, pieces_dropped - 1);
    if (_vs_pause_from < 0) _vs_pause_from = clock_ms();
    playing = false;
    _go_on();
    _remove_active();
    active_changed.emit();
    if (!clear) {   // somebody reconnects: the board waits as it is
        _vs_on_hold = true;
        _vs_clear_round_effects();
        our_field_changed.emit();
        return;
    }
    _clear_for_round();
    _vs_clear_round_effects();
    our_field_changed.emit();
    send_field(true);
}

void GameRules::_vs_add_meter(int lines) {
    if (lines <= 0 || !versus_active()) return;
    Net->send_vs_clear(lines);
    if (vs_meter >= 1 || vs_fx_active("brimstone") || !versus_active()) return;
    float gain = METER_PER_LINE * float(lines);
    if (lines >= 4) gain *= 1.6f;
    if (_combo > 1) gain *= 1 + float(std::min(_combo - 1, 5)) * 0.12f;
    if (_b2b >= 1) gain *= 1.25f;
    _set_meter(std::min(1.f, vs_meter + gain));
}

bool GameRules::vs_taunting() const { return clock_ms() < vs_taunt_until_ms; }
bool GameRules::vs_taunt_ready() const { return clock_ms() - _vs_taunt_at_ms >= VS_TAUNT_COOLDOWN_MS; }

bool GameRules::vs_taunt() {
    if (!versus_active() || !Net->vs_taunts_ok || dead || !vs_taunt_ready()) return false;
    _vs_taunt_at_ms = clock_ms();
    vs_taunt_until_ms = _vs_taunt_at_ms + VS_TAUNT_MS;
    Net->send_vs_taunt();
    return true;
}

bool GameRules::vs_fire_super() {
    if (!versus_active() || !playing || vs_meter < 1 || vs_taunting()) return false;
    _set_meter(0);
    Net->send_vs_super();
    return true;
}

void GameRules::_on_vs_fx(const std::string& kind, int slot, int ms) {
    if (slot == Net->our_slot && versus_active()) _start_trick(kind, ms);
}

void GameRules::_start_trick(const std::string& kind, int ms) {
    const int64_t now = clock_ms();
    _vs_fx[kind] = now + ms;
    if (kind == "crosswind") _crosswind_at = now + VS_CROSSWIND_MS;
}

bool GameRules::vs_fx_active(std::string_view kind) const {
    const auto end = _vs_fx.find(kind);
    return end != _vs_fx.end() && clock_ms() < end->second;
}

// Another type every 900 ms and in every place, and never the real one.
int GameRules::vs_preview_type(int real, int index) const {
    if (!vs_fx_active("pounce")) return real;
    const int64_t salt = clock_ms() / 900 * 31 + index * 7;
    const int fake = int((real + 1 + salt % 6) % Pieces::TYPE_COUNT) + 1;
    return fake != real ? fake : real % Pieces::TYPE_COUNT + 1;
}

void GameRules::_vs_crosswind_tick(int64_t now) {
    if (!vs_fx_active("crosswind") || !active.type || now < _crosswind_at) return;
    _crosswind_at = now + VS_CROSSWIND_MS;
    const int drawn = rng->randi_range(0, 1) ? 1 : -1;
    for (const int side : {drawn, -drawn}) {
        if (!_can_move(side, 0)) continue;
        active.col += side;
        active_changed.emit();
        return trick_felt.emit("crosswind", side);
    }
}
