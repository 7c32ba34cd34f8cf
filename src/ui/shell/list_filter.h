// What narrows a page's list: chips, one of which may be chosen, and words to search for. The page keeps it, so it
// lasts as long.
#pragma once
#include "platform/controls/controls.h"

class Shell;

struct Chip {
    std::string key{}, title{};   // no key: everything shows
    std::vector<Chip> menu{};     // it opens these
    bool operator==(const Chip&) const = default;
};
struct ListFilter {
    std::string chip{}, words{};   // the chosen one's key
    bool narrows() const { return !chip.empty() || !trim(words).empty(); }
    // The words are in one of them, or there are none
    bool finds(std::initializer_list<std::string_view> texts) const;
};
// The chips may change with the game.
Control& add_chips(Control& to, Shell&, ListFilter&, std::function<std::vector<Chip>()> chips);
Control& add_filter(Control& to, Shell&, ListFilter&, std::function<std::vector<Chip>()> chips, Text hint);
