// Players choose a mode, not a room. These functions find the right room for a mode and for the player's wishes.
#pragma once
#include "base/value.h"
#include <string>
#include <vector>

class MainScreen;

struct Wishes {   // the player's options for online rooms, kept until the program ends
    bool fast = false, srs = false, clean = false, cpu = false;
    bool any() const { return fast || srs || clean || cpu; }
    bool operator==(const Wishes&) const = default;
};
// The room for a mode, such as "#FastCookies"; empty for an unknown mode
std::string mode_room(std::string_view mode, const Wishes&, bool phone = false);
// The wishes that the room for this mode fulfils, as in "FAST · SRS"; empty: none. flags: the server's description of
// the room, from "fast", "srs", "clean" and "cpu".
std::string granted(std::string_view mode, const Wishes&, const std::vector<std::string>& flags = {});
std::string wished(const Wishes&);   // all wishes as text: "FAST / SRS"

// cpu_room: the room to enter if nobody joins the first one; empty: there is none
struct QuickRooms {
    std::string room, cpu_room;
};
QuickRooms quick_match_rooms(const Wishes&);   // chooses the fullest room that fits the wishes

// Number of players in a room, from the server's list or the public feed
int playing_in(const MainScreen&, std::string_view room);

bool server_known(const MainScreen&);      // false: a quick match is against CPU players
bool only_online(std::string_view room);   // the room's mode can't be played alone
// "ONLINE" while no server is known, to mark cards that need one; else empty
std::string online_sign(const MainScreen&);
// A word for the room's card that tells why the player can't play there now; empty: he can
std::string out_of_reach(const MainScreen&, std::string_view room);
struct MatchCall {
    std::string text{}, room{};
    bool operator==(const MatchCall&) const = default;
};
// Text for the card QUICK MATCH; room: where somebody waits for a match, if anywhere
MatchCall match_call(const MainScreen&);
std::string busiest_hour(const MainScreen&);   // in the player's time zone: "8 PM" or "20:00"; empty: unknown
