#include "game/runner.h"
#include "game/episode.h"
#include "game/game.h"
#include "game/runner_lines.h"
#include <algorithm>
#include <cmath>

static constexpr double MOST_STEP = 0.1, SWAP_BARK_EVERY = 15;
static constexpr int TRIAGE_ROWS = 8;

const Runner::Rules Runner::KINDS[] = {
    {"firefight", &Runner::_next_wave, &Runner::_enemies_fire, &Runner::_firefight_clear, &Runner::_firefight_team_up},
    {"advance", &Runner::_begin_advance, &Runner::_step_advance, &Runner::_advance_clear, &Runner::_way_team_up},
    {"stealth", &Runner::_begin_stealth, &Runner::_step_stealth, &Runner::_stealth_clear, &Runner::_way_team_up},
    {"chase", &Runner::_begin_chase, &Runner::_step_chase, &Runner::_chase_clear, &Runner::_chase_team_up},
    {"demolition", &Runner::_begin_demolition, &Runner::_step_demolition, &Runner::_demolition_clear,
        &Runner::_demolition_team_up},
    {"hold", &Runner::_begin_hold, &Runner::_step_hold, &Runner::_fire_clear, &Runner::_hold_team_up},
    {"intercept", &Runner::_begin_intercept, &Runner::_step_intercept, &Runner::_fire_clear,
        &Runner::_intercept_team_up},
    {"showdown", &Runner::_begin_showdown, &Runner::_step_showdown, &Runner::_showdown_clear,
        &Runner::_showdown_team_up},
};

Runner::Runner(const Map& mission, std::vector<std::string> members, Random random)
    : cfg(mission), kind(mission["type"].text()), squad(std::move(members)),
      revives_left(mission["revives"].integer(1)), villain(mission["villain"].text()), _random(random) {
    _rules =
        std::find_if(std::begin(KINDS), std::end(KINDS), [this](const Rules& rules) { return rules.kind == kind; });
    if (_rules == std::end(KINDS)) _rules = nullptr;   // a mission of an unknown kind can only be lost or left
}
std::shared_ptr<Runner> Runner::running() { return std::dynamic_pointer_cast<Runner>(Game->mission.runner); }

void Runner::begin(GameRules&) {
    last_ms = Game->clock_ms();
    time_left = _int("time_s");
    if (_rules) (this->*_rules->begin)();
    _shielded = front_id() == "marshal";
    for (const Value& line : cfg["radio"].list()) {
        const List& parts = line.list();
        if (parts.size() != 2) continue;
        const bool leads = parts[0].text() == "@point";
        const std::string who = leads ? front_id() : parts[0].text(),
                          text = leads ? Episode::person(who)["bark_lead"].text() : parts[1].text();
        if (!text.empty()) _tell({.kind = MissionEvent::radio, .who = who, .text = text, .beat = true});
    }
    _tell({.kind = MissionEvent::begin});
}

void Runner::tick(GameRules&, int64_t now) {
    if (done) return;
    const double seconds = std::clamp(double(now - last_ms) / 1000, 0.0, MOST_STEP);
    last_ms = now;
    clock += seconds;
    if (_rules) (this->*_rules->step)(seconds);
}
void Runner::_run_clock(double seconds, std::string_view lost) {
    time_left = std::max(0.0, time_left - seconds);
    if (time_left == 0 && !done) _finish(false, std::string(lost));
}

// ---- A clear ----

void Runner::on_clear(GameRules&, int count, const std::vector<int>&) {
    if (done || count <= 0) return;
    const int rows = std::min(count, 4);
    const bool signature = rows == 4;
    const std::string who = front_id();
    std::string partner;
    ++clears[size_t(rows - 1)];
    if (signature) {
        _tell({.kind = MissionEvent::signature, .who = who, .text = Episode::person(who)["sig"].text()});
        _radio(who, "bark_sig");
        if (teamup_left() > 0 && quad_from != who) partner = std::exchange(quad_from, "");
        else {
            quad_from = who;
            quad_at = clock;
        }
    }
    if (!rockets.empty()) _shoot_rockets(who, 1);
    if (who == "stitch")
        for (_triage += rows; _triage >= TRIAGE_ROWS; _triage -= TRIAGE_ROWS) _patch(1);
    if (_rules) (this->*_rules->clear)(rows, signature);
    if (!partner.empty() && !done) _team_up(partner, who);
}

