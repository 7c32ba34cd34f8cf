#include "game/episode.h"
#include "core/this_player.h"
#include "platform/system/files.h"
#include <algorithm>
#include <cmath>

const Episode::Difficulty Episode::DIFFICULTIES[] = {
    {"EASY", "Slower enemy fire, longer warnings, softer bosses, a spare field kit."},
    {"NORMAL", "The missions as they were tuned."},
    {"HARD", "Faster fire, shorter warnings, tougher bosses, a quicker CPU. Wins earn a SILVER medal."},
    {"EXPERT", "Relentless: everything faster, bosses much tougher. Wins earn a GOLD medal."},
};

static const Map& data() {
    static const Value all = load_json("assets/data/campaign.json");
    return all.map();
}

// ---- Difficulty ----

namespace {

struct Scale {   // first the factors, then numbers to add
    double every = 1, hold_pace = 1, warn = 1, tricks = 1, clock = 1, hold = 1, armor = 1;
    int speed = 0, line_hp = 0, revives = 0;
    double quick = 1;   // factor of the time in which a firefight has to be won for its bonus
};
constexpr Scale SCALES[] = {
    {2, 1.3, 1.3, 1.3, 1.6, 0.85, 0.7, -1, 2, 1, 1.8},
    {},
    {0.6, 0.82, 0.68, 0.72, 0.68, 1, 1.3, 1, -1, 0},
    {0.45, 0.7, 0.55, 0.65, 0.52, 1, 1.4, 1, -2, 0},
};
constexpr const char* PACED[] = {"fire_ms", "first_ms", "launch_ms", "mine_first_ms", "mine_ms", "patrol_first_ms",
    "patrol_ms", "patrol_spot_ms", "ping_ms", "pull_ms", "respawn_ms", "run_ms", "spawn_ms"};
constexpr const char* WARNINGS[] = {"aim_ms", "mine_warn_ms", "patrol_aim_ms", "warn_ms", "rocket_ms"};
constexpr int LEAST_ARMOR = 4;

Value scaled(const Value& value, double by) {
    if (value.is_number()) return std::llround(value.real() * by);
    List all;
    for (const Value& part : value.list()) all.push_back(scaled(part, by));
    return all;
}
void scale(Map& record, std::string_view key, double by) {
    if (const Value* value = record.find(key)) record.set(key, scaled(*value, by));
}

// Defaults for what the record of a mission leaves out, by kind of mission.
const Map& defaults_of(std::string_view kind) {
    static const List TROOPS{Map{{"kind", "sentry"}, {"hp", 2}, {"w", 1}, {"march_ms", List{15000, 19000}}}};
    static const Map ALL{
        {"firefight", Map{{"hp", 2}, {"enemy", "sentry"}, {"aim_ms", 1200}}},
        {"advance", Map{{"goal", 14}, {"time_s", 150}, {"snipers", 2}, {"enemy", "sentry"}, {"aim_ms", 1200}}},
        {"stealth", Map{{"goal", 22}, {"time_s", 165}, {"ping_len_ms", 1400}, {"warn_ms", 1200}, {"torpedo_lines", 2},
                        {"torpedo_push", 3}, {"alarm_lines", 2}, {"alarm_push", 2},
                        {"patrol_first_ms", List{8000, 10000}}, {"patrol_ms", List{12000, 18000}}, {"patrol_hp", 3},
                        {"patrol_spot_ms", 7000}, {"patrol_aim_ms", 1200}, {"enemy", "diver"}}},
        {"chase",
            Map{{"gap", 12}, {"gap_max", 24}, {"pull_ms", 8000}, {"pull_ease", 0}, {"mine_first_ms", List{7000, 9000}},
                {"mine_ms", List{14000, 19000}}, {"mine_warn_ms", 3000}, {"mine_lines", 2}, {"mine_push", 2}}},
        {"demolition", Map{{"goal", 8}, {"time_s", 180}, {"guards", 2}, {"hp", 2}, {"enemy", "sentry"},
                           {"respawn_ms", List{4000, 7000}}, {"knock_s", 3.0}, {"aim_ms", 1200}}},
        {"hold", Map{{"time_s", 150}, {"line_hp", 6}, {"max_on", 4}, {"first_ms", List{1500, 2500}},
                     {"spawn_ms", List{5000, 7500}}, {"breach_lines", 2}, {"aim_ms", 1200}, {"troops", TROOPS}}},
        {"intercept", Map{{"goal", 12}, {"air", 2}, {"hp", 2}, {"enemy", "skytrooper"}, {"first_ms", List{2500, 3500}},
                          {"run_ms", List{6500, 8500}}, {"launch_ms", List{2500, 4500}}, {"aim_ms", 1200},
                          {"strike_lines", 2}, {"rocket_ms", 600}}},
        {"showdown", Map{{"boss_hp", List{24, 18}}, {"phase2_speedup", 0.75}, {"phase2_patch", 0}, {"cpu_level", 3},
                         {"cpu_speed", 2}}},
    };
    return ALL[kind].map();
}

Value scaled_tricks(const Value& tricks, double by) {   // a trick, or lists of them
    if (tricks.is_map()) {
        Map trick = tricks.map();
        scale(trick, "every_ms", by);
        return trick;
    }
    List all;
    for (const Value& part : tricks.list()) all.push_back(scaled_tricks(part, by));
    return all;
}

std::string replace_all(std::string text, const std::string& old, const std::string& by) {
    for (size_t at = text.find(old); at != std::string::npos; at = text.find(old, at + by.size()))
        text.replace(at, old.size(), by);
    return text;
}

}

