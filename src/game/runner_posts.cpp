// Missions whose enemies come back: guards over a hull to be blown up, troopers who march at a line, fliers who dive
// in.
#include "game/game.h"
#include "game/runner.h"
#include <algorithm>

static constexpr double BETWEEN_GUARDS = 2, CHARGE_BARK_EVERY = 20, BREACH_BARK_EVERY = 15, STEADY_EVERY = 30;

static int free_slot(const std::vector<MissionEnemy>& enemies) {
    int slot = 0;
    while (
        std::any_of(enemies.begin(), enemies.end(), [slot](auto& enemy) { return enemy.alive && enemy.slot == slot; }))
        ++slot;
    return slot;
}

// ---- Demolition: doubles plant charges, singles hit the guards ----

void Runner::_begin_demolition() {
    for (int post = 0; post < _int("guards"); ++post)
        _place_guard(post, clock + _draw("first_ms") + BETWEEN_GUARDS * post);
}
void Runner::_place_guard(int post, double fire_at) {
    const int hp = _int("hp");
    std::erase_if(enemies, [post](auto& enemy) { return enemy.slot == post; });
    enemies.push_back(
        {.id = _launched++, .slot = post, .hp = hp, .max = hp, .kind = cfg["enemy"].text(), .fire_at = fire_at});
    _tell({.kind = MissionEvent::guard, .slot = post});
}
void Runner::_step_demolition(double seconds) {
    _enemies_fire(seconds);
    for (int post = 0; post < _int("guards") && !done; ++post) {
        const MissionEnemy* const guard = enemy_in(post);
        if (guard && guard->alive) _respawn.erase(post);
        else if (!_respawn.contains(post)) _respawn[post] = clock + _draw("respawn_ms");
        else if (clock >= _respawn[post]) {
            _respawn.erase(post);
            _place_guard(post, std::max(clock, silenced_until) + _draw("first_ms"));
        }
    }
    if (!done) _run_clock(seconds, "time");
}

void Runner::_demolition_clear(int rows, bool signature) {
    const std::string who = front_id();
    if (rows == 1) {
        MissionEnemy* const guard = _target();
        if (!guard) return;
        ++guard_hits;
        _tell({.kind = MissionEvent::squad_fire, .who = who, .slot = guard->slot, .n = rows});
        return _damage(*guard, who == "anchor" ? 2 : 1, "shot");
    }
    if (signature) {
        if (who == "blastcap") _damage_all(2, "breach");
        else if (who == "anchor") _damage_all(3, "breach");
        else if (who == "updraft") _air_strike(3);
        else if (who == "marshal") _rally(), _damage_all(2, "rally");
        else if (who == "longsight") _shoot_toughest();
        else if (who == "stitch") _patch_up();
        else if (who == "wavelength") _jam(10);
    }
    for (MissionEnemy& guard : enemies) {
        if (!guard.alive || guard.aim_at < 0) continue;
        guard.aim_at = -1;
        guard.fire_at = clock + cfg["knock_s"].real() + _seconds("aim_ms");
        _tell({.kind = MissionEvent::knocked, .slot = guard.slot});
        if (signature || who != "blastcap") continue;
        ++guard_hits;
        _damage(guard, 1, "splash");
    }
    _plant(!signature ? 1 : who == "blastcap" ? 3 : 2, who);
}
void Runner::_plant(int count, const std::string& who) {
    const int goal = _int("goal");
    charges = std::min(goal, charges + count);
    _tell({.kind = MissionEvent::charge, .who = who, .n = count, .of = goal, .lines = charges});
    if (charges < goal) return _bark_at_most("blastcap_charge", CHARGE_BARK_EVERY);
    for (MissionEnemy& guard : enemies)
        if (std::exchange(guard.alive, false)) _tell({.kind = MissionEvent::enemy_down, .slot = guard.slot});
    _finish(true, "planted");
}
void Runner::_demolition_team_up(const std::string& who) {
    silenced_until = std::max(silenced_until, clock + TEAM_UP_SILENCE);
    for (MissionEnemy& guard : enemies) {
        if (!guard.alive) continue;
        guard.fire_at = std::max(guard.fire_at, clock + TEAM_UP_SILENCE + _seconds("aim_ms"));
        guard.aim_at = -1;
    }
    _plant(1, who);
}

// ---- Hold: the nearest trooper is hit, until the time is up ----

void Runner::_begin_hold() { _spawn_at = clock + _draw("first_ms"); }