void Runner::_team_up(const std::string& first, const std::string& second) {
    ++teamups;
    _patch(1);
    _tell({.kind = MissionEvent::teamup, .who = first, .with = second, .text = Episode::team_up_name(first, second)});
    if (_rules) (this->*_rules->team_up)(second);
}

// ---- What several signatures do ----

bool Runner::_rally() {
    if (down.empty()) return false;
    if (revives_left <= 0) {
        _tell({.kind = MissionEvent::no_revive});
        return false;
    }
    const auto who = std::find_if(squad.begin(), squad.end(), [this](auto& member) { return down.contains(member); });
    down.erase(*who);
    --revives_left;
    _tell({.kind = MissionEvent::revive, .who = *who, .n = revives_left});
    return true;
}
void Runner::_patch(int rows) {
    Game->mission.patch(rows);
    _tell({.kind = MissionEvent::patch, .lines = rows});
}
void Runner::_patch_up() {
    _rally();
    _patch(2);
}
void Runner::_jam(double seconds) {
    silenced_until = clock + seconds;
    for (MissionEnemy& enemy : enemies) {
        if (!enemy.alive) continue;
        // In other kinds of missions, each step puts the shots off
        if (kind == "hold") enemy.halt_until = silenced_until;
        else if (kind == "firefight") enemy.fire_at = std::max(enemy.fire_at, silenced_until);
        enemy.aim_at = -1;
    }
    _tell({.kind = MissionEvent::jammed, .seconds = float(seconds)});
}
void Runner::_air_strike(double delay) {
    for (MissionEnemy& enemy : enemies) {
        if (!enemy.alive) continue;
        if (kind == "hold") {
            enemy.dist = std::min(1.0, enemy.dist + delay / enemy.march);
            enemy.fire_at = clock + enemy.dist * enemy.march;
        } else enemy.fire_at += delay;
        enemy.aim_at = -1;
    }
    _tell({.kind = MissionEvent::air_strike});
    _damage_all(2, "breach");
}

// ---- The squad ----

std::string Runner::front_id() const { return size_t(front) < squad.size() ? squad[size_t(front)] : std::string(); }
bool Runner::stands(std::string_view member) const {
    return std::find(squad.begin(), squad.end(), member) != squad.end() && !down.contains(std::string(member));
}
double Runner::teamup_left() const {
    return quad_from.empty() ? 0 : std::max(0.0, quad_at + cfg["teamup_s"].real() - clock);
}
double Runner::swap_left() const { return std::max(0.0, swap_ready_at - clock); }

bool Runner::on_topout(GameRules&) {
    if (done) return false;
    const std::string who = front_id();
    down.insert(who);
    ++fell;
    if (kind == "showdown" && phase == phases()) ++downs_phase2;
    _tell({.kind = MissionEvent::squad_down, .who = who});
    _radio(who, "bark_down");
    const auto next = std::find_if(squad.begin(), squad.end(), [this](auto& member) { return !down.contains(member); });
    if (next == squad.end()) {
        _finish(false, "wiped");
        return false;
    }
    front = int(next - squad.begin());
    _shielded = _shielded || *next == "marshal";
    _tell({.kind = MissionEvent::front, .who = *next});
    _radio(*next, "bark_lead");
    return true;
}