Map Episode::finished(const Map& mission, int difficulty) {
    difficulty = std::clamp(difficulty, 0, 3);
    const Scale& by = SCALES[difficulty];
    const std::string kind = mission["type"].text();
    const bool holds = kind == "hold";
    const double pace = holds ? by.hold_pace : by.every;

    Map out = mission;
    for (const char* key : PACED) scale(out, key, pace);
    for (const char* key : WARNINGS) scale(out, key, by.warn);
    scale(out, "ping_len_ms", 1 + (1 / by.warn - 1) / 2);   // longer warnings come with shorter pings
    scale(out, "time_s", holds ? by.hold : by.clock);
    List troops, armor;
    for (const Value& kind_of_troop : out["troops"].list()) {
        Map troop = kind_of_troop.map();
        scale(troop, "march_ms", pace);
        troops.push_back(troop);
    }
    if (!troops.empty()) out.set("troops", troops);
    if (out.has("tricks")) out.set("tricks", scaled_tricks(out["tricks"], by.tricks));
    for (const Value& hp : out["boss_hp"].list())
        armor.push_back(std::max(LEAST_ARMOR, scaled(hp, by.armor).integer()));
    if (!armor.empty()) out.set("boss_hp", armor);
    if (const List& bonus = mission["bonus"].list(); bonus.size() == 2) {
        const bool timed = bonus[0].text().starts_with("time");
        const Value value = scaled(bonus[1], !timed ? 1 : kind == "firefight" ? by.quick : by.clock);
        out.set("bonus", List{bonus[0], value});
        out.set("bonus_text", replace_all(mission["bonus_text"].text(), bonus[1].text(), value.text()));
    }

    for (const auto& [key, value] : Map{{"stage", "perimeter"}, {"revives", 1}, {"swap_s", 5.0},
             {"teamup_s", data()["TEAMUP_S"].real(8)}, {"perch_scale", 0.52}})
        if (!out.has(key)) out.set(key, value);
    for (const auto& [key, value] : defaults_of(kind))
        if (!out.has(key)) out.set(key, value);
    if (kind == "showdown") out.set("cpu_speed", std::clamp(out["cpu_speed"].integer() + by.speed, 1, 5));
    if (holds) out.set("line_hp", std::max(2, out["line_hp"].integer() + by.line_hp));
    out.set("revives", std::max(0, out["revives"].integer() + by.revives));
    out.set("difficulty", difficulty);
    return out;
}

// ---- Episodes and missions ----

static const List& episodes() { return data()["EPISODES"].list(); }

int Episode::count() { return int(episodes().size()); }
const Map& Episode::episode(int index) {
    static const Map NONE;
    return episodes().empty() ? NONE : episodes()[size_t(std::clamp(index, 0, count() - 1))].map();
}
bool Episode::unlocked(int index) {
    const std::string after = episode(index)["unlock"].text();
    return after.empty() || this_player().episode_stars[after].integer() > 0;
}
const Map& Episode::find_mission(std::string_view id) {
    for (const Value& one : episodes())
        for (const Value& mission : one["missions"].list())
            if (mission["id"].text() == id) return mission.map();
    static const Map NONE;
    return NONE;
}

static const Map& mission_at(int episode, int mission) {
    static const Map NONE;
    const List& all = Episode::episode(episode)["missions"].list();
    return all.empty() ? NONE : all[size_t(std::clamp(mission, 0, int(all.size()) - 1))].map();
}
Map Episode::mission(int episode, int mission) {
    return finished(mission_at(episode, mission), this_player().episode_difficulty);
}

std::string Episode::finale_mission_id() {
    for (const Value& one : episodes())
        if (const List& missions = one["missions"].list(); one["finale"].flag() && !missions.empty())
            return missions.back()["id"].text();
    return {};
}
std::vector<std::string> Episode::squad_of(int index, int mission) {
    const List &own = mission < 0 ? List() : mission_at(index, mission)["squad"].list(),
               &all = own.empty() ? episode(index)["squad"].list() : own;
    const std::vector<std::string> squad = texts(all);
    return squad.empty() ? std::vector<std::string>{"marshal", "blastcap", "longsight"} : squad;
}

std::vector<std::string> Episode::texts(const Value& list) {
    std::vector<std::string> out;
    for (const Value& one : list.list()) out.push_back(one.text());
    return out;
}

// ---- People ----

const Map& Episode::person(std::string_view id) { return data()[in_squad(id) ? "SQUAD" : "VILLAINS"][id].map(); }
std::vector<std::string> Episode::everybody() {
    std::vector<std::string> all;
    for (const auto& [id, about] : data()["SQUAD"].map()) all.push_back(id);
    return all;
}
bool Episode::in_squad(std::string_view id) { return data()["SQUAD"].map().has(id); }
std::string Episode::name_of(std::string_view id) { return person(id)["name"].text(id); }
Color Episode::accent_of(std::string_view id) {
    const List& parts = person(id)["accent"].list();
    return parts.size() == 3 ? Color{float(parts[0].real()), float(parts[1].real()), float(parts[2].real())} : SIGNAL;
}
std::string Episode::sig_text(std::string_view id, std::string_view kind) {
    return data()["SIG_IN"][kind][id].text(person(id)["sig_text"].text());
}
std::string Episode::passive_text(std::string_view id, std::string_view kind) {
    return data()["PASSIVE_IN"][kind][id].text(person(id)["passive_text"].text());
}
std::string Episode::team_up_name(std::string_view one, std::string_view other) {
    const auto [first, second] = std::minmax(one, other);
    return data()["TEAMUPS"][std::string(first) + "+" + std::string(second)].text("TEAM-UP");
}
std::string Episode::voice_of(std::string_view line) {
    const std::string key = data()["VOICE"][line].text(), path = "assets/audio/sfx/ep_" + key + ".wav";
    return !key.empty() && file_exists(path) ? path : std::string();
}
