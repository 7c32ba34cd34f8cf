// Rows of settings, each with its caption: what the player changes is stored at once. Pickers of cosmetics, with a live
// preview behind "ⓘ", and the graphics presets.
#pragma once
#include "core/cosmetics.h"
#include "ui/frame/popups.h"

// Check box and drop-down of one setting, by its name in Settings. The drop-down's items stand for 0, 1, 2 ...
CheckBox& fx_toggle(Control& to, Text, std::string variable);
Choice& setting_choice(Control& to, Text label, const std::vector<std::string>& items, std::string variable);

// ---- Graphics presets: "high", "medium" and "low" fix 19 settings; anything else is "custom". ----

std::string detect_gfx_quality();
void apply_gfx_preset(std::string_view tier);
void gfx_refresh_quality();                        // after one of the 19 was changed other than by the rows above
void gfx_preset_upgrade();                         // at the start: settings that came later get their tier's value
Choice& gfx_quality_choice(Control& to);
extern Signal<> gfx_changed;                       // by any of these: rows, background and post effect follow it

// ---- Cosmetics ----

struct Option { std::string id, name; };
std::vector<Option> options_of(CosmeticList, std::initializer_list<std::string_view> first = {});   // first: those come first
struct CosmeticPicker {
    Text label;
    std::vector<Option> options;
    std::string current;                           // not among them: the first one shows
    std::function<void(const std::string& id)> set;   // the settings are saved after it
    std::string preview{};                         // category for cos_preview(); empty: no "ⓘ"
    Text help{};
    bool avatars = false;                          // with their pictures
};
Choice& cos_picker(Control& to, Popups&, CosmeticPicker);
Choice& eq_style_picker(Control& to);

// A live preview: "avatar", "attack_arc", "name_style", "emblem", or a category of CosmeticPreview.
void cos_preview(Control& to, const std::string& category, const std::string& option);

// "ⓘ" that opens an explanation, with what `preview` adds to it.
Button& info_button(Control& to, Popups&, Text heading, Text body, Popups::Fill preview = {});
