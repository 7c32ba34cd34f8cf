#include "core/nick.h"
#include "base/text.h"
#include "base/utf8.h"
#include <algorithm>

std::string without_blanks(std::string name) {
    std::replace(name.begin(), name.end(), ' ', '_');
    return name;
}
std::string one_word(std::string_view name) {
    return without_blanks(latin_form(without_accents(trim(plain_text(name)))));
}

static bool is_latin(std::string_view text) {
    return std::all_of(text.begin(), text.end(), [](char c) { return uint8_t(c) < 128; });
}
static bool is_lost(std::string_view name) {   // whether a native server would get nothing of the name
    return !is_latin(name) && one_word(name).find_first_not_of('_') == std::string::npos;
}
std::string sent_nick(std::string_view typed) {
    // Some programs log in with colour codes, and servers know their players by these, too
    return is_latin(typed) ? without_blanks(trim(typed)) : one_word(typed).substr(0, MAX_NICK);
}
std::string login_nick(std::string_view typed) {
    const std::string nick = one_word(typed);
    return nick.empty() || is_lost(typed) ? "Player" : nick.substr(0, MAX_NICK);
}
std::string kept_key(std::string_view nick) {
    const std::string name = plain_text(nick);
    return lower(is_lost(name) ? without_blanks(trim(name)) : sent_nick(name));
}
