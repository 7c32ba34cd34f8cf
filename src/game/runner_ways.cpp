// Missions in which each clear brings the squad closer to a place: under fire, or between the pings of a net that
// listens.
#include "game/game.h"
#include "game/runner.h"
#include "game/runner_lines.h"
#include <algorithm>

static constexpr double BETWEEN_SNIPERS = 2, AFTER_SILENCE = 1.5, PATROL_AFTER_SILENCE = 2, LIGHT_BARK_EVERY = 40;

void Runner::_move_on(int steps) {
    const int goal = _int("goal");
    progress = std::min(goal, progress + steps);
    _tell({.kind = MissionEvent::advance, .n = progress, .of = goal});
    if (progress < goal) return;
    for (MissionEnemy& enemy : enemies)
        if (std::exchange(enemy.alive, false)) _tell({.kind = MissionEvent::enemy_down, .slot = enemy.slot});
    _finish(true, "reached");
}
void Runner::_way_team_up(const std::string&) {
    pinned = false;
    silenced_until = std::max(silenced_until, clock + TEAM_UP_SILENCE);
    if (pinging()) _hush();
    _move_on(TEAM_UP_STEPS);
}

// ---- Advance: snipers that nobody can hit ----

void Runner::_begin_advance() {
    for (int slot = 0; slot < _int("snipers"); ++slot)
        enemies.push_back({.id = slot,
            .slot = slot,
            .hp = 1,
            .max = 1,
            .kind = cfg["enemy"].text(),
            .sniper = true,
            .fire_at = clock + _draw("first_ms") + BETWEEN_SNIPERS * slot});
}
void Runner::_step_advance(double seconds) {
    _enemies_fire(seconds);
    _run_clock(seconds, "time");
}

void Runner::_advance_clear(int rows, bool signature) {
    const std::string who = front_id();
    int steps = STEPS[rows - 1];
    if (signature) {
        if (who == "marshal") _rally(), steps += 3;
        else if (who == "blastcap" || who == "anchor") steps += 4;
        else if (who == "stitch") _patch_up(), steps += 2;
        else if (who == "wavelength") _jam(15);
        else if (who == "longsight") {
            silenced_until = clock + 15;
            _bark("longsight_silenced");
        } else if (who == "updraft") {
            silenced_until = clock + 6;
            steps += 3;
            _tell({.kind = MissionEvent::air_strike});
        }
        pinned = false;
    } else if (std::exchange(pinned, false)) {
        _tell({.kind = MissionEvent::squad_fire,
            .who = who,
            .slot = enemies.empty() ? 0 : _random.range(0, int(enemies.size()) - 1),
            .n = rows});
        return _tell({.kind = MissionEvent::unpinned});
    }
    _move_on(steps);
}

// ---- Stealth: a clear during a ping is heard, one with a patrol about hits the patrol ----

void Runner::_begin_stealth() {
    _ping_at = clock + _draw("first_ms");
    _patrol_at = clock + _draw("patrol_first_ms");
}
void Runner::_step_stealth(double seconds) {
    _step_sonar();
    _step_patrol();
    if (!done) _run_clock(seconds, "air");
}

void Runner::_step_sonar() {
    if (clock < silenced_until) {
        if (ping_end >= 0 || _ping_at >= silenced_until + AFTER_SILENCE) return;
        _ping_at = silenced_until + AFTER_SILENCE;
        _ping_warned = false;
        return;
    }
    if (ping_end >= 0) {
        if (clock < ping_end) return;
        _ping_at = clock + _draw("ping_ms");
        _ping_warned = false;
        return _hush();
    }
    if (!_ping_warned && clock >= _ping_at - _seconds("warn_ms")) {
        _ping_warned = true;
        _tell({.kind = MissionEvent::sonar_warn, .seconds = float(std::max(0.0, _ping_at - clock))});
        if (cfg["net"].text() == "searchlight") _bark_at_most("marshal_light", LIGHT_BARK_EVERY);
    }
    if (clock < _ping_at) return;
    ping_end = clock + _seconds("ping_len_ms");
    _tell({.kind = MissionEvent::sonar_ping, .seconds = float(_seconds("ping_len_ms"))});
}
void Runner::_hush() {
    ping_end = -1;
    _tell({.kind = MissionEvent::sonar_clear});
}

