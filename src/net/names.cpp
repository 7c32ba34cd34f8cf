#include "net/names.h"
#include "core/settings.h"
#include "net/net.h"
#include "net/protocol_line.h"
#include <algorithm>

std::string sent_nick(std::string_view typed, bool native) {
    const bool plain = std::all_of(typed.begin(), typed.end(), [](char c) { return uint8_t(c) < 128; });
    if (native && !plain)
        // Of names in some scripts nothing is left, and all of them would be one
        if (const std::string word = Protocol::one_word(typed); word.find_first_not_of('_') != word.npos) return word;
    std::string nick = trim(typed);
    std::replace(nick.begin(), nick.end(), ' ', '_');
    return nick;
}

std::string person_key(std::string_view nick) {
    const bool native = Net->is_native() || Net->get_state() == ConnState::DISCONNECTED;
    return lower(sent_nick(plain_text(nick), native));
}
std::string kept_key(std::string_view nick) { return lower(sent_nick(plain_text(nick), true)); }
bool same_person(std::string_view one, std::string_view other) {
    const std::string key = person_key(one);
    return !key.empty() && key == person_key(other);
}

std::string own_nick() { return Net->is_connected_to_server() && !Net->nick.empty() ? Net->nick : Settings->nick; }
bool is_own_nick(std::string_view nick) { return same_person(nick, own_nick()); }
std::string registered_nick() { return sent_nick(utf8_first(Settings->nick, NetClient::MAX_NICK), true); }
