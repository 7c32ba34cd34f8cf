#include "game/mission_run.h"
#include "game/episode.h"
#include "game/game.h"
#include "game/runner.h"
#include "game/special_codes.h"
#include "net/net.h"
#include <algorithm>

MissionRun::MissionRun(GameRules& game)
    : make([&game](const Map& of, const std::vector<std::string>& members) {
          return std::make_shared<Runner>(of, members, game.round_seed ? Random(game.round_seed) : Random());
      }),
      _game(game) {}

void MissionRun::start(Map record, std::vector<std::string> squad) {
    _record = std::move(record);
    _squad = std::move(squad);
    _game.start_local_game({.mode = "episode"});
}

// Each call below keeps a pointer of its own: the mission may end the round meanwhile, and `runner` is gone then.

void MissionRun::begin() {
    runner = make(_record, _squad);
    if (_record["type"].text() == "showdown") name_villain(_record["villain"].text());
    if (const auto mission = runner) mission->begin(_game);
}
void MissionRun::step(int64_t now) {
    if (const auto mission = runner) mission->tick(_game, now);
}
void MissionRun::rows_cleared(int count, const std::vector<int>& rows) {
    if (const auto mission = runner) mission->on_clear(_game, count, rows);
}

bool MissionRun::takes_topout() {
    const auto mission = runner;
    if (!mission) return false;
    if (_game.in_game && mission->on_topout(_game)) {
        _game.get_up();
        return true;
    }
    return mission->done || !_game.in_game;
}

bool MissionRun::swap(int dir) {
    const auto mission = runner;
    return mission && _game.in_game && !_game.dead && !_game.paused && !held() && mission->swap_front(dir);
}

void MissionRun::finish(bool won) {
    if (!_game.in_game) return;
    if (!won) {
        _game.dead = true;
        if (!_game.end_time_ms) _game.end_time_ms = _game.clock_ms();
        _game.active = {};
    }
    _game.end_game(won);
}

void MissionRun::name_villain(const std::string& id) {
    if (_game.bots.empty()) return;
    const std::string name = Episode::person(id)["name"].text();
    SeatPlayer& seat = Net->players[_game.bots[0]->slot];
    seat.nick = name.empty() ? "VILLAIN" : upper(name);
    seat.team.clear();
}

void MissionRun::play_trick(const std::string& trick, int ms) {
    if (trick == "overclock" && _game.in_game && !_game.dead) _game.restart_gravity();
    _game.tricks.start(trick, ms);
}

void MissionRun::patch(int rows) {
    for (int i = 0; i < std::min(rows, GameRules::H) && _game.in_game && !_game.dead; ++i)
        _game.apply_special_local(Special::CLEAR_LINE, Net->our_slot);
}

// ---- Holds

void MissionRun::hold(int ms, std::string_view who) {
    if (!_game.in_game) return;
    const int64_t now = _game.clock_ms();
    if (!held()) _held_from_ms = now;
    int64_t& end = _holds[std::string(who)];
    end = ms < 0 || end < 0 ? -1 : std::max(end, now + ms);
}

void MissionRun::release(std::string_view who) {
    const auto hold = _holds.find(who);
    if (hold == _holds.end()) return;
    _holds.erase(hold);
    if (_holds.empty()) _go_on();
}

bool MissionRun::step_hold(int64_t now) {
    if (!held()) return false;
    std::erase_if(_holds, [now](const auto& hold) { return hold.second >= 0 && now >= hold.second; });
    if (_holds.empty()) _go_on();
    return held();
}

void MissionRun::_go_on() {
    const int64_t now = _game.clock_ms();
    _game.postpone(now - std::exchange(_held_from_ms, 0));
    if (runner) runner->last_ms = now;
}