void Runner::_step_hold(double seconds) {
    const auto up = std::count_if(enemies.begin(), enemies.end(), [](auto& enemy) { return enemy.alive; });
    if (clock >= _spawn_at && up < _int("max_on")) {
        _spawn_at = clock + _draw("spawn_ms");
        _start_trooper();
    }
    for (size_t i = 0; i < enemies.size() && !done; ++i) {
        MissionEnemy& trooper = enemies[i];
        if (!trooper.alive) continue;
        if (clock >= trooper.halt_until) trooper.dist -= seconds / trooper.march;
        trooper.fire_at = clock + std::max(0.0, trooper.dist) * trooper.march;
        if (trooper.aim_at < 0 && trooper.fire_at - clock <= _seconds("aim_ms")) {
            trooper.aim_at = clock;
            _tell({.kind = MissionEvent::enemy_aim, .slot = trooper.slot});
        }
        if (trooper.dist <= 0) _arrive(i);
    }
    time_left = std::max(0.0, time_left - seconds);
    if (done || time_left > 0) return;
    for (MissionEnemy& trooper : enemies)
        if (std::exchange(trooper.alive, false)) _tell({.kind = MissionEvent::retreat, .slot = trooper.slot});
    _finish(true, "held");
}
void Runner::_start_trooper() {
    const List& kinds = cfg["troops"].list();
    double all = 0;
    for (const Value& kind_of_troop : kinds) all += kind_of_troop["w"].real(1);
    double left = double(_random.real()) * all;
    const Value* picked = &kinds.front();
    for (const Value& kind_of_troop : kinds) {
        if ((left -= kind_of_troop["w"].real(1)) > 0) continue;
        picked = &kind_of_troop;
        break;
    }
    const int slot = free_slot(enemies), hp = (*picked)["hp"].integer(2);
    const double march = _within((*picked)["march_ms"]);
    std::erase_if(enemies, [slot](auto& enemy) { return enemy.slot == slot; });
    enemies.push_back({.id = ++_launched,
        .slot = slot,
        .hp = hp,
        .max = hp,
        .kind = (*picked)["kind"].text("sentry"),
        .fire_at = clock + march,
        .march = march});
    _tell({.kind = MissionEvent::troop, .text = enemies.back().kind, .slot = slot});
}
void Runner::_arrive(size_t trooper) {
    const int slot = enemies[trooper].slot, line = _int("line_hp"), rows = _int("breach_lines");
    enemies[trooper].alive = false;
    std::string_view bark;
    bool stopped = true;
    if (front_id() == "marshal" && clock >= _steady_at) {
        _steady_at = clock + STEADY_EVERY;
        bark = "marshal_steady";
    } else if (_jinks()) bark = {};
    else if (_jams()) bark = "wavelength_jammed";
    else stopped = false;
    if (stopped) {
        ++blocked;
        _bark(bark);
        _tell({.kind = MissionEvent::enemy_fire, .slot = slot, .blocked = true});
        return _tell({.kind = MissionEvent::enemy_down, .slot = slot});
    }
    ++breaches;
    _push_rows(rows);
    if (done) return;
    _tell({.kind = MissionEvent::breach, .slot = slot, .n = breaches, .of = line, .lines = rows});
    _bark_at_most("marshal_breach", BREACH_BARK_EVERY);
    if (breaches >= line) _finish(false, "overrun");
}
void Runner::_hold_team_up(const std::string&) { _damage_all(3, "breach"); }

// ---- Intercept: who gets through fires a rocket, and any clear shoots one down ----

void Runner::_begin_intercept() { _spawn_at = clock + _draw("first_ms"); }

void Runner::_step_intercept(double) {
    _land_rockets();
    int up = 0;
    for (size_t i = 0; i < enemies.size() && !done; ++i) {
        MissionEnemy& flier = enemies[i];
        if (!flier.alive) continue;
        if (clock < silenced_until) {
            flier.fire_at = std::max(flier.fire_at, silenced_until + 1);
            flier.aim_at = -1;
        } else if (clock >= flier.fire_at) {
            _get_through(flier);
            continue;
        } else if (flier.aim_at < 0 && clock >= flier.fire_at - _seconds("aim_ms")) {
            flier.aim_at = clock;
            _tell({.kind = MissionEvent::enemy_aim, .slot = flier.slot});
        }
        ++up;
    }
    if (!done && up < _int("air") && clock >= _spawn_at && kills + up < _int("goal")) _dive_in();
}
void Runner::_dive_in() {
    _spawn_at = clock + _draw("launch_ms");
    std::erase_if(enemies, [](auto& enemy) { return !enemy.alive; });
    const int slot = free_slot(enemies), hp = _int("hp");
    enemies.push_back({.id = _launched++,
        .slot = slot,
        .hp = hp,
        .max = hp,
        .kind = cfg["enemy"].text(),
        .fire_at = clock + _draw("run_ms")});
    _tell({.kind = MissionEvent::launch, .text = enemies.back().kind, .slot = slot});
}
void Runner::_get_through(MissionEnemy& flier) {
    const double flight = _seconds("rocket_ms");
    flier.alive = false;
    flier.aim_at = -1;
    ++escaped;
    rockets.push_back({.id = ++_rocket_id, .slot = flier.slot, .at = clock + flight});
    _tell({.kind = MissionEvent::rocket, .slot = flier.slot, .id = _rocket_id, .seconds = float(flight)});
    _tell({.kind = MissionEvent::escaped, .slot = flier.slot, .n = escaped});
}
void Runner::_land_rockets() {
    while (!done && !rockets.empty() && rockets.front().at <= clock) {
        const Flying rocket = rockets.front();
        rockets.erase(rockets.begin());
        if (_lands({.kind = MissionEvent::rocket_hit, .id = rocket.id})) _push_rows(_int("strike_lines"));
    }
}
void Runner::_shoot_rockets(const std::string& who, size_t most) {
    for (; most > 0 && !rockets.empty(); --most) {
        _tell({.kind = MissionEvent::rocket_down, .who = who, .id = rockets.front().id});
        rockets.erase(rockets.begin());
    }
}
void Runner::_intercept_team_up(const std::string& who) {
    _shoot_rockets(who, rockets.size());
    _damage_all(3, "breach");
}
