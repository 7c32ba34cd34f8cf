// The filter of a page's list: chips, of which one may be chosen, and words to search for. The page owns its
// ListFilter.
#pragma once
#include "platform/controls/controls.h"

class Shell;

struct Chip {
    std::string key{}, title{};   // the chip without a key shows everything
    std::vector<Chip> menu{};     // choices that the chip opens; empty: the chip itself is one
    bool operator==(const Chip&) const = default;
};
struct ListFilter {
    std::string chip{}, words{};   // chip: the chosen one's key
    bool narrows() const { return !chip.empty() || !trim(words).empty(); }
    // One of the texts holds the words; true without words
    bool finds(std::initializer_list<std::string_view> texts) const;
};
// `chips` is asked again after each change of the game.
Control& add_chips(Control& to, Shell&, ListFilter&, std::function<std::vector<Chip>()> chips);
Control& add_filter(Control& to, Shell&, ListFilter&, std::function<std::vector<Chip>()> chips, Text hint);
