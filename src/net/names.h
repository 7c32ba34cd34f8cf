// Who is who. Servers write names their own way: "Jörg" becomes "Jorg", "The Reds" "The_Reds", the second "Ben" "Ben2".
// So nicks are never compared as texts.
#pragma once
#include "core/nick.h"

// Names from servers are cut to this length, colour codes included, because settings and replays keep them: names of
// players, teams, rooms and fighters.
constexpr int LONGEST_NAME = 80;

std::string person_key(std::string_view nick);          // the same for a nick as typed and as this server writes it
bool same_person(std::string_view, std::string_view);   // an empty nick is nobody's
std::string own_nick();                                 // the player's, which the server may have changed
bool is_own_nick(std::string_view nick);
std::string registered_nick();   // the name under which native servers keep the player's records
