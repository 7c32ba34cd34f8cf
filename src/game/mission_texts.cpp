#include "game/mission_texts.h"
#include "base/clock_text.h"
#include "base/utf8.h"
#include "core/steering.h"
#include "game/briefing_texts.h"
#include "game/episode.h"
#include "game/runner.h"
#include "platform/system/input.h"
#include "platform/system/system.h"
#include <algorithm>
#include <cmath>

namespace MissionTexts {

namespace {

Markup value(const Value& shown) { return rich("[color=#7fe3ff]%s[/color]", shown); }
Markup threat(const std::string& shown) { return rich("[color=#ff8080]%s[/color]", shown); }

std::string seconds_of(const Value& ms) { return fmt("%.1f s", ms.real() / 1000); }
std::string span_of(const Value& ms, const char* format = "%.1f-%.1f s") {
    const List& ends = ms.list();
    if (ends.size() != 2) return seconds_of(ms);
    return ends[0] == ends[1] ? seconds_of(ends[0]) : fmt(format, ends[0].real() / 1000, ends[1].real() / 1000);
}
constexpr const char* WHOLE_SECONDS = "%.0f-%.0f s";
std::string lower_first(const std::string& text) {
    const std::string first = utf8_first(text, 1);
    return lower(first) + text.substr(first.size());
}

std::string joined(const List& all, const char* between) {
    std::string out;
    for (const Value& one : all) out += (out.empty() ? "" : between) + one.text();
    return out;
}
bool lit(const MissionRecord& m) { return m["net"].text() == "searchlight"; }
int hp_at(const MissionRecord& m, size_t phase) {
    const List& armor = m["boss_hp"].list();
    return armor.empty() ? 0 : armor[std::min(phase, armor.size() - 1)].integer();
}
List tricks_of(const Value& phase) { return phase.is_list() ? phase.list() : List{phase}; }

std::string vehicle_of(const MissionRecord& m) {
    if (m.has("vehicle_name")) return m["vehicle_name"].text();
    for (const BossVehicle& boss : BOSS_VEHICLES)
        if (m["villain"].text() == boss.villain) return std::string(boss.phrase);
    return "a vehicle";
}

Markup objective_line(const MissionRecord& m) {
    const std::string kind = m["type"].text(), time = clock_text(m["time_s"].real());
    if (kind == "firefight") return rich("The job: clear all %s waves.", value(int(m["waves"].list().size())));
    if (kind == "advance") return rich("The job: reach %s - %s steps - inside %s.", m["dest"].text("the objective"), value(m["goal"]), value(time));
    if (kind == "stealth") return rich("The job: reach %s - %s steps - inside %s, clearing lines %s the %s.", m["dest"].text("the objective"), value(m["goal"]), value(time),
        keyword("between"), lit(m) ? "sweeps" : "pings");
    if (kind == "intercept") return rich("The job: shoot down %s of them before they get their rockets off.", value(m["goal"]));
    if (kind == "chase") return rich("The job: close the gap from %s to %s before it reaches %s.", value(m["gap"]), value(0), value(m["gap_max"]));
    if (kind == "hold") return rich("The job: hold the line for %s. It has %s shields - every trooper who breaks through cracks one, and the last one lost is the line.", value(time),
        value(m["line_hp"]));
    if (kind == "demolition") return rich("The job: plant %s charges inside %s - doubles or better.", value(m["goal"]), value(time));
    if (kind != "showdown") return {};
    if (m.has("villains")) return rich("The job: break the armor of all %s of them, one after another.", value(int(m["villains"].list().size())));
    return rich("The job: break %s's armor - %s, then %s once they take to their ride.", Episode::person(m["villain"].text())["name"].text("them"), value(hp_at(m, 0)),
        value(hp_at(m, 1)));
}

}

Markup keyword(const std::string& shown) { return rich("[color=#ffb014]%s[/color]", shown); }

const char* trick_text(std::string_view effect) {
    static constexpr std::pair<std::string_view, const char*> TEXTS[] = {
        {"clothesline", "CAN'T ROTATE"}, {"crosswind", "PIECES BLOWN OFF LINE"}, {"mirror", "CONTROLS SWAPPED"}, {"deadweight", "NO DROPS"},
        {"pounce", "THE PREVIEW LIES"}, {"overclock", "GRAVITY TRIPLED"}, {"ice_armor", "CLEARS GLANCE OFF - A QUAD SHATTERS IT"}, {"eclipse", "YOUR WELL GOES DARK"},
    };
    for (const auto& [name, text] : TEXTS)
        if (name == effect) return text;
    return "";
}

// The label is capitals, digits and spaces before a colon; a number may be a range and in seconds.
Markup colorize(const std::string& line) {
    const auto digit = [&line](size_t at) { return at < line.size() && line[at] >= '0' && line[at] <= '9'; };
    const auto number_end = [&](size_t at) {
        while (digit(at)) ++at;
        if (at < line.size() && line[at] == '.' && digit(at + 1))
            for (++at; digit(at);) ++at;
        return at;
    };
    Markup out;
    size_t at = line.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789 ");
    if (at != line.npos && at >= 2 && line[at] == ':' && line[0] >= 'A' && line[0] <= 'Z') out += keyword(line.substr(0, ++at));
    else at = 0;
    for (size_t from = at; at <= line.size();) {
        if (at < line.size() && !digit(at)) {
            ++at;
            continue;
        }
        out += rich("%s", line.substr(from, at - from));
        if (at == line.size()) break;
        size_t end = number_end(at);
        if (end < line.size() && line[end] == '-' && digit(end + 1)) end = number_end(end + 1);
        if (line.compare(end, 2, " s") == 0 && (end + 2 == line.size() || !std::isalnum(uint8_t(line[end + 2])))) end += 2;
        out += value(line.substr(at, end - at));
        from = at = end;
    }
    return out;
}

// ---- Speeches ----

Markup mission_speech(const MissionRecord& m) {
    Markup out = rich("%s", m["brief"].text());
    if (const Markup job = objective_line(m); !job.code.empty()) out += rich(" %s", job);
    if (const std::string bonus = m["bonus_text"].text(); !bonus.empty()) out += rich(" For the bonus star: %s.", keyword(lower_first(bonus)));
    return out;
}
Markup intel_speech(const MissionRecord& m) {
    const Intel intel = intel_of(m);
    return rich("Here's what we know about %s. %s", threat(intel.name), colorize(intel.tip));
}
Markup member_speech(const std::string& who, const MissionRecord& m, bool picking) {
    const std::string leads = Episode::person(who)["bark_lead"].text();
    if (picking) return rich("Pick any three of us for this one - then who leads. %s", leads);
    return rich("%s My Quad here is %s: %s.", leads, keyword(Episode::person(who)["sig"].text()), lower_first(Episode::sig_text(who, m["type"].text())));
}

// ---- How each kind plays ----

static Lines showdown_lines(const MissionRecord& m) {
    const std::string vehicle = vehicle_of(m);
    Lines out;
    if (const List& villains = m["villains"].list(); !villains.empty()) {
        Markup all;
        for (size_t i = 0; i < villains.size(); ++i) all += rich("%s%s %s", i ? ", then " : "", Episode::name_of(villains[i].text()), value(hp_at(m, i)));
        out.push_back(rich("Every line you clear knocks a point off the %s of whoever is fighting - %s, the last on %s; each plays a notch faster. A Quad knocks off %s more. "
                           "At %s the next one steps in.", keyword("ARMOR"), all, vehicle, value(2), value(0)));
    } else
        out.push_back(rich("Every line you clear knocks a point off %s's %s (%s, then %s once they take to %s, playing faster); a Quad knocks off %s more. At %s the phase falls.",
            Episode::person(m["villain"].text())["name"].text("The villain"), keyword("ARMOR"), value(hp_at(m, 0)), value(hp_at(m, 1)), vehicle, value(2), value(0)));
    out.push_back(rich("They also play a well of their own, beside the stage: %s or more lines at once send garbage there (%s lines send %s, %s lines %s, a Quad %s), and %s it ends "
                       "the phase at once. Their %s land on YOUR well: see Enemy Intel.", value(2), value(2), value(1), value(3), value(2), value(4), keyword("topping it out"),
        threat("tricks")));
    bool ice = false;
    for (const Value& phase : m["tricks"].list())
        for (const Value& trick : tricks_of(phase)) {
            const std::string fx = trick["fx"].text();
            if (fx == "ice_armor" && !std::exchange(ice, true))
                out.push_back(rich("Her %s: for %s your clears %s her armor. A %s shatters it - and still lands.", threat("ICE ARMOR"), value(seconds_of(trick["ms"])),
                    threat("glance off"), keyword("Quad")));
            if (fx != "eclipse") continue;
            const std::string name = Episode::name_of("ossian");
            out.push_back(rich("%s's %s: your well goes %s for a few seconds - only the falling piece shows. Know your stack before it hits.", name.substr(name.rfind(' ') + 1),
                threat("ECLIPSE"), threat("dark")));
        }
    return out;
}

static Lines stealth_lines(const MissionRecord& m) {
    const Markup every = value(span_of(m["ping_ms"])), lasts = value(seconds_of(m["ping_len_ms"])), push = value(m["torpedo_push"]), rows = value(m["torpedo_lines"]);
    return {
        rich("Every line you clear moves the squad %s - %s steps to %s; the %s runs out in %s.", keyword("forward"), value(m["goal"]), m["dest"].text("the objective"), keyword(lit(m) ? "time" : "air"),
            value(clock_text(m["time_s"].real()))),
        lit(m) ? rich("The %s every %s and each sweep lasts %s. A clear made IN THE LIGHT is %s: the squad does not move, a turret knocks it back %s steps and drops %s lines of "
                      "garbage. Clear %s the sweeps.", keyword("searchlights sweep"), every, lasts, threat("seen"), push, rows, keyword("between"))
               : rich("The %s every %s and each ping lasts %s. A clear made DURING a ping is %s: the squad does not move, a torpedo knocks it back %s steps and drops %s lines of "
                      "garbage. Clear %s the pings.", keyword("sonar pings"), every, lasts, threat("heard"), push, rows, keyword("between")),
        rich("%s come by (%s HP). Clear lines to shoot one before his %s finishes, or he raises the alarm: %s lines, and the squad knocked back %s.",
            keyword(m["enemy"].text() == "diver" ? "Diver patrols" : "Sentry patrols"), value(m["patrol_hp"]), threat("red sight"), value(m["alarm_lines"]), value(m["alarm_push"])),
    };
}

static Markup troops_of(const MissionRecord& m) {
    Markup out;
    for (const Value& troop : m["troops"].list()) out += rich("%s%ss (%s HP)", out.code.empty() ? "" : " and ", Episode::name_of(troop["kind"].text()), value(troop["hp"]));
    return out;
}

Lines mission_lines(const MissionRecord& m) {
    const std::string kind = m["type"].text();
    const Markup time = value(clock_text(m["time_s"].real())), hp = value(m["hp"]), aim = value(seconds_of(m["aim_ms"]));
    if (kind == "firefight") return {
        rich("Every line you clear is a %s at the nearest Veil trooper - a double hits for %s, a triple for %s.", keyword("shot"), value(2), value(3)),
        rich("Win: clear all %s waves (%s troopers, %s HP each).", value(int(m["waves"].list().size())), value(joined(m["waves"].list(), "/")), hp),
        rich("A trooper about to fire shows a %s on your squad for %s; each hit lands %s line of garbage.", threat("red sight"), aim, value(1)),
    };
    if (kind == "advance") return {
        rich("Every line you clear moves the squad %s: %s steps for 1 / 2 / 3 / 4 lines. Reach %s - %s steps - in %s.", keyword("forward"), value("1 / 2 / 3 / 5"),
            m["dest"].text("the objective"), value(m["goal"]), time),
        rich("%s snipers on the high ground fire one after the other, every %s. A hit lands %s line of garbage and %s the squad: your next clear goes on shooting back instead of "
             "moving.", value(m["snipers"]), value(span_of(m["fire_ms"])), value(1), keyword("PINS")),
        rich("So %s before they fire (a %s warns you for %s), %s until the last one has fired, get free with one line, and run again.", keyword("run"), threat("red sight"), aim,
            keyword("stay down")),
    };
    if (kind == "stealth") return stealth_lines(m);
    if (kind == "intercept") return {
        rich("Every line you clear is a %s at the Skytrooper closest to firing. Shoot down %s.", keyword("shot"), value(m["goal"])),
        rich("Each one makes a %s; at its end (a %s) he fires a %s - %s lines of garbage - and gets away. Clear a line while the rocket is in the air (%s) and the squad shoots it "
             "down.", keyword("run"), threat("red sight"), threat("rocket"), value(m["strike_lines"]), value(seconds_of(m["rocket_ms"]))),
    };
    if (kind == "chase") return {
        rich("Every line you clear closes the %s on the courier: %s for 1 / 2 / 3 / 4 lines. Close it from %s to %s and the squad boards it.", keyword("GAP"), value("1 / 2 / 3 / 5"),
            value(m["gap"]), value(0)),
        rich("The courier pulls away by %s every %s - quicker the closer you get. Let the gap reach %s and it %s.", value(1), value(seconds_of(m["pull_ms"])), value(m["gap_max"]),
            threat("gets away")),
        rich("It drops %s in your lane, one every %s; each drifts in for %s. A clear while one is in the water shoots it, and that costs %s line of the clear. One you miss hits the "
             "boat: %s lines of garbage, and the gap opens %s.", threat("MINES"), value(span_of(m["mine_ms"])), value(seconds_of(m["mine_warn_ms"])), value(1),
            value(m["mine_lines"]), value(m["mine_push"])),
    };
    if (kind == "hold") return {
        rich("Hold the causeway for %s. Every line you clear is a %s at the trooper %s - a double hits for %s, a triple for %s.", time, keyword("shot"), keyword("closest to the squad"),
            value(2), value(3)),
        rich("%s %s, up to %s at once.", troops_of(m), keyword("charge the squad"), value(m["max_on"])),
        rich("One that reaches the squad %s: %s lines of garbage, and the line takes a hit. Let %s through and the line %s.", threat("breaks through"), value(m["breach_lines"]),
            value(m["line_hp"]), threat("falls")),
    };
    if (kind == "demolition") return {
        rich("Plant %s charges on the hull in %s. Only a %s plants one (a Quad plants two).", value(m["goal"]), time, keyword("double or better")),
        rich("A %s is covering fire: it shoots the guard closest to firing (%s HP each, %s on the gantries at a time).", keyword("single"), hp, value(m["guards"])),
        rich("A guard about to fire shows a %s for %s; a hit lands %s line of garbage. Planting a charge while he aims %s.", threat("red sight"), aim, value(1),
            keyword("knocks him off it")),
    };
    return kind == "showdown" ? showdown_lines(m) : Lines();
}

Lines basics_lines() {
    return {
        rich("A %s is %s lines cleared at once: it fires the special move of whoever is %s - the squad member in front.", keyword("QUAD"), value(4), keyword("ON POINT")),
        rich("%s is the grey rows enemy fire pushes up from the bottom of your well.", keyword("GARBAGE")),
        rich("If your stack %s (reaches the top), the one on point goes %s, your well clears and the next steps up. %s down fails the mission.", keyword("TOPS OUT"), threat("DOWN"),
            value(3)),
    };
}

std::string swap_sign() {
    if (pads.count() > 0) return steering().pad_name(steering().pad_input_for("target_prev")) + " / " + steering().pad_name(steering().pad_input_for("target_next"));
    return is_phone() ? std::string() : key_name(Key(steering().keycode_for("squad_swap")));
}

Lines squad_lines(const MissionRecord& m, const std::vector<std::string>& squad) {
    Lines out{
        rich("%s (%s) puts the next squad member on point, every %s - bring the right Quad to the moment.", keyword("SWAP"), value(swap_sign().empty() ? "the button" : swap_sign()),
            value(fmt("%.1f s", m["swap_s"].real()))),
        rich("%s: Quads from two DIFFERENT squad members within %s fire a bonus combined move.", keyword("TEAM-UP"), value(fmt("%.1f s", m["teamup_s"].real()))),
    };
    Markup revivers;
    for (const char* who : {"marshal", "stitch"}) {
        if (std::find(squad.begin(), squad.end(), who) == squad.end()) continue;
        revivers += rich("%s%s's %s", revivers.code.empty() ? "" : " or ", Episode::name_of(who), Episode::person(who)["sig"].text());
    }
    const int kits = m["revives"].integer();
    if (!revivers.code.empty()) out.push_back(rich("%s: %s revive%s this mission - %s brings a downed squad member back. After that, a fall is for good.", keyword("FIELD KITS"),
        value(kits), kits == 1 ? "" : "s", revivers));
    return out;
}

Lines member_card(const std::string& who, std::string_view kind) {
    const Map& is = Episode::person(who);
    Lines out{
        rich("[color=#%s]%s[/color]  [color=#9aa6c4]%s[/color]", Episode::accent_of(who).hex(), upper(is["name"].text()), lower(is["role"].text())),
        rich("%s  %s - %s", keyword("QUAD:"), value(is["sig"]), Episode::sig_text(who, kind)),
    };
    if (const std::string always = Episode::passive_text(who, kind); !always.empty()) out.push_back(rich("%s  %s - %s", keyword("ALWAYS:"), value(is["passive"]), always));
    return out;
}

// ---- Enemies ----

static std::vector<std::string> showdown_stats(const MissionRecord& m) {
    const List &villains = m["villains"].list(), &phases = m["tricks"].list();
    std::vector<std::string> out{villains.empty()
            ? fmt("ARMOR: %d, then %d in the vehicle (it plays faster) - a point a line, a Quad 2 more; topping out the well beside yours ends a phase too", hp_at(m, 0), hp_at(m, 1))
            : fmt("ARMOR: %s - a point a line, a Quad 2 more; topping out their well ends a phase too", joined(m["boss_hp"].list(), " / "))};
    for (size_t i = 0; i < phases.size(); ++i)
        for (const Value& trick : tricks_of(phases[i])) {
            const std::string owner = villains.empty() ? fmt("PHASE %d", int(i) + 1) : upper(Episode::name_of(villains[std::min(i, villains.size() - 1)].text()));
            out.push_back(fmt("%s TRICK: %s - %s, every %s", owner, trick["name"].text(), lower(trick_text(trick["fx"].text())), span_of(trick["every_ms"], WHOLE_SECONDS)));
        }
    return out;
}

static std::string_view tip_of(const MissionRecord& m) {
    std::string key = m["type"].text();
    if (key == "stealth") key = lit(m) ? "searchlight" : "sonar";
    if (key == "showdown" && m["bonus"].list().size() == 2 && m["bonus"].list()[0].text() == "shatters") key = "shatters";
    else if (m.has("villains")) key = "villains";
    for (const Tip& tip : TIPS)
        if (tip.kind == key) return tip.text;
    return {};
}

static std::vector<std::string> stats_of(const MissionRecord& m) {
    const std::string kind = m["type"].text(), aim = seconds_of(m["aim_ms"]), fire = span_of(m["fire_ms"]);
    if (kind == "firefight") return {
        fmt("HP: %d per trooper  ·  %d waves (%s troopers)", m["hp"], int(m["waves"].list().size()), joined(m["waves"].list(), "/")),
        fmt("AIM: the red sight shows for %s before each shot; fires every %s", aim, fire),
        "WEAPON: a hit lands one line of garbage",
    };
    if (kind == "advance") return {
        fmt("SNIPERS: %d on the high ground, 1 HP each", m["snipers"]),
        fmt("AIM: %s of red sight; a shot every %s", aim, fire),
        "WEAPON: a line of garbage - and it PINS the squad: the next clear is spent returning fire",
    };
    if (kind == "stealth") return {
        fmt(lit(m) ? "SEARCHLIGHTS: sweep every %s, each %s long, warned %s ahead" : "SONAR: pings every %s, each %s long, warned %s ahead", span_of(m["ping_ms"]),
            seconds_of(m["ping_len_ms"]), seconds_of(m["warn_ms"])),
        fmt(lit(m) ? "SEEN: the turret fires - %d lines of garbage, and the squad knocked back %d" : "HEARD: a torpedo - %d lines of garbage, and the squad knocked back %d",
            m["torpedo_lines"], m["torpedo_push"]),
        fmt(lit(m) ? "PATROL: %d HP; spots you after %s (%s of sight) - alarm, %d lines, back %d" : "DIVER: %d HP; spots you after %s (%s of sight) - alarm, %d lines, back %d",
            m["patrol_hp"], seconds_of(m["patrol_spot_ms"]), seconds_of(m["patrol_aim_ms"]), m["alarm_lines"], m["alarm_push"]),
    };
    if (kind == "intercept") return {
        fmt("HP: %d each  ·  %d in the air at most  ·  shoot down %d", m["hp"], m["air"], m["goal"]),
        fmt("RUN: %s, the last %s shown by a red sight", span_of(m["run_ms"]), aim),
        fmt("WEAPON: a rocket, %s in flight - %d lines of garbage if it lands", seconds_of(m["rocket_ms"]), m["strike_lines"]),
    };
    if (kind == "chase") return {
        fmt("GAP: starts at %d; it gets away at %d, pulling away by 1 every %s", m["gap"], m["gap_max"], seconds_of(m["pull_ms"])),
        fmt("MINES: one every %s, drifting in for %s", span_of(m["mine_ms"]), seconds_of(m["mine_warn_ms"])),
        fmt("A HIT: %d lines of garbage, and the gap opens %d", m["mine_lines"], m["mine_push"]),
    };
    if (kind == "hold") {
        std::vector<std::string> out;
        for (const Value& troop : m["troops"].list())
            out.push_back(fmt("%s: %d HP, %s to reach the squad", upper(Episode::name_of(troop["kind"].text())), troop["hp"], span_of(troop["march_ms"], WHOLE_SECONDS)));
        out.push_back(fmt("THE CHARGE: up to %d at once, a new one every %s", m["max_on"], span_of(m["spawn_ms"])));
        out.push_back(fmt("A BREAKTHROUGH: %d lines of garbage; the line holds %d", m["breach_lines"], m["line_hp"]));
        return out;
    }
    if (kind == "demolition") return {
        fmt("GUARDS: %d on the gantries at a time, %d HP each; a new one climbs up %s after one falls", m["guards"], m["hp"], span_of(m["respawn_ms"])),
        fmt("AIM: %s of red sight; a shot every %s", aim, fire),
        "WEAPON: a line of garbage",
    };
    return kind == "showdown" ? showdown_stats(m) : std::vector<std::string>();
}

Intel intel_of(const MissionRecord& m) {
    const std::string kind = m["type"].text(), enemy = m["enemy"].text("sentry"), name = Episode::name_of(enemy);
    Intel out{"sentry", std::string(FACTION), stats_of(m), std::string(tip_of(m))};
    if (kind == "firefight" || kind == "intercept") out.id = enemy, out.name = name;
    else if (kind == "advance") out.id = enemy, out.name = SNIPERS;
    else if (kind == "stealth") out.id = lit(m) ? enemy : "diver", out.name = (lit(m) ? "Searchlights + " : "Sonar Net + ") + Episode::name_of(lit(m) ? "sentry" : "diver");
    else if (kind == "chase") out.name = COURIER;
    else if (kind == "hold") out.name = CHARGE;
    else if (kind == "demolition") out.id = enemy, out.name = Episode::name_of("sentry") + " (gantry guard)";
    else if (kind == "showdown") out.id = m["villain"].text(), out.name = Episode::name_of(out.id);
    return out;
}

// ---- How it stands ----

static Objective mission_objective(const Runner& r) {
    const auto of = [&r](MissionKey key) { return r.cfg[key].integer(); };
    const std::string left = clock_text(std::ceil(r.time_left));
    const auto goal = [&r](const std::string& title, const std::string& detail) {
        return Objective{fmt("Mission: %s", title), detail + (r.done ? "" : "  (in progress)")};
    };
    if (r.kind == "firefight") return goal("Clear every wave", fmt("Wave %d of %d  ·  %d Veil standing", r.wave, int(r.cfg["waves"].list().size()),
        int(std::count_if(r.enemies.begin(), r.enemies.end(), [](auto& enemy) { return enemy.alive; }))));
    if (r.kind == "advance" || r.kind == "stealth") return goal("Reach the objective", fmt("%d / %d of the way  ·  %s %s left", r.progress, of("goal"),
        r.kind == "stealth" && !lit(r.cfg) ? "air" : "time", left));
    if (r.kind == "intercept") return goal(fmt("Shoot down %d Skytroopers", of("goal")), fmt("%d down  ·  %d got through", r.kills, r.escaped));
    if (r.kind == "chase") return goal("Catch the courier", fmt("Gap %d (it gets away at %d)  ·  %d mine%s hit", r.gap, of("gap_max"), r.mines_hit, r.mines_hit == 1 ? "" : "s"));
    if (r.kind == "hold") return goal("Hold the causeway", fmt("%s to hold  ·  %d of %d shields left", left, std::max(0, of("line_hp") - r.breaches), of("line_hp")));
    if (r.kind == "demolition") return goal(fmt("Plant %d charges", of("goal")), fmt("%d planted  ·  time %s left", r.charges, left));
    return goal(fmt("Defeat %s", Episode::person(r.villain)["name"].text("the villain")), fmt("Phase %d of %d  ·  armor %d / %d", r.phase, r.phases(), r.armor, r.armor_max));
}

static Objective squad_objective(const Runner& r) {
    std::string names, detail;
    for (const std::string& who : r.squad)
        if (r.down.contains(who)) names += (names.empty() ? "" : ", ") + Episode::name_of(who);
    if (r.fell == 0) detail = "All standing";
    else if (!names.empty()) detail = fmt("Downed: %s", names);
    else detail = fmt("%d went down (back up now)", r.fell);
    return {"Nobody goes down", detail + "  ·  " + fmt("revives left: %d", r.revives_left), r.fell == 0 ? Objective::ok : Objective::lost};
}

static Objective bonus_objective(const Runner& r) {
    const List& bonus = r.cfg["bonus"].list();
    const std::string what = bonus[0].text(), needed = clock_text(bonus[1].real());
    const int most = bonus[1].integer();
    const auto within = [](bool met, Objective::State when_met) { return met ? when_met : Objective::lost; };
    Objective out{r.cfg["bonus_text"].text("Bonus"), {}, Objective::open};
    const auto counted = [&](const std::string& detail, int count) {
        out.detail = detail;
        out.state = within(count <= most, Objective::ok);
    };
    if (what == "time") out.detail = fmt("Elapsed %s  (%s needed)", clock_text(r.clock), needed), out.state = within(r.clock <= bonus[1].real(), Objective::open);
    else if (what == "time_left") out.detail = fmt("Time remaining %s  (%s needed)", clock_text(std::ceil(r.time_left)), needed), out.state = within(r.time_left >= bonus[1].real(),
        Objective::open);
    else if (what == "undetected") counted(fmt(lit(r.cfg) ? "Seen: %d of %d allowed" : "Heard: %d of %d allowed", r.alarms, most), r.alarms);
    else if (what == "escaped_max") counted(fmt("Got through: %d of %d allowed", r.escaped, most), r.escaped);
    else if (what == "mines_max") counted(fmt("Mines hit: %d of %d allowed", r.mines_hit, most), r.mines_hit);
    else if (what == "breached_max") counted(fmt("Broke through: %d of %d allowed", r.breaches, most), r.breaches);
    else if (what == "shatters") out.detail = fmt("Shattered: %d of %d", r.shatters, most), out.state = r.shatters >= most ? Objective::ok : Objective::open;
    else if (what == "no_downs_phase2" && r.phase < r.phases()) out.detail = fmt("Counts from phase %d", r.phases());
    else if (what == "no_downs_phase2") out.detail = fmt("Downs in phase %d: %d", r.phases(), r.downs_phase2), out.state = within(r.downs_phase2 == 0, Objective::ok);
    return out;
}

std::vector<Objective> objectives(const Runner& r) {
    std::vector<Objective> out{mission_objective(r), squad_objective(r)};
    if (r.cfg["bonus"].list().size() == 2) out.push_back(bonus_objective(r));
    return out;
}

std::string fail_reason(const Runner& r) {
    const std::string own = r.cfg["fail_why"].text();
    const bool known = r.why == "escaped" || r.why == "time" || r.why == "overrun" || r.why == "air";
    if (known && !own.empty()) return own;
    if (r.kind == "stealth" && r.time_left <= 0) return "Out of air - the dive team had to surface.";
    if (r.why == "time") return "Out of time.";
    return "The squad is down.";
}

}
