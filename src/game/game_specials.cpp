// The inventory: how specials get into the field and out of it, and firing them.
#include "game/game.h"
#include "game/field_effects.h"
#include "net/net.h"
#include <algorithm>

// A special takes the place of a coloured block, or lies on the floor when there is none. False: no room for any.
static bool place_special(GameRules& game) {
    constexpr int W = GameRules::W, H = GameRules::H;
    std::vector<int> places;
    for (int col = 1; col <= W; ++col)
        for (int row = 1; row <= H; ++row)
            if (const int v = game.field[size_t(Protocol::idx(col, row))]; v >= 1 && v <= 5)
                places.push_back(Protocol::idx(col, row));
    if (places.empty())
        for (int col = 1; col <= W; ++col)
            if (!game.field[size_t(Protocol::idx(col, H))]) places.push_back(Protocol::idx(col, H));
    if (places.empty()) return false;
    const int place = places[game.rng->randi() % places.size()];
    game.field[size_t(place)] = uint8_t(game.random_special());
    return true;
}

void GameRules::_place_specials_if_due() {
    if (!online() && !solo_specials) return;
    if (lines_per_special <= 0 || lines_cleared < lines_per_special) return;
    const int batches = lines_cleared / lines_per_special;
    lines_cleared -= batches * lines_per_special;
    for (int64_t left = int64_t(batches) * specials_added; left > 0 && place_special(*this); --left) {}
}

bool GameRules::specials_in_play() const {
    if (orbit.on || !inventory.empty()) return true;   // a lesson hands out specials, and a journey's maps hold some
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

// Each copy goes before a special that is already there: perhaps to the front, but never to the end.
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

void GameRules::fire_at_target() {
    targets.ensure();
    if (targets.chosen > 0) use_special(targets.chosen);
}
void GameRules::use_special_revenge() {
    if (targets.attacker > 0) use_special(targets.attacker);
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

static constexpr int COOLDOWN_MS = 55;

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
            target == RAID_BOSS ? Net->raid_active : Net->players.contains(target) && !_fallen.contains(target);
        if (!at_own && !there) return;
        if (clock_ms() - _last_special_ms < COOLDOWN_MS) return;
        _last_special_ms = clock_ms();
    } else if (!at_own) {
        bot = bot_for_slot(target);
        if (!bot || !bot->alive) return;
    }

    inventory.erase(inventory.begin());
    inventory_changed.emit();
    if (in_room) Net->send_special(target, code);
    attack_made.emit(target, code);
    if (target == targets.attacker) targets.forgive();

    if (at_own) apply_special_local(code, own);
    else if (bot) _attack_bot(*bot, code);
    else if (code == Special::SWITCH) {   // the target's own program takes our board in return
        _sp_switch(target);
        resolve_overlap();
        our_field_changed.emit();
        send_field(true);
    }
    special_event.emit(code, false);
}
