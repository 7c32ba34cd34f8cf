// A row in a list of rooms: the room's name and rules, its players, and JOIN. A press on the seats unfolds more.
#pragma once
#include "ui/shell/shell.h"
#include <set>

class Control;

struct RoomPerson {
    std::string nick{};
    bool befriended = false, watching = false;
    bool operator==(const RoomPerson&) const = default;
};
struct RoomRow {                                                  // all that the row shows, in plain texts
    std::string id{}, key{}, title{}, type{}, art{}, history{};   // id: the room's name without "#"
    std::vector<std::string> rules{};
    std::vector<RoomPerson> people{};   // friends first
    int players = 0, seats = 0;
    bool playing = false, here = false, starred = false, active = false, unfolded = false;
    bool operator==(const RoomRow&) const = default;

    bool full() const { return seats > 0 && players >= seats; }
    std::string kind{};                       // "classic", "specials", "fast", "cpu" or "other"
    bool is(std::string_view wanted) const;   // a fast CPU room is "cpu" and "fast"
};
// The rooms of this server, the fullest first. unfolded: keys of the unfolded rooms
std::vector<RoomRow> room_rows(const MainScreen&, const std::set<std::string>& unfolded);
Control& add_room_row(Control& to, const RoomRow&, Shell&, std::set<std::string>& unfolded);
