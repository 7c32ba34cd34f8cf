// A courier's boat to be caught. It pulls away by itself, the faster the closer the squad is, and drops mines.
#include "game/game.h"
#include "game/runner.h"
#include <algorithm>

static constexpr size_t MOST_MINES = 2;
static constexpr double SLOW_SECONDS = 6, MINE_BARK_EVERY = 25;

void Runner::_begin_chase() {
    gap = gap_min = _int("gap");
    _pull_at = clock + _seconds("pull_ms");
    _mine_at = clock + _draw("mine_first_ms");
}
double Runner::_pull_interval() const {
    const double k = std::clamp(1 - (_int("gap") - gap) * cfg["pull_ease"].real(), 0.5, 1.0);
    return _seconds("pull_ms") * k * (clock < _slow_until ? 2 : 1);
}

void Runner::_step_chase(double) {
    if (clock >= _pull_at) {
        _pull_at = clock + _pull_interval();
        _change_gap(1);
    }
    while (!done && !mines.empty() && mines.front().at <= clock) {
        const Flying mine = mines.front();
        mines.erase(mines.begin());
        if (!_lands({.kind = MissionEvent::mine_hit, .id = mine.id})) continue;
        ++mines_hit;
        _push_rows(_int("mine_lines"));
        if (!done) _change_gap(_int("mine_push"));
    }
    if (done || clock < _mine_at) return;
    _mine_at = clock + _draw("mine_ms");
    if (clock < silenced_until || mines.size() >= MOST_MINES) return;
    const double warning = _seconds("mine_warn_ms");
    mines.push_back({.id = ++_mine_id, .at = clock + warning});
    _tell({.kind = MissionEvent::mine, .id = _mine_id, .seconds = float(warning)});
    _bark_at_most("updraft_mine", MINE_BARK_EVERY);
}

void Runner::_change_gap(int by) {
    const int most = _int("gap_max");
    gap = std::clamp(gap + by, 0, most);
    gap_min = std::min(gap_min, gap);
    _tell({.kind = MissionEvent::gap, .n = gap, .of = most, .lines = by});
    if (gap == 0) {
        mines.clear();
        _finish(true, "caught");
    } else if (gap == most) _finish(false, "escaped");
}
void Runner::_shoot_mines(const std::string& who, size_t most) {
    for (; most > 0 && !mines.empty(); --most) {
        ++mines_shot;
        _tell({.kind = MissionEvent::mine_shot, .who = who, .id = mines.front().id});
        mines.erase(mines.begin());
    }
}

void Runner::_chase_clear(int rows, bool signature) {
    const std::string who = front_id();
    int steps = STEPS[rows - 1];
    if (!mines.empty()) {
        _shoot_mines(who, 1);
        if (!signature && !(who == "blastcap" && rows >= 2) && --steps == 0) return;
    }
    if (signature) steps += _chase_signature(who);
    else if (who == "anchor" && rows >= 2) ++steps;
    _tell({.kind = MissionEvent::squad_fire, .who = who, .slot = -1, .n = rows});
    _change_gap(-steps);
}
int Runner::_chase_signature(const std::string& who) {
    if (who == "marshal") return _rally(), 2;
    if (who == "stitch") return _patch_up(), 1;
    if (who == "anchor") return _shoot_mines(who, mines.size()), 1;
    if (who == "updraft") return _tell({.kind = MissionEvent::throttle}), 3;
    if (who == "wavelength") {
        _jam(10);
        _mine_at = std::max(_mine_at, clock + 10);
        return 1;
    }
    if (who != "blastcap" && who != "longsight") return 0;
    _tell({.kind = MissionEvent::courier_hit, .who = who});
    if (who == "longsight") return 3;
    _slow_until = clock + SLOW_SECONDS;
    _pull_at = std::max(_pull_at, clock + _pull_interval());
    return 2;
}
void Runner::_chase_team_up(const std::string& who) {
    _shoot_mines(who, mines.size());
    silenced_until = std::max(silenced_until, clock + TEAM_UP_SILENCE);
    _mine_at = std::max(_mine_at, clock + TEAM_UP_SILENCE);
    _change_gap(-TEAM_UP_STEPS);
}
