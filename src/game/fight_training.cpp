#include "game/fight_training.h"
#include "core/settings.h"
#include "game/block_bot.h"
#include "game/fighters.h"
#include "net/classic_rows.h"
#include <algorithm>

namespace {

constexpr int KNOCKDOWN = 40, SUPER = 20, CHIP = 2;   // damage; chip: for each row
constexpr int COMBO_BONUS[] = {0, 2, 3, 4}, TAUNT_HEALS = 5, ROUNDS_TO_WIN = 2;
constexpr int BREAK_MS = 4000, SUPER_GAP_MS = 4000;
constexpr float METER_PER_LINE = 0.085f, METER_FOR_FOUR = 1.6f;

}

FightTraining::Choices FightTraining::choices(const Map& saved, const std::string& fighter) {
    const std::string mode = saved["bot_mode"].text();
    return {.cpu = mode == "fight" ? fights
                 : mode == "stack" ? stacks
                                   : dummy,
        .endless = saved["endless"].flag(true),
        .fighter = fighter,
        .cpu_fighter = saved["cpu_fighter"].text(),
        .arena = saved["arena"].text("training"),
        .skill = {std::clamp(saved["level"].integer(3), 1, 5), std::clamp(saved["speed"].integer(3), 1, 5)}};
}

FightTraining::FightTraining(Choices choices)
    : _choices(std::move(choices)), _random(Game->round_seed ? Random(uint64_t(Game->round_seed)) : Random()) {
    _draw_fighters();
    static constexpr const char* WHAT[] = {"DUMMY", "SPARRING", "CPU"};
    Table table;
    table.our_slot = ME;
    table.versus_mode = table.vs_taunts_ok = true;
    table.vs_seats = {ME, CPU};
    table.vs_round = 1;
    table.vs_hp = {{ME, HEALTH}, {CPU, HEALTH}};
    table.vs_wins = {{ME, 0}, {CPU, 0}};
    table.vs_meters = {{ME, 0.f}, {CPU, 0.f}};
    table.vs_chars = {{ME, _choices.fighter}, {CPU, _choices.cpu_fighter}};
    table.vs_costumes = {{ME, Settings->costume_for(_choices.fighter)}};
    table.vs_arena = _choices.arena;
    const std::string nick = trim(Settings->nick);
    table.players = {{ME, {.nick = nick.empty() ? tr("You") : nick}},
        {CPU, {.nick = WHAT[_choices.cpu] + (" " + upper(_choices.cpu_fighter)), .cpu = true}}};
    Net->show_table(std::move(table));
    Game->local_vs = this;
    Net->local_vs = this;
    Net->vs_arena_changed.emit(_choices.arena);
    Net->vs_mode_changed.emit(true);
}
FightTraining::~FightTraining() {
    if (Game->local_vs == this) Game->local_vs = nullptr;
    if (Net->local_vs == this) Net->local_vs = nullptr;
    Net->show_server_table();
    Net->vs_mode_changed.emit(Net->versus_mode);
}

void FightTraining::_draw_fighters() {
    const std::vector<std::string>& roster = Fighters::roster();
    const auto known = [&roster](const std::string& key) {
        return std::find(roster.begin(), roster.end(), key) != roster.end();
    };
    const auto one_of = [this](const std::vector<std::string>& all) {
        return all.empty() ? std::string("anvil") : all[size_t(_random.range(0, int(all.size()) - 1))];
    };
    if (_choices.fighter == "random") _choices.fighter = Settings->roll_random_fighter();
    if (!known(_choices.fighter))
        _choices.fighter =
            known(Settings->preferred_fighter) || roster.empty() ? Settings->preferred_fighter : roster.front();
    if (_choices.fighter.empty()) _choices.fighter = "anvil";
    if (!known(_choices.cpu_fighter)) {
        std::vector<std::string> others = roster;
        std::erase(others, _choices.fighter);
        _choices.cpu_fighter = others.empty() ? _choices.fighter : one_of(others);
    }
    std::vector<std::string> arenas = Fighters::arenas();
    arenas.emplace_back("training");
    if (_choices.arena == "random") _choices.arena = one_of(arenas);
    if (!Fighters::knows_arena(_choices.arena)) _choices.arena = "training";
}

void FightTraining::begin() {
    Game->start_local_game({.bots = 1, .cpu = _choices.skill});
    Net->vs_state.emit(Net->vs_round);
}

// ---- Blows and rounds

void FightTraining::_hit(int victim, int amount, const char* kind) {
    if (!_fighting() || Net->vs_hp[victim] <= 0) return;
    const int attacker = _other(victim), hits = ++_sides[attacker].combo, bonus = COMBO_BONUS[std::min(hits, 4) - 1],
              damage = amount + bonus;
    _sides[victim].combo = 0;
    Net->vs_combo_changed.emit(attacker, hits, bonus);
    Net->vs_combo_changed.emit(victim, 0, 0);
    Net->vs_event.emit(kind, victim, damage);   // before the health changes, since views compare with the old one
    const int left = Net->vs_hp[victim] = std::max(0, Net->vs_hp[victim] - damage);
    Net->vs_state.emit(Net->vs_round);
    if (left > 0) return;
    if (!_choices.endless) return _win_round(attacker);
    Net->vs_hp[victim] = HEALTH;
    Net->vs_state.emit(Net->vs_round);
    refilled.emit(victim);
}
void FightTraining::_break_combo(int seat) {
    if (std::exchange(_sides[seat].combo, 0) > 0) Net->vs_combo_changed.emit(seat, 0, 0);
}

