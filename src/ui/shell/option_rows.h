// The shell's settings: one row each, on top of the option model. What a row shows follows its option, whoever changes it.
#pragma once
#include "ui/settings/settings_widgets.h"
#include <span>

class Control;
class MainScreen;

struct OptionRow {
    std::string_view group, key;
    const char *label, *hint = "";
    struct Range { float low, high, step; const char* words; } range{};   // a slider
    std::vector<Option> (*choices)() = nullptr;    // a list; with neither it is on or off
    bool (*there)() = nullptr;                     // on this device
};
std::span<const OptionRow> option_rows();
const OptionRow* option_row(std::string_view key); // null when there is none
void add_option_row(Control& to, MainScreen&, const OptionRow&);

struct OptionGroup { const char *key, *title, *blurb, *sign, *classic; };   // classic: the tab that has them until they have rows here
std::span<const OptionGroup> option_groups();
