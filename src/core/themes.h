// The table of colour themes. Their order is that of pickers, the random choice and the journey.
#pragma once
#include "base/geometry.h"
#include <array>
#include <span>
#include <string_view>

struct Theme {
    std::string_view name;
    Color bg, panel, magenta, pink, cyan, purple, orange, yellow, grid, text, dim;
    std::array<Color, 5> blocks;
    Color tint{}, logo_tint{};                     // of the default backdrop and logo, where there is no own picture
    std::string_view backdrop{}, preview{}, logo{}, field_bg{}, block_sheet{}, sblock_sheet{};   // pictures
    std::string_view music{}, ambient{};           // empty: the default tracks
    std::string_view block_style = "neon", chrome = "neon";
    bool procedural = false;                       // no picture: the animated background draws everything
    bool logo_mono = false;
};
extern const std::span<const Theme> THEMES;
const Theme* find_theme(std::string_view name);    // null when there is none

struct AchievementTheme { std::string_view theme, achievement; };
inline constexpr AchievementTheme ACHV_THEMES[] = {   // locked until the solo achievement is earned
    {"Ukiyo-e", "solo_daily7"}, {"Cipher", "cipher_decrypt"}, {"Stone", "daily_first"}, {"Zodiac", "zodiac_ascended"},
    {"Cracktro", "net_overclock"}, {"Amigo", "net_orbit"}, {"Warez", "net_pugilox3"}, {"Daybreak", "palisar_expert"},
};
inline constexpr std::array MODE_THEMES{std::string_view("Palisar")};   // applied by their mode, never picked
inline constexpr std::array<std::string_view, 3> WEB_THEMES{"Synthwave", "Emerald", "Crimson"};   // all that the browser build has
inline constexpr std::array<std::string_view, 0> HIDDEN_THEMES{};
