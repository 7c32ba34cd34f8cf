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
    std::array<Color, 6> seats;   // of players and their names; distinct also for those who see no red or no green
    Color tint{}, logo_tint{};    // of the default backdrop and logo, where there is no own picture
    std::string_view backdrop{}, preview{}, logo{}, field_bg{}, block_sheet{}, sblock_sheet{};   // pictures
    std::string_view music{}, ambient{};   // empty: the default tracks
    std::string_view block_style = "neon", chrome = "neon";
    bool procedural = false;   // no picture: the animated background draws everything
    bool logo_mono = false;

    std::string_view upright_backdrop{}, lobby{};   // pictures: for a window higher than wide, and behind the lobby
    std::string_view field_frame{};                 // in place of the player's own; his blocks have no skin then
    bool soft_sounds = false;                       // uses the second set of effects
    bool bouncing_ball = false;                     // over the backdrop
    bool logo_wobbles = false;                      // to the bass
    bool logo_in_backdrop = false, logo_in_preview = false;   // no other logo is shown over these pictures
    float motif = 0.5f;   // the place in the backdrop that a window higher than wide shows, from 0 (left) to 1
};
extern const std::span<const Theme> THEMES;
const Theme* find_theme(std::string_view name);   // null when there is none
const Theme& live_theme();                        // what Palette has applied; most of it is read there

struct AchievementTheme {
    std::string_view theme, achievement;
};
inline constexpr AchievementTheme ACHV_THEMES[] = {
    // locked until the solo achievement is earned
    {"Ukiyo-e", "solo_daily7"},
    {"Cipher", "cipher_decrypt"},
    {"Stone", "daily_first"},
    {"Zodiac", "zodiac_ascended"},
    {"Cracktro", "net_overclock"},
    {"Amigo", "net_orbit"},
    {"Warez", "net_pugilox3"},
    {"Daybreak", "palisar_expert"},
};
inline constexpr std::array MODE_THEMES{std::string_view("Palisar")};   // applied by their mode, never picked
// All that the browser build has
inline constexpr std::array<std::string_view, 3> WEB_THEMES{"Synthwave", "Emerald", "Crimson"};
inline constexpr std::array<std::string_view, 0> HIDDEN_THEMES{};
