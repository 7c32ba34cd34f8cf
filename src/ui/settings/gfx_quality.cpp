#include "ui/settings/gfx_quality.h"
#include "core/option_table.h"
#include "core/settings.h"

Signal<> gfx_changed;

namespace {
struct Tier {
    std::string_view name;
    int GfxTiers::* value;
};
constexpr Tier TIERS[] = {{"high", &GfxTiers::high}, {"medium", &GfxTiers::medium}, {"low", &GfxTiers::low}};

const Tier* find_tier(std::string_view name) {
    const auto tier = std::find_if(std::begin(TIERS), std::end(TIERS), [&](const Tier& t) { return t.name == name; });
    return tier == std::end(TIERS) ? nullptr : tier;
}
const std::vector<const OptionRow*>& fixed_rows() {
    static const auto ROWS = [] {
        std::vector<const OptionRow*> rows;
        for (const OptionRow& row : option_rows())
            if (row.tiers) rows.push_back(&row);
        return rows;
    }();
    return ROWS;
}
void store_quality(std::string_view quality) {
    Settings->graphics_quality = quality;
    if (find_tier(quality)) {
        Settings->graphics_preset_keys.clear();
        for (const OptionRow* row : fixed_rows()) Settings->graphics_preset_keys.emplace_back(row->variable.variable);
    }
    Settings->save_settings();
}
}

std::string detect_gfx_quality() {
    for (const Tier& tier : TIERS)
        if (std::all_of(fixed_rows().begin(), fixed_rows().end(),
                [&](const OptionRow* row) { return row->variable.get(*Settings).integer() == row->tiers.*tier.value; }))
            return std::string(tier.name);
    return "custom";
}
void apply_gfx_preset(std::string_view name) {
    const Tier* const tier = find_tier(name);
    if (!tier) return;
    for (const OptionRow* row : fixed_rows()) row->variable.set(*Settings, row->tiers.*tier->value);
    store_quality(name);
    gfx_changed.emit();
}
void gfx_refresh_quality() {
    if (const std::string quality = detect_gfx_quality(); quality != Settings->graphics_quality) store_quality(quality);
    gfx_changed.emit();
}
void gfx_preset_upgrade() {
    const Tier* const tier = find_tier(Settings->graphics_quality);
    if (!tier) {
        if (const std::string quality = detect_gfx_quality(); Settings->graphics_quality.empty() && find_tier(quality))
            store_quality(quality);
        return;
    }
    const auto& known = Settings->graphics_preset_keys;
    bool fresh = false;
    for (const OptionRow* row : fixed_rows())
        if (std::find(known.begin(), known.end(), row->variable.variable) == known.end()) {
            row->variable.set(*Settings, row->tiers.*tier->value);
            fresh = true;
        }
    if (fresh || known.size() != fixed_rows().size()) store_quality(tier->name);
}