void FightTraining::_win_round(int winner) {
    _cpu_super_at = 0;
    if (++Net->vs_wins[winner] < ROUNDS_TO_WIN) {
        _break_until = Game->clock_ms() + BREAK_MS;
        return Net->vs_round_over.emit(Net->vs_round, winner, BREAK_MS);
    }
    Net->vs_winner = winner;
    Net->vs_match_over.emit(winner);
    if (winner == CPU) Net->player_won.emit(CPU);
    Game->end_game(winner == ME);
}
void FightTraining::_next_round() {
    _break_until = _cpu_brimstone_until = 0;
    for (const int seat : {ME, CPU}) {
        Net->vs_hp[seat] = HEALTH;
        _sides[seat].combo = 0;
        _sides[seat].riposte_until = 0;
    }
    if (const auto bot = Game->bot_for_slot(CPU)) {
        bot->vs_fx_clear();
        _empty(*bot);
    }
    if (Net->vs_meters[CPU] >= 1) _schedule_super();
    Net->vs_state.emit(++Net->vs_round);
}

void FightTraining::_empty(BlockBot& bot) {
    bot.field = bot.garbage = {};
    bot.alive = true;
    Game->push_bot(bot);
}
void FightTraining::bot_topped(BlockBot& bot) {
    _empty(bot);
    _hit(CPU, KNOCKDOWN, "kd");
}

// ---- What the player does

void FightTraining::on_clear(int slot, int) {
    if (slot == ME) _break_combo(CPU);
}
void FightTraining::on_knockdown(int slot) { _hit(slot, KNOCKDOWN, "kd"); }
void FightTraining::on_super(int slot) {
    if (slot == ME && _fighting() && Game->clock_ms() - _sides[ME].last_super >= SUPER_GAP_MS) _cast(ME);
}
void FightTraining::on_taunt(int slot) {
    if (slot != ME || !_fighting()) return;
    Net->vs_hp[ME] = std::min(HEALTH, Net->vs_hp[ME] + TAUNT_HEALS);
    Net->vs_taunt.emit(ME, Tricks::TAUNT_MS);
    Net->vs_state.emit(Net->vs_round);
}
void FightTraining::player_sent(int rows) {
    if (rows > 0 && _fighting() && !Game->tricks.on("brimstone")) _throws_back(CPU) ? _to_player(rows) : _to_cpu(rows);
}

void FightTraining::_to_cpu(int rows) {
    const auto bot = Game->bot_for_slot(CPU);
    if (!bot) return;
    bot->add_garbage(rows, Game->own_garbage_mark());
    Game->push_bot(*bot);
    if (!bot->alive) bot_topped(*bot);
    _hit(CPU, CHIP * rows, "chip");
}
void FightTraining::_to_player(int rows) {   // a shield may swallow them
    Game->add_lines(rows);
    _hit(ME, CHIP * rows, "chip");
}

// ---- What the CPU does

void FightTraining::tick_bot(BlockBot& bot, double seconds) {
    const int64_t now = Game->clock_ms();
    if (_break_until) {
        if (now >= _break_until) _next_round();
        return;
    }
    if (_cpu_super_at && now >= _cpu_super_at) _cast(CPU);
    if (_choices.cpu == dummy || !_fighting() || !bot.alive) return;

    const auto tick = bot.tick(seconds);
    if (tick.placed) Game->push_bot(bot);
    if (tick.lines > 0) _break_combo(ME);
    if (_choices.cpu == fights) {
        if (tick.lines > 0 && now >= _cpu_brimstone_until) {
            if (const int rows = classic_rows(tick.lines)) {
                if (_throws_back(ME)) _to_cpu(rows);
                else {
                    Game->attack_event.emit(CPU, 0, -rows);
                    _to_player(rows);
                }
            }
            _fill_cpu_meter(tick.lines);
        }
        if (_fighting()) Game->step_bot_specials(bot, seconds);
    }
    if (_fighting() && !bot.alive) bot_topped(bot);
}

void FightTraining::_fill_cpu_meter(int lines) {
    float& meter = Net->vs_meters[CPU];
    if (meter >= 1) return;
    meter = std::min(1.f, meter + METER_PER_LINE * float(lines) * (lines >= 4 ? METER_FOR_FOUR : 1));
    if (meter >= 1) _schedule_super();
    Net->vs_meter_state.emit(CPU, meter);
}
void FightTraining::_schedule_super() {
    _cpu_super_at = std::max(Game->clock_ms() + _random.range(800, 1500), _sides[CPU].last_super + SUPER_GAP_MS);
}

void FightTraining::_cast(int caster) {
    const int64_t now = Game->clock_ms();
    const FighterSuper& super = Fighters::super_of(Net->vs_chars[caster]);
    const int target = super.on_self ? caster : _other(caster);
    _sides[caster].last_super = now;
    if (caster == CPU) {
        _cpu_super_at = 0;
        Net->vs_meter_state.emit(CPU, Net->vs_meters[CPU] = 0);
    }
    if (super.on_self) _sides[caster].riposte_until = now + super.ms;
    else if (target == CPU) {
        if (super.kind == "brimstone") _cpu_brimstone_until = now + super.ms;
        else if (const auto bot = Game->bot_for_slot(CPU)) bot->vs_fx_arm(std::string(super.kind), super.ms);
    }
    Net->vs_fx.emit(std::string(super.kind), target, super.ms);
    _hit(_other(caster), SUPER, "sup");
}
