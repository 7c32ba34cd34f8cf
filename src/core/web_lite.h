// The game in the browser leaves some features out. All code asks here instead of testing for the browser. Their
// screens and controllers exist in the browser, too, so calling them is always safe. They create and load nothing until
// a feature starts, and whatever starts one asks has() first.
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