void Runner::_step_patrol() {
    const bool silenced = clock < silenced_until;
    if (silenced) _patrol_at = std::max(_patrol_at, silenced_until + PATROL_AFTER_SILENCE);
    if (!_any_enemy()) {
        if (clock < _patrol_at) return;
        const int hp = _int("patrol_hp");
        const std::string who = cfg["enemy"].text();
        enemies = {{.hp = hp, .max = hp, .kind = who, .fire_at = clock + _seconds("patrol_spot_ms")}};
        _tell({.kind = MissionEvent::patrol, .slot = 0});
        if (stands("wavelength"))
            _tell({.kind = MissionEvent::radio,
                .who = "wavelength",
                .text = std::string(who == "diver" ? DIVER_PATROL : PATROL)});
        return;
    }
    MissionEnemy& patrol = *_target();
    if (silenced) {
        patrol.fire_at = std::max(patrol.fire_at, silenced_until + AFTER_SILENCE);
        patrol.aim_at = -1;
        return;
    }
    if (patrol.aim_at < 0 && clock >= patrol.fire_at - _seconds("patrol_aim_ms")) {
        patrol.aim_at = clock;
        _tell({.kind = MissionEvent::enemy_aim, .slot = 0});
    }
    if (clock >= patrol.fire_at) _spotted();
}
void Runner::_spotted() {
    ++alarms;
    ++alarms_patrol;
    _target()->alive = false;
    _patrol_at = clock + _draw("patrol_ms");
    _tell({.kind = MissionEvent::enemy_fire, .slot = 0});
    _tell({.kind = MissionEvent::detected, .text = "patrol", .n = alarms});
    if (_jams()) _bark("wavelength_jammed");
    else {
        _push_rows(_int("alarm_lines"));
        if (!done) _knock_back(_int("alarm_push"));
    }
    _tell({.kind = MissionEvent::patrol_gone, .slot = 0});
}

void Runner::_knock_back(int steps) {
    if (steps <= 0 || progress <= 0) return;
    progress = std::max(0, progress - steps);
    _tell({.kind = MissionEvent::knocked_back, .n = progress, .lines = steps});
    _tell({.kind = MissionEvent::advance, .n = progress, .of = _int("goal")});
}

void Runner::_stealth_clear(int rows, bool signature) {
    const std::string who = front_id();
    if (pinging() && !(signature && who == "wavelength")) return _heard();
    if (_any_enemy()) return _hit_patrol(rows, signature);
    int steps = STEPS[rows - 1];
    if (signature) {
        if (who == "marshal") _rally(), steps += 3;
        else if (who == "blastcap" || who == "anchor") steps += 4;
        else if (who == "longsight" || who == "updraft") steps += 2;
        else if (who == "stitch") _patch_up(), steps += 2;
        else if (who == "wavelength") _jam(15), _hush();
    }
    _move_on(steps);
}
void Runner::_heard() {
    _tell({.kind = MissionEvent::detected, .n = ++alarms});
    if (_jams()) {
        _bark("wavelength_jammed");
        return _tell({.kind = MissionEvent::torpedo, .blocked = true});
    }
    const int rows = _int("torpedo_lines");
    _push_rows(rows);
    if (done) return;
    _knock_back(_int("torpedo_push"));
    _tell({.kind = MissionEvent::torpedo, .lines = rows});
}
void Runner::_hit_patrol(int rows, bool signature) {
    const std::string who = front_id();
    const bool heavy = who == "anchor" || who == "blastcap";
    int damage = rows;
    if (signature) damage = heavy || who == "longsight" ? ANY_ARMOR : rows;
    else if (who == "anchor" && rows >= 2) ++damage;
    _tell({.kind = MissionEvent::squad_fire, .who = who, .slot = 0, .n = rows});
    _damage(*_target(), damage, signature && heavy ? "breach" : "shot");
    if (!_any_enemy()) _patrol_at = clock + _draw("patrol_ms");
    if (!signature) return;
    if (who == "marshal") _rally();
    else if (who == "stitch") _patch_up();
    else if (who == "wavelength") _jam(15), _hush();
}
