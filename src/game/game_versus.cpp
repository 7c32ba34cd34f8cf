// The fighting mode: knockdowns in place of deaths, and rounds.
#include "game/fighters.h"
#include "game/game.h"
#include "net/net.h"
#include <algorithm>

bool GameRules::versus_active() const { return local_vs ? in_game : online() && Net->versus_mode && in_game; }

// The play goes on with the next piece, whatever has stopped it.
void GameRules::_vs_go_on() {
    our_field_changed.emit();
    send_field(true);
    _spawn_next();
    restart_gravity();
}

void GameRules::_knock_down() {
    field = garbage = {};
    _combo = _b2b = 0;
    pieces_dropped = std::max(0, pieces_dropped - 1);
    active = {};
}
void GameRules::get_up() {
    _knock_down();
    tricks.end_all();
    our_field_changed.emit();
    _spawn_next();
    restart_gravity();
}
void GameRules::_clear_for_round() {
    field = garbage = {};
    inventory.clear();
    inventory_changed.emit();
    _combo = _b2b = 0;
}

void GameRules::_versus_knockdown() {
    _knock_down();
    lasting.end_shield_and_blackout();
    our_field_changed.emit();
    send_field(true);
    Net->send_vs_knockdown();
    if (!in_game || !playing) return;   // the referee ended the match, or the round
    _spawn_next();
    restart_gravity();
}

void GameRules::_vs_clear_round_effects() {
    tricks.end_all();
    lasting.end_shield_and_blackout();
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
        _level_lines_base = total_lines;
        _change_level(start_level);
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
    active = {};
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

void GameRules::_on_vs_fx(const std::string& kind, int slot, int ms) {
    if (slot == Net->our_slot && versus_active() && Fighters::super_by_kind(kind)) tricks.start(kind, ms);
}
