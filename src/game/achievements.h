// The achievements, in the order in which every list shows them. The official server grants the online ones, the game
// itself the others; ACHV_THEMES says which of those unlock a colour theme.
#pragma once
#include <array>
#include <string>
#include <string_view>

struct Achievement {
    std::string_view id, name, glyph;
    std::string_view how{};   // to earn it; "%s" is the official server. Online ones have none
    bool solo() const { return !how.empty(); }
    std::string description() const;   // in the player's language
    std::string badge() const;         // path of its picture, which may be missing
};

extern const std::array<Achievement, 16> ACHV;   // online
extern const std::array<Achievement, 20> SOLO_ACHV;
const Achievement* find_achievement(std::string_view id);   // null if only a newer server knows it

// goal: 0 if the achievement has none. done never exceeds the goal
struct AchievementProgress {
    int done = 0, goal = 0;
    std::string_view unit{};
};
AchievementProgress achievement_progress(std::string_view id);
