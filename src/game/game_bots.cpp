// CPU players in seats 2 to 6 of offline games: their pace, their rows and specials, and how their game ends.
// What a CPU player does can end the game, and that empties `bots`. So code that works on a CPU player keeps a pointer
// of its own, and asks `in_game` before it goes on.
#include "game/game.h"
#include "core/cosmetics.h"
#include "core/settings.h"
#include "game/field_effects.h"
#include "net/classic_rows.h"
#include "net/net.h"
#include <algorithm>
#include <set>

namespace {

constexpr double FASTEST = 0.18;   // seconds a placement, however high the level of a map

struct Enemy {   // of a CPU player
    int slot = 0, height = 0;
    std::shared_ptr<BlockBot> bot{};   // none: the player
};
std::vector<Enemy> enemies_of(const BlockBot& bot) {
    std::vector<Enemy> out;
    if (!Game->dead) out.push_back({Net->our_slot, Game->field_height()});
    for (auto& other : Game->bots)
        if (other->alive && other.get() != &bot) out.push_back({other->slot, other->height(), other});
    return out;
}

bool worth_firing(int code, const Field& at) {
    switch (code) {
        case Special::ADD_LINE:
        case Special::RANDOM_CLEAR:
        case Special::QUAKE:
        case Special::ZEBRA:
        case Special::PIECE_CHANGE:
        case Special::BLACKOUT:
        case Special::CONCRETE:
        case Special::MUTATION: return true;
        case Special::CLEAR_SPECIALS:
            return std::any_of(at.begin(), at.end(), [](uint8_t v) { return v >= Protocol::FIRST_SPECIAL; });
        case Special::BOMB: return std::find(at.begin(), at.end(), Special::BOMB) != at.end();
        default: return false;
    }
}

}

void GameRules::_setup_bots(int count, CpuSkill cpu) {
    const int level = std::clamp(cpu.level ? cpu.level : Settings->bot_difficulty, 1, 5),
              speed = std::clamp(cpu.speed ? cpu.speed : Settings->bot_speed, 1, 5);
    clear_opponents();
    solo_bots = count;
    for (int slot = 2; slot < 2 + count; ++slot) {
        const auto bot = std::make_shared<BlockBot>(slot, level, speed, bot_random(slot), *this);
        bot->specials_enabled = solo_specials;
        bot->boss = slot == 2 && level >= 5;
        bots.push_back(bot);
        opp_fields[slot] = bot->field;
        Net->players.try_emplace(slot, SeatPlayer{.nick = bot->boss ? "CPU BOSS" : fmt("CPU %d", slot), .cpu = true});
        opp_added.emit(slot);
    }
}

Random GameRules::bot_random(int slot) const {
    return round_seed ? Random(uint64_t(round_seed) << 3 | uint64_t(slot)) : Random();
}

std::shared_ptr<BlockBot> GameRules::bot_for_slot(int slot) const {
    for (auto& bot : bots)
        if (bot->slot == slot) return bot;
    return nullptr;
}
int GameRules::_alive_bots() const {
    return int(std::count_if(bots.begin(), bots.end(), [](auto& bot) { return bot->alive; }));
}

void GameRules::push_bot(const BlockBot& bot) {
    opp_fields[bot.slot] = bot.field;
    opp_garbage[bot.slot] = bot.garbage;
    opp_field_changed.emit(bot.slot);
}

// Only one CPU player places a piece in a step, so that no frame takes long. The others wait for the next step.
void GameRules::_tick_bots(float seconds) {
    const int game = _game_gen;
    bool may_place = true;
    for (size_t i = 0; i < bots.size(); ++i) {
        const auto bot = bots[i];
        if (!bot->alive) continue;
        bot->row_seconds = grav_ms() / 1000;
        if (local_vs) local_vs->tick_bot(*bot, seconds);
        else if (_tick_bot(*bot, seconds, may_place)) may_place = false;
        if (!in_game || game != _game_gen) return;
    }
}

bool GameRules::_tick_bot(BlockBot& bot, float seconds, bool may_place) {
    const int game = _game_gen;
    const auto tick = bot.tick(seconds, may_place);
    if (tick.placed) {
        push_bot(bot);
        if (map.on) {
            const int level = start_level + bot.lines / lines_per_level * level_inc;
            // A higher level speeds up CPU players as much as it speeds up gravity
            const double hurry = double(_interval_for_level(level)) / _interval_for_level(1);
            bot.drop_interval = std::min(bot.drop_interval, std::max(FASTEST, bot.first_interval * hurry));
        }
    }
    if (const int rows = classic_rows(tick.lines); rows && classic) {
        if (!dead) add_lines(rows);
        if (in_game && game == _game_gen) send_rows_to_bots(rows, 1, &bot);
        if (in_game && game == _game_gen) attack_event.emit(bot.slot, 0, -rows);
    }
    if (in_game && game == _game_gen && bot.alive) step_bot_specials(bot, seconds);
    if (in_game && game == _game_gen && !bot.alive) bot_died(bot);
    return tick.placed;
}

void GameRules::send_rows_to_bots(int rows, int mark, const BlockBot* sender) {
    for (const auto& bot : std::vector(bots)) {
        if (!in_game) return;
        if (!bot->alive || bot.get() == sender) continue;
        bot->add_garbage(rows, mark);
        push_bot(*bot);
        if (!bot->alive) bot_died(*bot);
    }
}

