// Shots at enemies and at the squad, and firefights, which consist of nothing else.
#include "game/game.h"
#include "game/runner.h"
#include <algorithm>

static constexpr double BETWEEN_FIRST_SHOTS = 1.6;
static constexpr int JINK_EVERY = 3, JAM_EVERY = 4, CRIT_EVERY = 3;

// ---- Whom a clear hits ----

bool Runner::_any_enemy() const {
    return std::any_of(enemies.begin(), enemies.end(), [](auto& enemy) { return enemy.alive; });
}
const MissionEnemy* Runner::enemy_in(int slot) const {
    const MissionEnemy* found = nullptr;
    for (const MissionEnemy& enemy : enemies)
        if (enemy.slot == slot && (!found || enemy.alive)) found = &enemy;
    return found;
}
// The living enemy who would shoot or arrive next; in other missions the first living one.
MissionEnemy* Runner::_target() {
    const bool soonest = kind == "intercept" || kind == "demolition" || kind == "hold";
    MissionEnemy* found = nullptr;
    for (MissionEnemy& enemy : enemies)
        if (enemy.alive && (!found || (soonest && enemy.fire_at < found->fire_at))) found = &enemy;
    return found;
}

void Runner::_damage(MissionEnemy& enemy, int amount, const char* effect) {
    if (!enemy.alive) return;
    enemy.hp = std::max(0, enemy.hp - amount);
    _tell({.kind = MissionEvent::hit, .text = effect, .slot = enemy.slot, .n = amount, .of = enemy.hp});
    if (enemy.hp > 0) return;
    enemy.alive = false;
    _tell({.kind = MissionEvent::enemy_down, .slot = enemy.slot});
    if (kind == "intercept" || kind == "hold") ++kills;
    if (kind == "intercept" && kills >= _int("goal")) _finish(true, "cleared");
}
void Runner::_damage_all(int amount, const char* effect, const MissionEnemy* but) {
    for (MissionEnemy& enemy : enemies)
        if (&enemy != but) _damage(enemy, amount, effect);
}
void Runner::_shoot_toughest() {
    MissionEnemy* toughest = _target();
    for (MissionEnemy& enemy : enemies)
        if (enemy.alive && toughest && enemy.hp > toughest->hp) toughest = &enemy;
    if (toughest) _damage(*toughest, ANY_ARMOR, "longshot");
}

void Runner::_fire_clear(int rows, bool signature) {
    MissionEnemy* const target = _target();
    if (!target) return;
    const std::string who = front_id();
    if (signature) return _fire_signature(who, *target);
    int damage = rows;
    if (who == "anchor" && rows >= 2) ++damage;
    if (who == "longsight" && rows == 1 && ++_singles % CRIT_EVERY == 0) {
        damage = 2;
        _tell({.kind = MissionEvent::crit, .slot = target->slot});
    }
    const bool grenade = who == "blastcap" && rows >= 2;
    _tell({.kind = MissionEvent::squad_fire, .who = who, .slot = target->slot, .n = rows});
    _damage(*target, damage, grenade ? "grenade" : "shot");
    if (!grenade) return;
    const auto other =
        std::find_if(enemies.begin(), enemies.end(), [target](auto& enemy) { return enemy.alive && &enemy != target; });
    if (other != enemies.end()) _damage(*other, 1, "splash");
}

void Runner::_fire_signature(const std::string& who, MissionEnemy& target) {
    if (who == "marshal") {
        _rally();
        _damage_all(2, "rally");
    } else if (who == "blastcap") {
        _damage(target, 5, "breach");
        _damage_all(2, "splash", &target);
    } else if (who == "longsight") _shoot_toughest();
    else if (who == "anchor") _damage_all(3, "breach");
    else if (who == "stitch") {
        _patch_up();
        _damage(target, 2, "shot");
    } else if (who == "wavelength") {
        _jam(10);
        _damage_all(1, "shot");
    } else if (who == "updraft") _air_strike(3);
}

// ---- Shots at the squad ----

// While a silence lasts, all shots move back together, so that the first enemy has to aim again after it and the time
// between the shots stays.
void Runner::_put_off_shots() {
    double first = std::numeric_limits<double>::infinity();
    for (const MissionEnemy& enemy : enemies)
        if (enemy.alive) first = std::min(first, enemy.fire_at);
    const double late = std::max(0.0, silenced_until + _seconds("aim_ms") - first);
    for (MissionEnemy& enemy : enemies) {
        enemy.aim_at = -1;
        enemy.fire_at += late;
    }
}

void Runner::_enemies_fire(double) {
    if (kind != "firefight" && clock < silenced_until) return _put_off_shots();
    for (size_t i = 0; i < enemies.size() && !done; ++i) {
        MissionEnemy& enemy = enemies[i];
        if (!enemy.alive) continue;
        if (enemy.aim_at < 0 && clock >= enemy.fire_at - _seconds("aim_ms")) {
            enemy.aim_at = clock;
            _tell({.kind = MissionEvent::enemy_aim, .slot = enemy.slot});
        }
        if (clock < enemy.fire_at) continue;
        enemy.aim_at = -1;
        enemy.fire_at = clock + _draw("fire_ms");
        if (!_lands({.kind = MissionEvent::enemy_fire, .slot = enemy.slot})) continue;
        _push_rows(1);
        if (kind != "advance" || pinned || done) continue;
        pinned = true;
        _tell({.kind = MissionEvent::pinned});
    }
}

bool Runner::_lands(MissionEvent shot) {
    std::string_view bark;
    if (std::exchange(_shielded, false)) bark = "marshal_steady";
    else if (_jinks()) bark = {};
    else if (_jams()) bark = "wavelength_jammed";
    else {
        _tell(std::move(shot));
        return true;
    }
    shot.blocked = true;
    _tell(std::move(shot));
    _bark(bark);
    return false;
}
bool Runner::_jinks() {
    if (front_id() != "updraft" || ++_jink % JINK_EVERY) return false;
    _tell({.kind = MissionEvent::dodge, .who = "updraft"});
    _bark("updraft_jink");
    return true;
}
bool Runner::_jams() { return stands("wavelength") && ++_intercept % JAM_EVERY == 0; }

// ---- Firefight ----

void Runner::_next_wave() {
    const List& waves = cfg["waves"].list();
    if (size_t(wave) >= waves.size()) return _finish(true, "cleared");
    const int count = waves[size_t(wave++)].integer(), hp = _int("hp");
    enemies.clear();
    for (int slot = 0; slot < count; ++slot)
        enemies.push_back({.id = slot,
            .slot = slot,
            .hp = hp,
            .max = hp,
            .kind = cfg["enemy"].text(),
            .fire_at = clock + _draw("first_ms") + BETWEEN_FIRST_SHOTS * slot});
    _shielded = front_id() == "marshal";
    _tell({.kind = MissionEvent::wave, .n = wave, .of = int(waves.size()), .lines = count});
}
void Runner::_firefight_clear(int rows, bool signature) {
    _fire_clear(rows, signature);
    if (!_any_enemy()) _next_wave();
}
void Runner::_firefight_team_up(const std::string&) {
    _damage_all(3, "breach");
    if (!_any_enemy()) _next_wave();
}
