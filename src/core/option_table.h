// All that the player can set: where it is kept, how it is called, what it may be and on which devices it is there. The
// settings file, the classic settings and the shell's pages are made from this one table. A new option is a variable in
// settings_values.h, a row in option_table.cpp, and the code that asks for it. What has to happen right after a change
// stands in ui/settings/options.cpp.
#pragma once
#include "core/cosmetics.h"
#include "core/settings_keys.h"

// one of several; locked: the hint tells how to earn it
struct Option {
    std::string id, name, hint{};
    bool locked = false;
    std::string picture{};
};
// first: the ids that head the list
std::vector<Option> options_of(CosmeticList, std::initializer_list<std::string_view> first = {});

struct OptionKind {
    // cycle: a short list, a press takes the next one
    enum { toggle, slider, list, cycle, color } is = toggle;
    std::vector<Option> (*options)() = nullptr;   // with English names; those of a slider name its steps
    // unit: what screens show for a stored 1
    struct {
        int low = 0, high = 0, step = 0;
        const char* words = "%d";
        double unit = 1;
    } range{};
};
struct GfxTiers {   // the option's value in each preset of the graphics quality; all 0: the presets leave it alone
    int high = 0, medium = 0, low = 0;
    explicit operator bool() const { return high || medium || low; }
};
struct OptionRow {
    std::string_view group, key;   // group: its page of the settings; empty: it is set elsewhere
    SettingsKey variable;
    const char *label, *hint = "";
    OptionKind kind{};
    GfxTiers tiers{};
    bool (*there)() = nullptr;         // whether this device has the option now; null: always
    const char* section = nullptr;     // title of the section that begins with this row
    std::string (*told)() = nullptr;   // the hint, where it depends on something

    bool shown() const { return !there || there(); }
    std::string help() const;   // the hint in the player's language
};
std::span<const OptionRow> option_rows();            // in the order of the pages
const OptionRow* option_row(std::string_view key);   // null: there is none

constexpr const char* CUSTOM_COLOR = "@custom";   // id of the choice "any other colour"
