// Who is who. Servers write names their own way: "Jörg" becomes "Jorg", "The Reds" "The_Reds", the second "Ben" "Ben2".
// So nicks are never compared as texts.
#pragma once
#include "core/nick.h"

// What a server calls a player, team, room or fighter is cut to this length, colour codes included: settings and replays
// keep it.
constexpr int LONGEST_NAME = 80;

std::string person_key(std::string_view nick);   // equal for one person's nick as typed and as this server writes it
bool same_person(std::string_view, std::string_view);   // an empty nick is nobody's
std::string own_nick();                                 // the player's, which the server may have changed
bool is_own_nick(std::string_view nick);
std::string registered_nick();   // the player's, as native servers keep records of it
