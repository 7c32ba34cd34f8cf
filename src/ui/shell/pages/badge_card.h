// Badges that the player has earned offline, or can earn. Each has a card with picture, name, condition and progress.
#pragma once
#include <string>
#include <vector>

class Control;

struct SoloBadge {
    std::string id{};
    bool earned = false;
    int done = 0, goal = 0;   // progress; goal 0: a badge without steps
    bool operator==(const SoloBadge&) const = default;
};
std::vector<SoloBadge> solo_badges();              // all badges, in the order of the table
std::vector<SoloBadge> next_badges(size_t most);   // badges still to be earned, the nearest first
Control& add_badge_card(Control& to, const SoloBadge&);
