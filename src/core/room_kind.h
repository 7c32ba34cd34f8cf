// Rooms that have more than one name: servers of different years write them differently. Every test for them takes its
// words from here.
#pragma once
#include "core/room_name.h"
#include <algorithm>
#include <vector>

inline const std::vector<std::string_view> RAID_WORDS{"raid", "zarerivor", "overclock", "overdrive"},
    ROZI_WORDS{"rozi", "nova"};

inline bool names_one_of(std::string_view room, const std::vector<std::string_view>& words) {
    const std::string key = room_key(room);
    return std::any_of(
        words.begin(), words.end(), [&key](std::string_view word) { return key.find(word) != key.npos; });
}
inline bool is_raid_room(std::string_view room) { return names_one_of(room, RAID_WORDS); }
