// Players choose a mode, not a room. These functions find the room that plays a mode as the player wishes.
#pragma once
#include "base/value.h"
#include <string>
#include <vector>

class MainScreen;

struct Wishes {   // options of the player for online rooms, for this run of the program
    bool fast = false, srs = false, clean = false, cpu = false;
    bool any() const { return fast || srs || clean || cpu; }
    bool operator==(const Wishes&) const = default;
};
// The room for a mode, "#FastCookies"; empty for an unknown mode
std::string mode_room(std::string_view mode, const Wishes&, bool phone = false);
// The wishes that the room for this mode grants, "FAST · SRS"; empty: none. Flags: what the server says of the room:
// "fast", "srs", "clean", "cpu".
std::string granted(std::string_view mode, const Wishes&, const std::vector<std::string>& flags = {});
std::string wished(const Wishes&);   // all wishes: "FAST / SRS"

// cpu_room: entered when nobody joins the first one; empty: there is none
struct QuickRooms {
    std::string room, cpu_room;
};
QuickRooms quick_match_rooms(const Wishes&);   // the fullest room that fits

// Players in that room, by the server's list or the public feed
int playing_in(const MainScreen&, std::string_view room);

bool server_known(const MainScreen&);         // without one, a quick match is against CPU players
bool only_online(std::string_view room);      // the room's mode can't be played alone
std::string online_sign(const MainScreen&);   // "ONLINE" on what needs a server, while none is known; else empty
// What stands in the way of playing there now, in a word for the room's card; empty: nothing
std::string out_of_reach(const MainScreen&, std::string_view room);
struct MatchCall {
    std::string text{}, room{};
    bool operator==(const MatchCall&) const = default;
};
MatchCall match_call(const MainScreen&);       // text for QUICK MATCH; room: somebody waits for a match there
std::string busiest_hour(const MainScreen&);   // in the player's time zone: "8 PM", "20:00"; empty: not known
