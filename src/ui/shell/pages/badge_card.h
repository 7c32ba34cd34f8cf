// What the player has earned offline, or can earn: a card each with the picture, the name, what it takes and how far one
// is.
#pragma once
#include <string>
#include <vector>

class Control;

struct SoloBadge {
    std::string id{};
    bool earned = false;
    int done = 0, goal = 0;   // goal 0: it doesn't count anything
    bool operator==(const SoloBadge&) const = default;
};
std::vector<SoloBadge> solo_badges();              // all, in the order of the table
std::vector<SoloBadge> next_badges(size_t most);   // those still to be earned, the nearest first
Control& add_badge_card(Control& to, const SoloBadge&);
