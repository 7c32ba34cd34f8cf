// What the campaign needs of the rules.
#include "game/game.h"
#include "game/special_codes.h"
#include "net/net.h"
#include <algorithm>

void GameRules::episode_villain(const std::string& id) {
    if (bots.empty()) return;
    const std::string name = villain_name ? villain_name(id) : std::string();
    SeatPlayer& seat = Net->players[bots[0]->slot];
    seat.nick = name.empty() ? "VILLAIN" : upper(name);
    seat.team.clear();
}

void GameRules::episode_finish(bool we_won) {
    if (!in_game) return;
    if (!we_won) {
        dead = true;
        if (!end_time_ms) end_time_ms = clock_ms();
        _remove_active();
    }
    end_game(we_won);
}

bool GameRules::episode_swap(int dir) {
    const auto runner = episode;
    if (solo_mode != "episode" || !runner || !in_game || dead || paused || episode_held()) return false;
    return runner->swap_front(dir);
}

void GameRules::episode_fx(const std::string& kind, int ms) {
    if (kind == "overclock" && in_game && !dead) _restart_gravity();
    tricks.start(kind, ms);
}

void GameRules::episode_patch(int rows) {
    for (int i = 0; i < std::min(rows, H) && in_game && !dead; ++i)
        apply_special_local(Special::CLEAR_LINE, Net->our_slot);
}

bool GameRules::_episode_takes_topout() {
    const auto runner = episode;
    if (solo_mode != "episode" || !runner) return false;
    if (in_game && runner->on_topout(*this)) {
        _episode_knockdown();
        return true;
    }
    return runner->done || !in_game;   // the mission is over: nothing more to lose
}

void GameRules::_episode_knockdown() {
    _knock_down();
    tricks.end_all();
    our_field_changed.emit();
    _spawn_next();
    _restart_gravity();
}

// ---- The campaign's clock stands still while anybody holds it

void GameRules::episode_hold(int ms, std::string_view who) {
    if (!in_game) return;
    const int64_t now = clock_ms();
    if (!_hold_from) _hold_from = now;
    int64_t& end = _holds[std::string(who)];
    end = ms < 0 || end < 0 ? -1 : std::max(end, now + ms);
}

void GameRules::episode_release(std::string_view who) {
    const auto hold = _holds.find(who);
    if (hold == _holds.end()) return;
    _holds.erase(hold);
    if (_holds.empty()) _end_hold();
}

bool GameRules::episode_held() const { return _hold_from != 0; }

bool GameRules::_step_held(int64_t now) {
    if (!_hold_from) return false;
    std::erase_if(_holds, [now](const auto& hold) { return hold.second >= 0 && now >= hold.second; });
    if (!_holds.empty()) return true;
    _end_hold();
    return false;
}

// Gravity and running tricks go on from where they stood; the mission's own clocks have not stopped.
void GameRules::_end_hold() {
    const int64_t now = clock_ms(), held = now - std::exchange(_hold_from, 0);
    _moved_down_ms += held;
    _dropped_ms += held;
    tricks.postpone(held);
    if (episode) episode->last_ms = now;
}
