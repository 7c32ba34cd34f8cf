// The table of the shell's pages. A new page is a class in pages/, a function here that makes it, and a row in
// pages.cpp.
#pragma once
#include "core/palette.h"
#include "ui/shell/page.h"

struct PageKind {
    std::string_view key;
    const char* title;
    // The page that Back leads to; "<": the one that the player came from
    std::string_view parent;
    std::unique_ptr<Page> (*make)(Shell&);
    const char* tab = nullptr;   // the title of its tab; null: it has none
    // its button in the rail; there: whether the button shows now, null: always
    struct {
        const char* sign = nullptr;
        Color PaletteStore::* hue = nullptr;
        bool (*there)() = nullptr;
    } rail{};
};
std::span<const PageKind> page_kinds();
const PageKind& page_kind(std::string_view path);   // HOME for an unknown path
const PageKind& rail_kind(std::string_view path);   // the page whose button in the rail is lit for this path

std::unique_ptr<Page> achievements_page(Shell&), career_page(Shell&), daily_board_page(Shell&), emotes_page(Shell&),
    fighter_page(Shell&), friends_page(Shell&), home_page(Shell&), inbox_page(Shell&), lobby_page(Shell&),
    mode_help_page(Shell&), mutes_page(Shell&), online_page(Shell&), picker_page(Shell&), play_page(Shell&),
    ranked_page(Shell&), recap_page(Shell&), recent_page(Shell&), replays_page(Shell&), result_page(Shell&),
    rooms_page(Shell&), servers_page(Shell&), settings_page(Shell&), solo_page(Shell&), solo_achv_page(Shell&),
    solo_scores_page(Shell&), tint_page(Shell&), who_page(Shell&);
