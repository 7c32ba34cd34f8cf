#include "ui/shell/pages.h"
#include "core/web_lite.h"
#include "net/net.h"

using P = PaletteStore;

static bool fights_there() { return WebLite::has("pugilox") && (!Net->is_connected_to_server() || Net->is_native()); }
static bool in_room() { return Net->in_room(); }

static constexpr PageKind KINDS[] = {
    // In the order of the rail. Pages with a tab follow their parent
    {"home", "HOME", {}, home_page, {}, {"home", &P::NEON_CYAN}},
    {"play", "PLAY", {}, play_page, {}, {"play", &P::NEON_MAGENTA}},
    {"rooms", "ROOMS", {}, rooms_page, {}, {"rooms", &P::NEON_PURPLE}},
    {"fighter", "FIGHTER", {}, fighter_page, {}, {"fighter", &P::NEON_ORANGE, fights_there}},
    {"lobby", "LOBBY", {}, lobby_page, {}, {"lobby", &P::NEON_PINK, in_room}},
    {"career", "PLAYER", {}, career_page, "PROFILE", {"player", &P::NEON_YELLOW}},
    {"ranked", "RANKED", "career", ranked_page, "RANKED"},
    {"achievements", "ACHIEVEMENTS", "career", achievements_page, "ACHIEVEMENTS"},
    {"recent", "RECENT", "career", recent_page, "RECENT"},
    {"replays", "REPLAYS", "career", replays_page, "REPLAYS"},
    {"result", "RESULT", "career", result_page},
    {"friends", "FRIENDS", "career", friends_page},
    {"mutes", "MUTED PLAYERS", "career", mutes_page},
    {"recap", "MY MONTH", "career", recap_page},
    {"solo", "SOLO", {}, solo_page, "MODES", {"solo", &P::NEON_CYAN}},
    {"solo_scores", "LEADERBOARDS", "solo", solo_scores_page, "LEADERBOARDS"},
    {"solo_achv", "SOLO ACHIEVEMENTS", "solo", solo_achv_page, "ACHIEVEMENTS"},
    {"daily_board", "DAILY PUZZLE", "solo_scores", daily_board_page},
    {"settings", "SETTINGS", {}, settings_page, {}, {"settings", &P::NEON_PURPLE}},
    {"emotes", "EMOTE WHEEL", "settings/chat", emotes_page},
    {"picker", "PICKER", "<", picker_page},
    {"tint", "COLOR", "<", tint_page},
    {"who", "PLAYER", "<", who_page},
    {"online", "ONLINE NOW", "<", online_page},
    {"servers", "SERVERS", "<", servers_page},
    {"inbox", "INBOX", "<", inbox_page},
    {"help", "HOW IT IS PLAYED", "<", mode_help_page},
};
std::span<const PageKind> page_kinds() { return KINDS; }

const PageKind& page_kind(std::string_view path) {
    const std::string_view key = path.substr(0, path.find('/'));
    const auto found =
        std::find_if(std::begin(KINDS), std::end(KINDS), [key](const PageKind& kind) { return kind.key == key; });
    return found == std::end(KINDS) ? KINDS[0] : *found;
}
const PageKind& rail_kind(std::string_view path) {
    const PageKind* kind = &page_kind(path);
    while (!kind->rail.sign && !kind->parent.empty()) kind = &page_kind(kind->parent);
    return *kind;
}