bool Runner::swap_front(int dir) {
    const int size = int(squad.size());
    if (done || clock < swap_ready_at) return false;
    for (int step = 1; step < size; ++step) {
        const int to = (front + (dir < 0 ? size - step : step)) % size;
        const std::string who = squad[size_t(to)];
        if (down.contains(who)) continue;
        front = to;
        ++swaps;
        swap_ready_at = clock + cfg["swap_s"].real();
        _tell({.kind = MissionEvent::front, .who = who, .swapped = true});
        _tell({.kind = MissionEvent::swap, .who = who, .seconds = float(cfg["swap_s"].real())});
        if (clock >= _swap_bark_at) {
            _swap_bark_at = clock + SWAP_BARK_EVERY;
            _radio(who, "bark_lead");
        }
        return true;
    }
    return false;
}

// ---- Telling ----

void Runner::_tell(MissionEvent event) { events.push_back(std::move(event)); }
void Runner::_radio(const std::string& who, std::string_view cue) {
    _tell({.kind = MissionEvent::radio, .who = who, .text = Episode::person(who)[cue].text()});
}
void Runner::_bark(std::string_view voice) {
    for (const RunnerLine& line : RUNNER_LINES)
        if (line.voice == voice)
            _tell({.kind = MissionEvent::radio, .who = std::string(line.who), .text = std::string(line.text)});
}
void Runner::_bark_at_most(std::string_view voice, double every) {
    if (!stands(voice.substr(0, voice.find('_')))) return;
    double& next = _barked[voice];
    if (clock < next) return;
    next = clock + every;
    _bark(voice);
}

double Runner::_within(const Value& range_ms) {
    const List& ends = range_ms.list();
    return ends.size() == 2 ? double(_random.real(float(ends[0].real()), float(ends[1].real()))) / 1000
                            : range_ms.real() / 1000;
}

void Runner::_push_rows(int rows) {   // garbage with the mark of its episode
    constexpr int CAMPAIGN = 100;
    const std::string id = cfg["id"].text();
    garbage_in += rows;
    Game->add_lines(rows, true, CAMPAIGN + std::clamp(id.size() > 1 ? id[1] - '0' : 1, 1, 5));
}

// ---- The end ----

bool Runner::_bonus_met() const {
    const List& bonus = cfg["bonus"].list();
    if (bonus.size() != 2) return false;
    const std::string what = bonus[0].text();
    const double value = bonus[1].real();
    if (what == "time") return clock <= value;
    if (what == "time_left") return time_left >= value;
    if (what == "no_downs_phase2") return downs_phase2 == 0;
    if (what == "undetected") return alarms <= value;
    if (what == "escaped_max") return escaped <= value;
    if (what == "mines_max") return mines_hit <= value;
    if (what == "shatters") return shatters >= value;
    return what == "breached_max" && breaches <= value;
}

void Runner::_finish(bool has_won, std::string reason, bool end_game) {
    if (done) return;
    done = true;
    won = has_won;
    why = std::move(reason);
    stars = won ? 1 + (fell == 0) + _bonus_met() : 0;
    _tell({.kind = MissionEvent::finish, .text = why, .n = stars, .won = won});
    if (end_game) Game->mission.finish(won);
}

double Runner::progress_part() const {
    const auto part = [](double of, double all) { return std::clamp(of / std::max(1.0, all), 0.0, 1.0); };
    if (kind == "firefight") {
        int all = 0,
            felled = int(std::count_if(enemies.begin(), enemies.end(), [](auto& enemy) { return !enemy.alive; }));
        const List& waves = cfg["waves"].list();
        for (size_t i = 0; i < waves.size(); ++i) {
            all += waves[i].integer();
            if (int(i) < wave - 1) felled += waves[i].integer();
        }
        return part(felled, all);
    }
    if (kind == "intercept") return part(kills, _int("goal"));
    if (kind == "demolition") return part(charges, _int("goal"));
    if (kind == "chase") return 1 - part(gap, _int("gap_max"));
    if (kind == "hold") return 1 - part(time_left, _int("time_s"));
    if (kind == "showdown") return done && won ? 1 : part(phase - double(armor) / std::max(1, armor_max), phases());
    return part(progress, _int("goal"));
}
