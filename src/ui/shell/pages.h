// The table of the shell's pages. A new page needs a class in pages/, a function here that creates it, and a row in
// pages.cpp.
#pragma once
#include "core/palette.h"
#include "ui/shell/page.h"

struct PageKind {
    std::string_view key;
    const char* title;
    // The page that Back leads to; "<": the page from which the player came
    std::string_view parent;
    std::unique_ptr<Page> (*make)(Shell&);
    const char* tab = nullptr;   // the title of the page's tab; null: the page has no tab
    // The page's button in the rail. `there` tells whether the button is visible now; null: always
    struct {
        const char* sign = nullptr;
        Color PaletteStore::* hue = nullptr;
        bool (*there)() = nullptr;
    } rail{};
};
std::span<const PageKind> page_kinds();
const PageKind& page_kind(std::string_view path);   // HOME for an unknown path
const PageKind& rail_kind(std::string_view path);   // the page whose button in the rail is lit for this path

std::unique_ptr<Page> achievements_page(Shell&);
std::unique_ptr<Page> career_page(Shell&);
std::unique_ptr<Page> daily_board_page(Shell&);
std::unique_ptr<Page> emotes_page(Shell&);
std::unique_ptr<Page> fighter_page(Shell&);
std::unique_ptr<Page> friends_page(Shell&);
std::unique_ptr<Page> home_page(Shell&);
std::unique_ptr<Page> inbox_page(Shell&);
std::unique_ptr<Page> lobby_page(Shell&);
std::unique_ptr<Page> mode_help_page(Shell&);
std::unique_ptr<Page> mutes_page(Shell&);
std::unique_ptr<Page> online_page(Shell&);
std::unique_ptr<Page> picker_page(Shell&);
std::unique_ptr<Page> play_page(Shell&);
std::unique_ptr<Page> ranked_page(Shell&);
std::unique_ptr<Page> recap_page(Shell&);
std::unique_ptr<Page> recent_page(Shell&);
std::unique_ptr<Page> replays_page(Shell&);
std::unique_ptr<Page> result_page(Shell&);
std::unique_ptr<Page> rooms_page(Shell&);
std::unique_ptr<Page> servers_page(Shell&);
std::unique_ptr<Page> settings_page(Shell&);
std::unique_ptr<Page> solo_page(Shell&);
std::unique_ptr<Page> solo_achv_page(Shell&);
std::unique_ptr<Page> solo_scores_page(Shell&);
std::unique_ptr<Page> tint_page(Shell&);
std::unique_ptr<Page> who_page(Shell&);
