// The folder of replays: one JSON file a round, named by the second in which it began. Jobs may call everything here.
// What strangers may have written passes checked() before anything relies on it.
#pragma once
#include "net/net_state.h"

struct ReplayRecord {   // what lists show of a file
    std::string path{};
    int64_t date = 0;                      // Unix seconds
    std::map<int, SeatPlayer> players{};   // raw names, by seat
    int own_seat = 0;                      // 0: we watched, or the replay is somebody else's
    int winner = 0;
    int duration_ms = 0;
    std::string server{}, web_url{}, channel{};
    std::string tag{};   // "Zarerivor", "Pugilox", "Orbit" or empty
    bool fav = false;
    std::optional<bool> won{};   // unset without a result of our own
};

namespace ReplayFiles {

constexpr int KEPT = 100;   // replays without a star
constexpr int64_t MOST_BYTES = 64 << 20;
constexpr int MOST_VALUES = 2'000'000;         // in a file: brackets alone would take fifty times its size in memory
constexpr int MOST_EVENTS = MOST_VALUES / 4;   // each has a kind, a time and more
// How much of these bounds a text takes; above 1, it is neither written nor read
double share_of_most(std::string_view json);

std::string path_of(int64_t date);
int64_t claim_date(int64_t date);   // returns the first free date from this one on, and makes an empty file to keep it
Map read(std::string_view path);    // as it is stored; empty when missing or unreadable
bool write(std::string_view path, const Map&);
bool change(std::string_view path, std::string_view key, const Value&);   // of a file that exists

std::vector<ReplayRecord> records();   // newest first
void prune(const std::vector<ReplayRecord>&, int keep = KEPT);

Map checked(const Map& document);   // known keys, seats 1 to 7, times in order; empty when it is no replay
std::optional<Field> board_of(const Value& base64);
bool is_key(std::string_view);   // of a fighter, a costume, a finisher: fit for file names

}
