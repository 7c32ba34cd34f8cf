#include "ui/connect/channel_cards.h"
#include "core/room_kind.h"
#include "net/net.h"
#include <span>

namespace {

struct Rule {   // applies if the name or the description has one of these words
    std::vector<std::string_view> in_name, in_description;
    std::string_view gives;
};
const Rule ART[] = {
    {{"lobby"}, {}, "lobby"},
    {{"sniper"}, {"specials-only"}, "sniper"},
    {{"chamber"}, {}, "chamber"},
    {{"cleangarbage"}, {"clean garbage", "one column"}, "clean"},
    {{"cookies"}, {"specials rain"}, "cookies"},
    {{"survival"}, {"rising garbage"}, "survival"},
    {{"sns"}, {"sticks"}, "sns"},
    {{"map"}, {"classic maps"}, "maps"},
    {{"bot"}, {"vs the bot"}, "bot"},
    {RAID_WORDS, {"boss"}, "raid"},
    {{"orbit"}, {"ball"}, "orbit"},
    {{"allaround"}, {"all-around", "out of 10"}, "allaround"},
    {ROZI_WORDS, {"zelvarin 2.0"}, "nova"},
    {{"pugilox"}, {"fighters"}, "arena"},
    {{"pure"}, {}, "pure"},
    {{"main", "arena"}, {}, "arena"},
};
const Rule TYPES[] = {
    {{"lobby"}, {}, "Chat lobby"},
    {{"allaround"}, {"all-around"}, "All-Around · daily run"},
    {ROZI_WORDS, {"zelvarin 2.0"}, "Rozi · 2.0 specials"},
    {{"sniper"}, {"specials-only"}, "Sniper · specials-only"},
    {{"chamber"}, {}, "One in the Chamber"},
    {{"cleangarbage"}, {"clean garbage", "one column"}, "Clean garbage"},
    {{"cookies"}, {}, "Cookies · specials"},
    {{"survival"}, {}, "Survival"},
    {{"sns"}, {"sticks"}, "Sticks & Squares"},
    {{"map"}, {}, "Maps"},
    {{"bot"}, {}, "Vs CPU"},
    {RAID_WORDS, {"boss"}, "Zarerivor raid"},
    {{"orbit"}, {"ball"}, "Orbit · ball in play"},
    {{"pugilox"}, {}, "Pugilox · 1v1"},
    {{"pure"}, {}, "Pure stacking"},
};

std::string first_of(
    std::span<const Rule> rules, std::string_view name, std::string_view description, std::string_view otherwise) {
    const std::string in_name = lower(name), in_description = lower(description);
    const auto has = [](const std::string& text, const std::vector<std::string_view>& words) {
        return std::any_of(
            words.begin(), words.end(), [&](std::string_view word) { return text.find(word) != text.npos; });
    };
    for (const Rule& rule : rules)
        if (has(in_name, rule.in_name) || has(in_description, rule.in_description)) return std::string(rule.gives);
    return std::string(otherwise);
}

}

std::string ChannelCards::art_key(std::string_view name, std::string_view description) {
    return first_of(ART, name, description, "default");
}
std::string ChannelCards::type_label(std::string_view name, std::string_view description) {
    return first_of(TYPES, name, description, "Arena");
}

std::string ChannelCards::display_name(std::string_view name) {
    name.remove_prefix(std::min(name.find_first_not_of('#'), name.size()));
    for (const auto& [start, shown] : {std::pair("fast", "Fast "), {"mobile", "Mobile "}, {"srs-", "SRS "}})
        if (lower(name).starts_with(start)) return shown + std::string(name.substr(std::string_view(start).size()));
    return std::string(name);
}
std::string ChannelCards::own_room() {
    if (!Net->current_channel.empty()) return display_name(Net->current_channel);
    const auto& players = Net->server_table().players;
    return Net->is_builtin_server && !players.empty() ? tr("%s's game", plain_text(players.begin()->second.nick))
                                                      : Net->last_host;
}
std::string ChannelCards::wire_name(std::string_view name) {
    const std::string bare = trim(room_name(name));
    return bare.empty() ? "" : "#" + bare;
}
