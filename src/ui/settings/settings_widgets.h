// What the settings screens share below their rows: pickers of cosmetics with a live preview.
#pragma once
#include "core/option_table.h"
#include "ui/kit/popups.h"

struct CosmeticPicker {
    Text label;
    std::vector<Option> options;
    std::string current;   // if the list doesn't have it, the first one shows
    std::function<void(const std::string& id)> set;
    std::string preview{};   // key for cos_preview(); empty: no "ⓘ"
    Text help{};
};
Choice& cos_picker(Control& to, Popups&, CosmeticPicker);

// One choice of an option, live: "cos_block", "cos_banner", "theme" ... False: that option has no preview.
bool cos_preview(Control& to, const std::string& key, const std::string& choice);
bool has_preview(std::string_view key);

// "ⓘ" that opens an explanation, with what `preview` adds to it.
Button& info_button(Control& to, Popups&, Text heading, Text body, Popups::Fill preview = {});

// A check by hand: `ask` begins it, `told` says how it goes on, and `get` takes what was found.
void follow_update(class MainScreen&, Button& ask, Label& told, Button& get);