void GameRules::step_bot_specials(BlockBot& bot, double seconds) {
    bot.fire_cd -= seconds;
    if (bot.fire_cd > 0 || (bot.inventory.empty() && !bot.in_trouble())) return;
    bot.fire_cd = (bot_strategy(bot) ? rng->randf_range(1, 2.5) : 0.5) * (6 - std::clamp(bot.difficulty, 1, 5));
}

bool GameRules::bot_strategy(BlockBot& bot) {
    if (bot.inventory.empty()) return false;
    const int code = bot.inventory.front();
    const auto take = [&bot] { bot.inventory.erase(bot.inventory.begin()); };
    const auto use_on_itself = [&] {
        take();
        bot.apply_special(code);
        push_bot(bot);
        attack_event.emit(bot.slot, bot.slot, code);
        return true;
    };
    const int height = bot.danger_height();
    const auto enemies = enemies_of(bot);
    const auto by_height = [](auto& a, auto& b) { return a.height < b.height; };

    if (code == Special::SHIELD && !bot.shield) {
        take();
        bot.apply_special(code);
        attack_event.emit(bot.slot, bot.slot, code);
        return true;
    }
    if (bot.in_trouble()) {
        if (FieldEffects::helps(code)) return use_on_itself();
        if (code == Special::SWITCH && !enemies.empty()) {
            // Of several equally low ones, the last
            const Enemy& lowest = *std::min_element(enemies.rbegin(), enemies.rend(), by_height);
            if (height - lowest.height >= 5) {
                take();
                if (lowest.bot) {
                    std::swap(bot.field, lowest.bot->field);
                    std::swap(bot.garbage, lowest.bot->garbage);
                    push_bot(bot);
                    push_bot(*lowest.bot);
                } else _switch_with_bot(bot);
                attack_event.emit(bot.slot, lowest.slot, code);
                return true;
            }
        }
        if (std::any_of(bot.inventory.begin() + 1, bot.inventory.end(),
                [](int other) { return FieldEffects::helps(other) || other == Special::SWITCH; })) {
            take();
            return true;
        }
    }
    // Beginners play against the first level, and on a dark board they would only wait
    if (code == Special::BLACKOUT && bot.difficulty == 1) {
        take();
        return true;
    }
    if (!enemies.empty()) {
        // Of several equally tall ones, the first
        const Enemy& tallest = *std::max_element(enemies.begin(), enemies.end(), by_height);
        if (worth_firing(code, tallest.bot ? tallest.bot->field : field)) {
            take();
            if (tallest.bot) _apply_to_bot(*tallest.bot, code, 1);
            else receive_special(code, bot.slot);
            attack_event.emit(bot.slot, tallest.slot, code);
            return true;
        }
    }
    if (FieldEffects::helps(code) && height >= 6) return use_on_itself();
    if (int(bot.inventory.size()) >= std::max(4, inventory_cap - 7)) {
        take();
        return true;
    }
    return false;
}

void GameRules::_apply_to_bot(BlockBot& bot, int code, int mark) {
    bot.apply_special(code, mark);
    push_bot(bot);
    if (!bot.alive) bot_died(bot);
}
void GameRules::receive_special(int code, int from_slot) {
    if (code == Special::SWITCH) return;   // _switch_with_bot() swaps the boards
    apply_special_local(code, from_slot);
    targets.attacked_by(from_slot);
}

void GameRules::_switch_with_bot(BlockBot& bot) {
    std::swap(field, bot.field);
    std::swap(garbage, bot.garbage);
    push_bot(bot);
    resolve_overlap();
    our_field_changed.emit();
    send_field();
}

void GameRules::_attack_bot(BlockBot& bot, int code) {
    if (code != Special::SWITCH) return _apply_to_bot(bot, code, own_garbage_mark());
    FieldEffects::trim(field, garbage, FieldEffects::MOST_SWITCHED);
    FieldEffects::trim(bot.field, bot.garbage, FieldEffects::MOST_SWITCHED);
    _switch_with_bot(bot);
}

int GameRules::own_garbage_mark() const { return Cosmetics ? garbage_value_for(Cosmetics->garbage_style_idx()) : 1; }

void GameRules::bot_died(BlockBot& bot) {
    if (local_vs) return local_vs->bot_topped(bot);
    if (const auto runner = mission.runner) {   // the villain comes back, or the beaten one's board stays on view
        if (runner->on_bot_out(*this, &bot)) return;
    } else _drop_opp(bot.slot);
    if (!solo_bots || !in_game) return;
    const int alive = _alive_bots();
    if (!dead) {
        if (!alive) end_game(true);
        return;
    }
    if (alive > 1) return;
    const auto winner = std::find_if(bots.begin(), bots.end(), [](auto& other) { return other->alive; });
    if (winner != bots.end()) Net->player_won.emit((*winner)->slot);
    end_game(false);
}

GameRules::Standing GameRules::round_standing() const {
    std::set<int> seats;
    for (auto& [slot, board] : opp_fields) seats.insert(slot);
    seats.insert(_fallen.begin(), _fallen.end());
    for (auto& bot : bots) seats.insert(bot->slot);
    seats.erase(RAID_BOSS);
    seats.erase(Net->our_slot);
    for (const int late : late_seats) seats.erase(late);
    const auto alive = std::count_if(seats.begin(), seats.end(), [this](int slot) { return !is_slot_dead(slot); });
    return {int(alive), int(seats.size()) + 1};
}
