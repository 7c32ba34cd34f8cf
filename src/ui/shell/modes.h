// Online play is chosen by mode, not by room: which room of the servers plays a mode as the player wishes.
#pragma once
#include "base/value.h"
#include <string>
#include <vector>

class MainScreen;

struct Wishes {   // of the player, for this run of the program
    bool fast = false, srs = false, clean = false, cpu = false;
    bool any() const { return fast || srs || clean || cpu; }
    bool operator==(const Wishes&) const = default;
};
// "#FastCookies"; empty for an unknown mode
std::string mode_room(std::string_view mode, const Wishes&, bool phone = false);
// Which of them that room grants: "FAST · SRS"; empty: none. Flags: what a server says of it, "fast", "srs", "clean",
// "cpu".
std::string granted(std::string_view mode, const Wishes&, const std::vector<std::string>& flags = {});
std::string wished(const Wishes&);   // all of them: "FAST / SRS"

// cpu_room: when nobody comes
struct QuickRooms {
    std::string room, cpu_room;
};
QuickRooms quick_match_rooms(const Wishes&);   // the fullest of those that fit

int playing_in(const MainScreen&, std::string_view room);   // as far as anybody knows

bool server_known(const MainScreen&);         // else a quick match is one against the CPU
bool only_online(std::string_view room);      // nobody can play its mode alone
std::string online_sign(const MainScreen&);   // "ONLINE" on what needs a server, while none is known; else empty
// What stands in the way of playing there now, in a word for the room's card; empty: nothing
std::string out_of_reach(const MainScreen&, std::string_view room);
struct MatchCall {
    std::string text{}, room{};
    bool operator==(const MatchCall&) const = default;
};
MatchCall match_call(const MainScreen&);       // what a quick match promises now; a room: somebody waits there
std::string busiest_hour(const MainScreen&);   // on the player's clock: "8 PM", "20:00"; empty: not known
