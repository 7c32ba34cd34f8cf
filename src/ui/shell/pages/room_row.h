// A room in a list: what it is, who is there, and the way in.
#pragma once
#include "ui/shell/shell.h"

class Control;

struct RoomRow {                                   // all that its row shows; plain texts
    std::string id{}, title{}, type{}, art{}, history{};     // id: the room's name without "#"
    std::vector<std::string> rules{}, friends{}, people{};   // people: without the friends
    int players = 0, seats = 0;
    bool playing = false, here = false, starred = false, active = false, bot = false, fast = false;
    bool operator==(const RoomRow&) const = default;

    bool full() const { return seats > 0 && players >= seats; }
    bool is(std::string_view type) const;          // "classic", "specials", "fast", "cpu" or "other"
};
std::vector<RoomRow> room_rows(const MainScreen&);   // of this server, the fullest first
Control& add_room_row(Control& to, const RoomRow&, Shell&);
