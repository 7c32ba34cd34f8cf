// The garbage layer holds one number a cell: 0 no garbage, 1 plain, 2 to 16 the sender's garbage style, 101 to 105 the
// campaign's enemy fire. How they look is up to the field views.
#pragma once
#include <algorithm>
#include <string_view>

// By position on the wire
inline constexpr std::string_view GARBAGE_STYLE_IDS[] = {"none", "hazard", "obsidian", "plating", "glitch"};
inline constexpr std::string_view EPISODE_STYLES[] = {"frost", "barnacle", "conductor", "rust", "eclipse"};
inline constexpr int EPISODE_GARBAGE = 100;   // + number of the episode

constexpr int garbage_value_for(int style_index) {
    return 1 + std::clamp(style_index, 0, int(std::size(GARBAGE_STYLE_IDS)) - 1);
}
constexpr std::string_view garbage_style_of(int value) {   // empty: looks like an ordinary block
    if (value > EPISODE_GARBAGE && value <= EPISODE_GARBAGE + int(std::size(EPISODE_STYLES)))
        return EPISODE_STYLES[value - EPISODE_GARBAGE - 1];
    return value >= 2 && value <= int(std::size(GARBAGE_STYLE_IDS)) ? GARBAGE_STYLE_IDS[value - 1] : std::string_view();
}
