// The last mission of an episode: a villain with a well of his own, whose armour each cleared row chips. When the
// armour is gone, or his well is full, the next phase begins. Meanwhile he plays tricks on the player.
#include "game/block_bot.h"
#include "game/episode.h"
#include "game/game.h"
#include "game/runner.h"
#include <algorithm>

static constexpr double FIRST_TRICK = 4, LEAST_INTERVAL = 0.35;
static constexpr int HEAVY_HIT = 6, ASTRAY_MS = 8000;

int Runner::phases() const { return std::max(2, int(cfg["boss_hp"].list().size())); }
static int of_list(const List& all, int phase) {
    return all.empty() ? 0 : all[size_t(std::clamp(phase, 1, int(all.size())) - 1)].integer();
}
std::string Runner::_of_phase(MissionKey list) const {
    const List& all = cfg[list].list();
    return size_t(phase) <= all.size() ? all[size_t(phase - 1)].text() : std::string();
}

void Runner::_begin_showdown() {
    if (const std::string first = _of_phase("villains"); !first.empty()) villain = first;
    enemies = {{.hp = 2, .max = 2, .kind = villain, .fire_at = std::numeric_limits<double>::infinity()}};
    armor = armor_max = of_list(cfg["boss_hp"].list(), phase);
    const List tricks = _tricks();
    _trick_at = clock + _within(tricks.empty() ? Value(List{15000, 20000}) : tricks.front()["every_ms"]);
}

// ---- Tricks ----

List Runner::_tricks() const {
    const List& all = cfg["tricks"].list();
    if (all.empty()) return {};
    const Value& mine = all[size_t(std::min(phase, int(all.size())) - 1)];
    return mine.is_list() ? mine.list() : List{mine};
}

void Runner::_step_showdown(double) {
    if (clock < _trick_at) return;
    const List tricks = _tricks();
    if (tricks.empty()) return;
    const size_t count = tricks.size();
    const Map trick = tricks[size_t(_trick_i++) % count].map();
    _trick_at = clock + _within(tricks[size_t(_trick_i) % count]["every_ms"]);
    if (const int rows = trick["lines"].integer()) _push_rows(rows);
    if (done) return;
    const List& range = trick["ms"].list();
    const int ms = range.size() == 2 ? _random.range(range[0].integer(), range[1].integer()) : trick["ms"].integer();
    const std::string fx = trick["fx"].text();
    if (fx == "ice_armor") ice_until = clock + ms / 1000.0;
    else if (fx == "eclipse") dark_until = clock + ms / 1000.0;
    else Game->mission.play_trick(fx, ms);
    _tell({.kind = MissionEvent::trick, .with = fx, .text = trick["name"].text(), .seconds = float(ms) / 1000});
    _tell({.kind = MissionEvent::radio, .who = villain, .text = trick["line"].text()});
}
void Runner::_put_off_tricks(double seconds) { _trick_at = std::max(_trick_at, clock) + seconds; }

// ---- Hits ----

void Runner::_showdown_clear(int rows, bool signature) {
    const std::string who = front_id();
    _tell({.kind = MissionEvent::squad_fire, .who = who, .slot = 0, .n = rows});
    _hit_villain(rows + (signature ? 2 : 0), signature);
    if (!signature || done) return;
    if (who == "marshal") {
        if (!_rally()) _send_villain(2);
    } else if (who == "blastcap") _send_villain(3);
    else if (who == "anchor") _send_villain(4);
    else if (who == "stitch") _patch_up();
    else if (who == "longsight") {
        if (!Game->bots.empty()) Game->bots.front()->vs_fx_arm("crosswind", ASTRAY_MS);
    } else if (who == "updraft") {
        _put_off_tricks(6);
        _tell({.kind = MissionEvent::air_strike});
        _send_villain(3);
    } else if (who == "wavelength") {
        _put_off_tricks(12);
        _tell({.kind = MissionEvent::jammed, .seconds = 12});
        _send_villain(1);
    }
}
void Runner::_showdown_team_up(const std::string&) {
    _put_off_tricks(6);
    _hit_villain(3, true);
    if (!done) _send_villain(3);
}

void Runner::_hit_villain(int amount, bool quad) {
    if (done || amount <= 0) return;
    if (iced() && !quad) {
        ice_blocked += amount;
        return _tell({.kind = MissionEvent::ice_block, .n = amount});
    }
    if (iced()) {
        ice_until = -1;
        _tell({.kind = MissionEvent::ice_shatter, .n = ++shatters});
    }
    armor = std::max(0, armor - amount);
    _tell({.kind = MissionEvent::hit,
        .text = amount >= HEAVY_HIT ? "breach" : "shot",
        .slot = 0,
        .n = amount,
        .of = armor});
    if (armor > 0) return;
    if (Game->bots.empty()) {
        if (!on_bot_out(*Game, nullptr)) Game->mission.finish(true);
        return;
    }
    const auto bot = Game->bots.front();
    bot->alive = false;
    Game->bot_died(*bot);   // comes back as on_bot_out()
}
void Runner::_send_villain(int rows) {
    if (Game->bots.empty()) return;
    const auto bot = Game->bots.front();
    bot->add_garbage(rows);
    Game->push_bot(*bot);
    if (!bot->alive) Game->bot_died(*bot);
}

bool Runner::on_bot_out(GameRules&, BlockBot* bot) {
    if (kind != "showdown" || done) return false;
    if (phase == phases()) {
        enemies.front().hp = armor = 0;
        enemies.front().alive = false;
        _tell({.kind = MissionEvent::enemy_down, .slot = 0});
        _finish(true, "defeated", false);   // Game ends it: all CPU players are out
        return false;
    }
    ++phase;
    armor = armor_max = of_list(cfg["boss_hp"].list(), phase);
    const std::string next = _of_phase("villains"), banner = _of_phase("phase_banners");
    const bool changes = !next.empty() && next != villain;
    if (changes) {
        villain = enemies.front().kind = next;
        Game->mission.name_villain(next);
    }
    if (bot) {
        bot->field = bot->garbage = {};
        bot->alive = true;
        bot->drop_interval = std::max(LEAST_INTERVAL, bot->drop_interval * cfg["phase2_speedup"].real());
        Game->push_bot(*bot);
    }
    enemies.front().hp = 1;
    if (changes) _tell({.kind = MissionEvent::villain, .who = villain, .text = banner, .n = phase});
    if (phase == phases()) _tell({.kind = MissionEvent::phase2, .text = banner});
    if (const int rows = _int("phase2_patch")) _patch(rows);
    _trick_at = clock + FIRST_TRICK;
    _trick_i = 0;
    ice_until = dark_until = -1;
    std::string line = _of_phase("phase_lines");
    if (line.empty()) line = cfg["phase2_line"].text();
    if (line.empty()) _bark("vanta_phase2");
    else _tell({.kind = MissionEvent::radio, .who = villain, .text = line});
    events.back().beat = true;
    return true;
}
