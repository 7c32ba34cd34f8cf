// The fighting mode: knockdowns in place of deaths, rounds, the super meter, and the tricks of an opponent.
#include "game/game.h"
#include "base/clock.h"

bool GameRules::versus_active() const { return local_vs ? in_game : _online() && Net->versus_mode && in_game; }
void GameRules::_vs_reset() {
    _vs_seen_round = 0;
    _vs_on_hold = false;
    _vs_paused_ms = 0;
    _vs_pause_from = -1;
    vs_taunt_until_ms = 0;
    _vs_taunt_at_ms = -1000000;
    _vs_fx.clear();
    if (vs_meter == 0) return;
    vs_meter = 0;
    vs_meter_changed.emit(0);
    if (_online()) Net->send_vs_meter(0);
}
void GameRules::_versus_knockdown() {}
void GameRules::_vs_clear_round_effects() {}
void GameRules::_on_vs_state(int) {}
void GameRules::_on_vs_fx(const std::string&, int, int) {}
void GameRules::_vs_add_meter(int) {}
void GameRules::_vs_crosswind_tick(int64_t) {}
void GameRules::vs_intermission(bool) {}
bool GameRules::vs_taunting() const { return now_ms() < vs_taunt_until_ms; }
bool GameRules::vs_taunt_ready() const { return now_ms() - _vs_taunt_at_ms >= VS_TAUNT_COOLDOWN_MS; }
bool GameRules::vs_taunt() { return false; }
bool GameRules::vs_fire_super() { return false; }
bool GameRules::vs_fx_active(std::string_view kind) const {
    const auto end = _vs_fx.find(kind);
    return end != _vs_fx.end() && now_ms() < end->second;
}
int GameRules::vs_preview_type(int real, int) const { return real; }
