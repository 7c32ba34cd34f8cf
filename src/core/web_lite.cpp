#include "core/web_lite.h"
#include "core/device.h"
#include "core/maker.h"
#include "core/room_kind.h"
#include <map>
#include <set>

namespace {

using Names = std::map<std::string, std::string, std::less<>>;

const std::set<std::string, std::less<>> FEATURES_OUT = {"pugilox", "zodiac", "journey", "raid", "orbit",
    "local_versus", "lan", "training", "updater", "discord", "url_schemes", "file_dialogs"};

const Names MODES_OUT = {
    {"zodiac", "The Zodiac Trials"},
    {"journey", "Journey"},
    {"pugilox", "Pugilox Training"},
    {"versus", "Two players on one device"},
    {"palisar", "Palisar"},
    {"lan", "Finding games on your network"},
    {"host", "Hosting your own game"},
};

const Names ROOMS_OUT = {{"pugilox", "Pugilox"}, {"pugiloxbot", "Pugilox"}, {"orbit", "Orbit"}, {"raid", "The raid"}};

std::string name_in(const Names& names, std::string_view key) {
    const auto name = names.find(key);
    return WebLite::on() && name != names.end() ? name->second : "";
}

}

bool WebLite::on() { return Device::web(); }
bool WebLite::has(std::string_view feature) { return !on() || !FEATURES_OUT.contains(feature); }
std::string WebLite::solo_out(std::string_view mode) { return name_in(MODES_OUT, mode); }

std::string WebLite::room_out(std::string_view channel) {
    return name_in(ROOMS_OUT, is_raid_room(channel) ? "raid" : room_key(channel));
}

std::string WebLite::full_game_url() { return site_url("/#play"); }
