// The inventory: how specials get into the field and out of it, whom they are aimed at, and firing them.
#include "game/game.h"
#include "core/settings.h"
#include "game/field_effects.h"
#include "net/net.h"
#include <algorithm>

void GameRules::_place_specials_if_due() {
    if (!online() && !solo_specials) return;
    if (lines_per_special <= 0 || lines_cleared < lines_per_special) return;
    const int batches = lines_cleared / lines_per_special;
    lines_cleared -= batches * lines_per_special;
    for (int64_t left = int64_t(batches) * specials_added; left > 0 && _place_one_special(); --left) {}
}

// In place of a coloured block, or on the floor when there is none.
bool GameRules::_place_one_special() {
    std::vector<int> places;
    for (int col = 1; col <= W; ++col)
        for (int row = 1; row <= H; ++row)
            if (const int v = field[size_t(Protocol::idx(col, row))]; v >= 1 && v <= 5)
                places.push_back(Protocol::idx(col, row));
    if (places.empty())
        for (int col = 1; col <= W; ++col)
            if (!field[size_t(Protocol::idx(col, H))]) places.push_back(Protocol::idx(col, H));
    if (places.empty()) return false;
    const int place = places[rng->randi() % places.size()];
    field[size_t(place)] = uint8_t(random_special());
    return true;
}

bool GameRules::specials_in_play() const {
    if (orbit.on || !inventory.empty()) return true;   // a lesson hands one out, a journey's maps hold some
    if (!online() && !solo_specials) return false;
    return specials_added > 0;
}

int GameRules::random_special() { return draw_special(_draw()); }

void GameRules::take_capsule(int code) {
    if (int(inventory.size()) >= inventory_cap) return capsule_wasted.emit(code);
    inventory.push_back(code);
    inventory_changed.emit();
    capsule_caught.emit(code);
}

// Each copy lands before one that is already there: it may come to the front, never to the end.
void GameRules::_insert_special(int code, int amount) {
    bool taken = false;
    for (int i = 0; i < amount; ++i) {
        if (int(inventory.size()) >= inventory_cap) {
            special_lost.emit(code);
            break;
        }
        const int at = inventory.empty() ? 0 : rng->randi_range(0, int(inventory.size()) - 1);
        inventory.insert(inventory.begin() + at, code);
        taken = true;
    }
    if (taken) inventory_changed.emit();
}

std::vector<int> GameRules::valid_targets() const {
    std::vector<int> out;
    const int own = online() ? Net->our_slot : 1;
    if (own) out.push_back(own);
    for (auto& [slot, board] : opp_fields) out.push_back(slot);
    return out;
}

void GameRules::_select_target(int slot) {
    _special_target = slot;
    _target_set_ms = clock_ms();
    target_changed.emit(slot);
}
void GameRules::_ensure_target() {
    const auto targets = valid_targets();
    if (targets.empty()) _special_target = 0;
    else if (std::find(targets.begin(), targets.end(), _special_target) == targets.end())
        _select_target(targets[targets.size() > 1]);
}
void GameRules::cycle_target(int dir) {
    const auto targets = valid_targets();
    if (targets.empty()) return;
    const auto at = std::find(targets.begin(), targets.end(), _special_target);
    if (at == targets.end()) return _ensure_target();
    const int n = int(targets.size());
    _select_target(targets[size_t(((int(at - targets.begin()) + dir) % n + n) % n)]);
}
void GameRules::_step_targets(int64_t now) {
    if (_special_target > 0 && now - _target_set_ms > TARGET_IDLE_MS) target_changed.emit(_special_target = 0);
    if (last_attacker && now >= _revenge_until_ms) _clear_revenge();
}
void GameRules::_forget_targets() {
    if (_special_target > 0) target_changed.emit(_special_target = 0);
    _clear_revenge();
}

// Relative numbers stay what they were when first shown: a seat that leaves takes its number along.
void GameRules::_number_targets() {
    if (!_rel_number.empty()) return;
    for (const int slot : valid_targets()) _give_number(slot);
}
void GameRules::_give_number(int slot) {
    const int number = int(_rel_number.size()) + 1;
    _rel_number[slot] = number;
    _rel_by_number[number] = slot;
}
int GameRules::target_slot_for_key(int n) {
    if (Settings->special_targeting != 1) return n;
    _number_targets();
    const auto found = _rel_by_number.find(n);
    if (found == _rel_by_number.end()) return -1;
    const auto targets = valid_targets();
    return std::find(targets.begin(), targets.end(), found->second) == targets.end() ? -1 : found->second;
}
int GameRules::display_number_for_slot(int slot) {
    if (Settings->special_targeting != 1) return slot;
    _number_targets();
    if (!_rel_number.contains(slot)) _give_number(slot);
    return _rel_number[slot];
}

void GameRules::_set_last_attacker(int slot) {
    if (slot <= 0 || slot == Net->our_slot) return;
    last_attacker = slot;
    _revenge_until_ms = clock_ms() + REVENGE_MS;
    revenge_target_changed.emit(slot);
}
void GameRules::_clear_revenge() {
    if (!last_attacker) return;
    last_attacker = 0;
    _revenge_until_ms = 0;
    revenge_target_changed.emit(0);
}

void GameRules::fire_at_target() {
    _ensure_target();
    if (_special_target > 0) use_special(_special_target);
}
void GameRules::use_special_revenge() {
    if (last_attacker > 0) use_special(last_attacker);
}
void GameRules::discard_special() {
    if (!playing || inventory.empty()) return;
    inventory.erase(inventory.begin());
    inventory_changed.emit();
}

// In a raid what helps goes to our own field, all else to the boss.
static bool helps_its_owner(int code) {
    return FieldEffects::helps(code) || code == Special::SHIELD || code == Special::BREAK || code >= Special::SLOW;
}

void GameRules::use_special(int target) {
    if (!playing || paused || inventory.empty() || dead || !lesson.allows("special") || tricks.taunting()) return;
    const int code = inventory.front(), own = Net->our_slot;
    const bool in_room = online();
    if (in_room && Net->raid_active) target = helps_its_owner(code) ? own : RAID_BOSS;
    if (local_game && bots.empty()) target = own;   // alone every key means the own field
    const bool at_own = target == 0 || target == own;

    std::shared_ptr<BlockBot> bot;
    if (in_room) {
        const bool there =
            target == RAID_BOSS ? Net->raid_active : Net->players.contains(target) && !_opp_dead.contains(target);
        if (!at_own && !there) return;
        if (clock_ms() - _last_special_ms < SPECIAL_COOLDOWN_MS) return;
        _last_special_ms = clock_ms();
    } else if (!at_own) {
        bot = bot_for_slot(target);
        if (!bot || !bot->alive) return;
    }

    inventory.erase(inventory.begin());
    inventory_changed.emit();
    if (in_room) Net->send_special(target, code);
    attack_made.emit(target, code);
    if (target == last_attacker) _clear_revenge();

    if (at_own) apply_special_local(code, own);
    else if (bot) _attack_bot(*bot, code);
    else if (code == Special::SWITCH) {   // the other half happens there
        _sp_switch(target);
        resolve_overlap();
        our_field_changed.emit();
        send_field(true);
    }
    special_event.emit(code, false);
}
