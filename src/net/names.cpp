#include "net/names.h"
#include "core/this_player.h"
#include "net/net.h"

std::string person_key(std::string_view nick) {
    const bool takes_all_letters = !Net->is_native() && Net->get_state() != ConnState::DISCONNECTED;
    return takes_all_letters ? lower(without_blanks(trim(plain_text(nick)))) : kept_key(nick);
}
bool same_person(std::string_view one, std::string_view other) {
    const std::string key = person_key(one);
    return !key.empty() && key == person_key(other);
}

std::string own_nick() { return Net->is_connected_to_server() && !Net->nick.empty() ? Net->nick : this_player().nick; }
bool is_own_nick(std::string_view nick) { return same_person(nick, own_nick()); }
std::string registered_nick() { return login_nick(this_player().nick); }
