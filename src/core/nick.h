// Names of players as servers write them. Native servers take one word in the letters of English: "The_Reds", "Jorg" for
// "Jörg". Of names in other scripts ("山田") nothing is left. Who is who on the present server: net/names.h.
#pragma once
#include <string>
#include <string_view>

constexpr int MAX_NICK = 20, MAX_TEAM = 16;   // characters of a name that servers take

std::string without_blanks(std::string name);     // "The_Reds": every server splits its lines at blanks
std::string one_word(std::string_view name);      // as native servers write it; teams, too
std::string sent_nick(std::string_view typed);    // another player's name in a line to such a server
std::string login_nick(std::string_view typed);   // the player's own one: "Player" where nothing is left of it
// The same for a person's nick on every server. For what is kept longer than a connection, and for people on other
// servers
std::string kept_key(std::string_view nick);
inline auto same_nick_as(std::string_view nick) {   // std::erase_if(Settings->friend_nicks, same_nick_as("Jörg"))
    return [key = kept_key(nick)](std::string_view other) { return kept_key(other) == key; };
}
