// What a server tells, as plain data. `Net` has all of it as its own fields.
#pragma once
#include "base/value.h"
#include "net/protocol_chat.h"
#include "net/protocol_field.h"
#include <map>

enum class ConnState { DISCONNECTED, CONNECTING, CONNECTED };

struct SeatPlayer {
    std::string nick{}, team{};
    bool cpu = false;
};
struct VsStats {   // of a fighter: damage, supers, knockdowns, rounds won, longest combo
    int dmg = 0, sup = 0, kd = 0;
    std::optional<int> wins{}, combo{};
    bool operator==(const VsStats&) const = default;
};
struct RaidStats {
    int dmg = 0;
    bool down = false;
};
struct GameStats {
    int slot = 0, blk = 0, clr = 0, tet = 0, sent = 0, recv = 0, down = 0;
    double ppm = 0, lpm = 0, apm = 0;
    int yield = 0;
    bool operator==(const GameStats&) const = default;
};
struct Standing {   // of a player on a ladder
    int rating = 0, rd = 0, games = 0, delta = 0;
    bool has_delta = false;
    int rank = -3, mp = -1, mp_games = -1;
};
struct Channel {   // a room; status 0: no game runs in it
    std::string name{}, desc{};
    int cur = 0, max = 0, pri = 0, status = 0;
    std::vector<std::string> rules{};
};
struct FeaturedRow {
    int sort = 0;
    std::string card{}, name{}, title{}, blurb{};
    std::vector<std::string> flags{};
};
struct WinRank {   // the player's place in the room's winlist, and the rows around it; rank 0: none
    int rank = 0, total = 0, first = 0;
    std::vector<std::string> entries{};
};
struct Sitting {   // who is in which room
    std::string nick, channel;
};
struct ChanLadder {
    std::string id{}, name{};
};

// What a fight adds to a round. Set to {} in a new room, and when the room no longer fights.
struct VersusTable {
    int vs_round = 0, vs_winner = 0;
    std::vector<int> vs_seats;                      // at most two
    std::map<int, int> vs_hp, vs_wins, vs_titles;   // titles: mastery tier 0 to 4
    std::map<int, VsStats> vs_stats;
    std::map<int, std::string> vs_chars, vs_costumes;   // keys in lower case
    std::map<int, float> vs_meters;                     // 0 to 1
    std::string vs_arena;
    int vs_lobby_kind = 0;   // 2: against a CPU fighter
    bool vs_lobby_known = false;

    std::string fighter_of(int seat) const {   // empty: its player has not chosen one
        const auto chosen = vs_chars.find(seat);
        return chosen == vs_chars.end() ? "" : chosen->second;
    }
};

// A round as the views read it. The server fills one; a replay or an offline match may put its own in that place.
struct Table : VersusTable {
    std::string mode = Protocol::MODE_TETRINET;   // how its field lines are written
    int our_slot = 0;                             // 1 to 6; 0: no seat
    bool is_spectating = false;
    std::map<int, SeatPlayer> players;
    std::map<int, Flair> flair;   // no entry: the seat's player chose nothing
    std::map<int, RatingPip> ratings;
    std::string ball_mode;   // empty: off; "orbit"

    bool raid_active = false;
    int raid_hull = 0, raid_hull_max = 0, raid_phase = 1, raid_shields = 0, raid_shield_dmg = 0, raid_shield_max = 0,
        raid_aggro = 0;

    bool versus_mode = false, vs_taunts_ok = false;
};

// Who is in the room, besides the table's players. Set to {} where a native server lists the seats anew.
struct RoomPeople {
    std::vector<std::string> spectators;
    bool ready_available = false;
    std::map<int, bool> ready_map;
    int ready_need = 0, ready_total = 0;
    bool am_away = false;
    std::map<int, std::string> player_ips;   // sent to operators only

protected:
    std::map<int, std::string> _flair_tags;   // a seat's last chat line with flair
};

// What the server told about itself and the room; forgotten when the connection ends.
struct Session : RoomPeople {
    int latency_ms = -1;   // -1: not known yet
    bool is_multichannel = false, server_has_rooms = false, is_builtin_server = false, server_vschar_costume = false;
    bool round_runs = false;    // in the room, with or without the player
    std::string options_text;   // read by option_value()
    bool sniper_mode = false, clean_garbage = false;
    int hole_change_chance = 0;   // percent
    std::vector<int> native_piece_pct, native_special_pct;
    std::vector<Channel> channels;   // by priority
    std::vector<FeaturedRow> featured;
    Map chan_rules;                                                  // a room configuration, or empty
    std::map<std::string, std::vector<std::string>> channel_users;   // by room_key()
    int64_t channel_users_at = 0;
    std::vector<std::string> winlist_rows;
    WinRank winrank;
    bool vs_challenges_ok = false, match_wait_ok = false, away_ok = false;   // what the server offers

protected:
    int _key = 0;   // 0: frames travel unscrambled
    bool _login_sent = false, _latency_pushed = false;
    int64_t _flair_last_ms = 0;
    bool _flair_told = false;
    bool _motd_capturing = false;
    std::vector<std::string> _motd_lines;
    int _meter_sent = -1;
    std::string _arena_named, _arena_rolled;
};

// What screens still show after a drop; forgotten with the next connection.
struct LastSession {
    std::vector<std::string> chan_flags;
    bool chan_flags_known = false;
    ChanLadder chan_ladder;
    bool rules_known = false;   // a round was announced in this channel
    bool nick_registered = false, nick_identified = false;
    std::optional<Rating> my_rating;
    std::map<std::string, Standing> ladders, ladders_before;   // before: at the last round's start
    std::map<std::string, std::vector<int>> rating_history;    // oldest first
    std::vector<std::string> my_achv;
    std::map<std::string, int> achv_pct;   // by achievement: how many players in a hundred have it
    bool my_achv_known = false;
};
