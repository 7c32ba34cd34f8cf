// A room's name as it is kept and compared: servers and players write "#lobby" or "lobby".
#pragma once
#include "base/text.h"

inline std::string room_name(std::string_view written) {
    const std::string name = trim(written);
    return name.substr(std::min(name.find_first_not_of('#'), name.size()));
}
// Rooms are the same when their keys are
inline std::string room_key(std::string_view written) { return lower(room_name(plain_text(written))); }
inline bool same_room(std::string_view one, std::string_view other) { return room_key(one) == room_key(other); }
