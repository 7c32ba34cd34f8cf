#include "game/mission_log.h"
#include "base/clock.h"
#include "base/format.h"
#include "game/episode.h"
#include "game/game.h"
#include "game/runner.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include <algorithm>

namespace MissionLog {

constinit const std::string_view HEAD =
    "date,build,mission,title,type,result,stars,bonus_goal,bonus_target,bonus_value,play_s,ppm,hud_ppm,pieces,lines,singles,doubles,triples,quads,garbage_in,downs,"
    "revives_used,swaps,teamups,heard,heard_by_patrol,rows_in_all,got_through,shot_down,time_left_s,phase,phase2_downs,gap_min,mines_shot,mines_hit,charges,guard_hits,"
    "ice_shatters,ice_blocked,breaches,turned_away,squad,difficulty";

static std::string tenths(double value) { return fmt("%.1f", value); }

static std::string bonus_value(const Runner& r, std::string_view goal) {
    if (goal == "time") return tenths(r.clock);
    if (goal == "time_left") return tenths(r.time_left);
    const std::pair<std::string_view, int> COUNTS[] = {{"undetected", r.alarms}, {"escaped_max", r.escaped},
        {"no_downs_phase2", r.downs_phase2}, {"mines_max", r.mines_hit}, {"shatters", r.shatters},
        {"breached_max", r.breaches}};
    for (const auto& [name, count] : COUNTS)
        if (name == goal) return fmt("%d", count);
    return {};
}

std::string line(std::string_view result, const Runner& r, std::string build) {
    const Date now = local_date(unix_time());
    const List& bonus = r.cfg["bonus"].list();
    const bool has_bonus = bonus.size() == 2, timed = r.kind == "advance" || r.kind == "demolition" || r.kind == "hold",
               holds = r.kind == "hold";
    const std::string goal = has_bonus ? bonus[0].text() : "";
    std::string title = r.cfg["title"].text(), squad;
    std::replace(build.begin(), build.end(), ',', ' ');
    std::replace(title.begin(), title.end(), '"', '\'');
    for (const std::string& who : r.squad) squad += (squad.empty() ? "" : "/") + who;

    std::string out =
        fmt("%04d-%02d-%02d %02d:%02d:%02d", now.year, now.month, now.day, now.hour, now.minute, now.second);
    const auto add = [&out](const auto&... fields) { ((out += "," + Value(fields).text()), ...); };
    add(build, r.cfg["id"], "\"" + title + "\"", r.kind, std::string(result), r.stars, goal,
        has_bonus ? bonus[1].text() : "", bonus_value(r, goal));
    add(tenths(r.clock), tenths(r.clock > 0 ? Game->pieces_dropped * 60 / r.clock : 0), tenths(Game->ppm()),
        Game->pieces_dropped, Game->total_lines);
    for (const int count : r.clears) add(count);
    add(r.garbage_in, r.fell, std::max(0, r.cfg["revives"].integer() - r.revives_left), r.swaps, r.teamups, r.alarms,
        r.alarms_patrol, r.rows_in, r.escaped, r.kills);
    add(timed ? tenths(r.time_left) : "", r.phase, r.downs_phase2, r.kind == "chase" ? fmt("%d", r.gap_min) : "",
        r.mines_shot, r.mines_hit, r.charges, r.guard_hits, r.shatters, r.ice_blocked,
        holds ? fmt("%d", r.breaches) : "", holds ? fmt("%d", r.blocked) : "", squad);
    add(Episode::DIFFICULTIES[std::clamp(r.cfg["difficulty"].integer(1), 0, 3)].name);
    return out;
}

void write(const std::string& line) {
    std::vector<std::string> paths;
    if (const std::string downloads = downloads_folder(); !downloads.empty()) {
        paths.push_back(downloads + "/Zelvarin/");
        if (is_phone()) paths.push_back(downloads + "/");
    }
    paths.push_back(is_phone() ? "shares/" : "");
    for (const std::string& path : paths) {
        const std::string file = path + "palisar-log.csv";
        if (append_file(file, (file_exists(file) ? "" : std::string(HEAD) + "\n") + line + "\n")) return;
    }
}

}
