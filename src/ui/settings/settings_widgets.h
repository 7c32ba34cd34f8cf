// What the settings screens share below their rows: the graphics presets, and pickers of cosmetics with a live preview.
#pragma once
#include "core/cosmetics.h"
#include "ui/kit/popups.h"

// ---- Graphics presets: "high", "medium" and "low" fix 19 settings; anything else is "custom". ----

std::string detect_gfx_quality();
void apply_gfx_preset(std::string_view tier);
void gfx_refresh_quality();                        // after one of the 19 was changed
void gfx_preset_upgrade();                         // at the start: settings that came later get their tier's value
extern Signal<> gfx_changed;                       // by any of these

// ---- Cosmetics ----

struct Option { std::string id, name, hint{}; bool locked = false; std::string picture{}; };   // locked: the hint tells how to earn it
std::vector<Option> options_of(CosmeticList, std::initializer_list<std::string_view> first = {});   // first: those come first
struct CosmeticPicker {
    Text label;
    std::vector<Option> options;
    std::string current;                           // not among them: the first one shows
    std::function<void(const std::string& id)> set;   // the settings are saved after it
    std::string preview{};                         // key for cos_preview(); empty: no "ⓘ"
    Text help{};
};
Choice& cos_picker(Control& to, Popups&, CosmeticPicker);

// One choice of an option, live: "cos_block", "cos_banner", "theme" ... False: that option has no preview.
bool cos_preview(Control& to, const std::string& key, const std::string& choice);

// "ⓘ" that opens an explanation, with what `preview` adds to it.
Button& info_button(Control& to, Popups&, Text heading, Text body, Popups::Fill preview = {});
