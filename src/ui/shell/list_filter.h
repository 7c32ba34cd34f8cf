// The filter of a page's list: chips, of which one can be chosen, and words to search for. The page owns the
// ListFilter.
#pragma once
#include "platform/controls/controls.h"

class Shell;

struct Chip {
    std::string key{}, title{};   // the chip without a key shows everything
    std::vector<Chip> menu{};     // choices that open at a press; empty: the press chooses the chip itself
    bool operator==(const Chip&) const = default;
};
struct ListFilter {
    std::string chip{}, words{};   // chip: key of the chosen chip
    bool narrows() const { return !chip.empty() || !trim(words).empty(); }
    // True if one of the texts has the words, or if there are no words
    bool finds(std::initializer_list<std::string_view> texts) const;
};
// `chips` is called again after each change of the game.
Control& add_chips(Control& to, Shell&, ListFilter&, std::function<std::vector<Chip>()> chips);
Control& add_filter(Control& to, Shell&, ListFilter&, std::function<std::vector<Chip>()> chips, Text hint);
