// One mission as data: a record of assets/data/campaign.json, as Episode finishes it. A key that no mission has doesn't
// compile here; in a plain map it would read as 0.
#pragma once
#include "base/value.h"
#include <algorithm>

struct MissionKey {
    static constexpr std::string_view ALL[] = {"id", "type", "title", "stage", "brief", "radio", "bonus", "bonus_text",
        "fail_why", "dest", "enemy", "squad", "net", "villain", "villains", "vehicle", "vehicle_name", "phase2_line",
        "phase_lines", "phase2_banner", "phase_banners", "cpu_level", "cpu_speed", "perch_img", "perch_pts",
        "perch_scale", "waves", "hp", "fire_ms", "aim_ms", "first_ms", "goal", "time_s", "snipers", "ping_ms",
        "ping_len_ms", "warn_ms", "torpedo_lines", "torpedo_push", "alarm_push", "alarm_lines", "patrol_ms",
        "patrol_first_ms", "patrol_hp", "patrol_spot_ms", "patrol_aim_ms", "air", "run_ms", "launch_ms", "strike_lines",
        "rocket_ms", "gap", "gap_max", "pull_ms", "pull_ease", "mine_ms", "mine_first_ms", "mine_warn_ms", "mine_lines",
        "mine_push", "guards", "respawn_ms", "knock_s", "line_hp", "max_on", "spawn_ms", "breach_lines", "troops",
        "boss_hp", "phase2_speedup", "phase2_patch", "tricks",
        // Written by Episode
        "revives", "swap_s", "teamup_s", "difficulty"};
    static constexpr bool exists(std::string_view key) {
        return std::find(std::begin(ALL), std::end(ALL), key) != std::end(ALL);
    }

    consteval MissionKey(const char* key) : name(key) {
        if (!exists(name)) throw "no mission has this key";
    }
    std::string_view name;
};

class MissionRecord {
public:
    MissionRecord(Map data) : _data(std::move(data)) {}
    const Value& operator[](MissionKey key) const { return _data[key.name]; }
    bool has(MissionKey key) const { return _data.has(key.name); }

private:
    Map _data;
};
