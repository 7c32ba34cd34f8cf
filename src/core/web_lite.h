// The game in the browser leaves some things out. Everybody asks here, so nobody else tests for the browser.
// Screens and controllers of what is left out exist there all the same, so that nobody has to ask before calling them:
// whatever starts such a feature asks has() first, and until then they create and load nothing.
#pragma once
#include <string>
#include <string_view>

namespace WebLite {
bool on();
bool has(std::string_view feature);               // "raid", "lan", "updater" ...; true for what is not in the list
std::string solo_out(std::string_view mode);      // the name of a mode that only the full game has, else empty
std::string room_out(std::string_view channel);   // the same for rooms
std::string full_game_url();
}
