#include "ui/shell/pages.h"
#include "net/net.h"

using P = PaletteStore;

static bool in_room() { return Net->is_connected_to_server() && !Net->current_channel.empty(); }

static constexpr PageKind KINDS[] = {              // in the order of the rail; tabs behind their parent
    {"home", "HOME", {}, home_page, {}, {"home", &P::NEON_CYAN}},
    {"play", "PLAY", {}, play_page, {}, {"play", &P::NEON_MAGENTA}},
    {"rooms", "ROOMS", {}, rooms_page, {}, {"rooms", &P::NEON_PURPLE}},
    {"online", "ONLINE NOW", "<", online_page},
    {"lobby", "LOBBY", {}, lobby_page, {}, {"lobby", &P::NEON_PINK, in_room}},
    {"career", "PLAYER", {}, career_page, "PROFILE", {"player", &P::NEON_YELLOW}},
    {"replays", "REPLAYS", "career", replays_page, "REPLAYS"},
    {"settings", "SETTINGS", {}, settings_page, {}, {"settings", &P::NEON_PURPLE}},
};
std::span<const PageKind> page_kinds() { return KINDS; }

const PageKind& page_kind(std::string_view path) {
    const std::string_view key = path.substr(0, path.find('/'));
    const auto found = std::find_if(std::begin(KINDS), std::end(KINDS), [key](const PageKind& kind) { return kind.key == key; });
    return found == std::end(KINDS) ? KINDS[0] : *found;
}
const PageKind& rail_kind(std::string_view path) {
    const PageKind* kind = &page_kind(path);
    while (!kind->rail.sign && !kind->parent.empty()) kind = &page_kind(kind->parent);
    return *kind;
}
