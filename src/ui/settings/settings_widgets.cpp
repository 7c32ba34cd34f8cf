#include "ui/settings/settings_widgets.h"
#include "core/palette.h"
#include "core/settings.h"

// ---- Graphics presets ----

Signal<> gfx_changed;

namespace {
struct GfxSetting { std::string_view key; int high, medium, low; };
constexpr GfxSetting GFX_PRESETS[] = {
    {"effects_enabled", 1, 1, 0}, {"bg_effects", 1, 1, 0}, {"ambience", 2, 1, 0}, {"smooth_fall", 1, 1, 0}, {"smooth_slide", 1, 1, 0},
    {"screen_shake", 1, 0, 0}, {"fx_hard_drop", 1, 1, 0}, {"fx_settle", 1, 1, 0}, {"fx_spawn", 1, 0, 0}, {"fx_grid_glow", 1, 0, 0},
    {"fx_jelly", 1, 0, 0}, {"fx_hold_idle", 1, 0, 0}, {"fx_odometer", 1, 1, 0}, {"fx_combo", 1, 1, 0}, {"fx_cascade", 1, 1, 0},
    {"fx_level", 1, 1, 0}, {"fx_opp_hit", 1, 1, 0}, {"special_glow", 1, 1, 0}, {"field_lite", 0, 0, 1},
};
struct Tier { std::string_view name; int GfxSetting::* value; };
constexpr Tier TIERS[] = {{"high", &GfxSetting::high}, {"medium", &GfxSetting::medium}, {"low", &GfxSetting::low}};   // any other: "custom"

const Tier* find_tier(std::string_view name) {
    const auto tier = std::find_if(std::begin(TIERS), std::end(TIERS), [&](const Tier& t) { return t.name == name; });
    return tier == std::end(TIERS) ? nullptr : tier;
}
void store(const GfxSetting& setting, int value) {
    if (setting.key == "ambience") Settings->set_value(setting.key, value);
    else Settings->set_value(setting.key, value != 0);
}
std::vector<std::string> preset_keys() {
    std::vector<std::string> keys;
    for (const GfxSetting& setting : GFX_PRESETS) keys.emplace_back(setting.key);
    return keys;
}
void store_quality(std::string_view quality) {
    Settings->graphics_quality = quality;
    if (find_tier(quality)) Settings->graphics_preset_keys = preset_keys();
    Settings->save_settings();
}
}

std::string detect_gfx_quality() {
    for (const Tier& tier : TIERS)
        if (std::all_of(std::begin(GFX_PRESETS), std::end(GFX_PRESETS), [&](const GfxSetting& s) { return Settings->value(s.key).integer() == s.*tier.value; }))
            return std::string(tier.name);
    return "custom";
}
void apply_gfx_preset(std::string_view name) {
    const Tier* const tier = find_tier(name);
    if (!tier) return;
    for (const GfxSetting& setting : GFX_PRESETS) store(setting, setting.*tier->value);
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
        if (const std::string quality = detect_gfx_quality(); Settings->graphics_quality.empty() && find_tier(quality)) store_quality(quality);
        return;
    }
    const auto& known = Settings->graphics_preset_keys;
    bool fresh = false;
    for (const GfxSetting& setting : GFX_PRESETS)
        if (std::find(known.begin(), known.end(), setting.key) == known.end()) {
            store(setting, setting.*tier->value);
            fresh = true;
        }
    if (fresh || known.size() != std::size(GFX_PRESETS)) store_quality(std::string(tier->name));
}

// ---- Cosmetics ----

std::vector<Option> options_of(CosmeticList list, std::initializer_list<std::string_view> first) {
    std::vector<Option> options;
    const auto leads = [&](const Cosmetic& c) { return std::find(first.begin(), first.end(), c.id) != first.end(); };
    for (const bool leading : {true, false})
        for (const Cosmetic& cosmetic : list)
            if (leads(cosmetic) == leading) options.push_back({std::string(cosmetic.id), std::string(cosmetic.name)});
    for (const Cosmetic& earned : CosmeticStore::EARNED_HINTS)
        for (Option& option : options)
            if (list.data() == CosmeticStore::BLOCK_SKINS && option.id == earned.id && !Cosmetics->skin_earned(option.id)) {
                option.hint = earned.name;
                option.locked = true;
            }
    return options;
}
static int place_of(const std::vector<Option>& options, const std::string& id) {
    const auto found = std::find_if(options.begin(), options.end(), [&](const Option& o) { return o.id == id; });
    return found == options.end() ? 0 : int(found - options.begin());
}

// The options one by one, each applied at once and shown live.
static Popups::Fill stepper(Choice& list, const CosmeticPicker& picker) {
    return [&list, picker](Control& to) {
        auto& line = to.add<Row>(8);
        const auto arrow = [&line](const char* sign) -> Button& {
            auto& button = neon_button(line, std::string(sign), Palette->NEON_MAGENTA);
            button.set_min_size({44, 40});
            return button;
        };
        auto& back = arrow("◄");
        auto& name = line.add<Label>(Text(), Ink{.size = 18});
        name.expand();
        name.set_align(Align::center);
        auto& on = arrow("►");
        auto& frame = preview_frame(to).add();
        frame.place(Align::center, Align::center);
        const auto show = [&name, &frame, picker](int at) {
            name.set_text(tr(picker.options[size_t(at)].name));
            frame.clear();
            cos_preview(frame, picker.preview, picker.options[size_t(at)].id);
        };
        show(std::max(0, list.picked()));
        const auto step = [&list = list, show, picker](int by) {
            const int n = int(picker.options.size()), at = (std::max(0, list.picked()) + by + n) % n;
            list.set_picked(at);
            picker.set(picker.options[size_t(at)].id);
            Settings->save_settings();
            show(at);
        };
        back.pressed.connect(&frame, [step] { step(-1); });
        on.pressed.connect(&frame, [step] { step(1); });
    };
}
Choice& cos_picker(Control& to, Popups& popups, CosmeticPicker picker) {
    add_wrapped(to, picker.label, label_ink());
    std::vector<Item> items;
    for (const Option& option : picker.options) {
        Item item{.text = tr(option.name) + (option.locked ? "  ·  " + tr(option.hint) : "")};
        if (!option.picture.empty()) {
            item.icon = load_soon(option.picture);
            item.icon_width = phone_or(30, 24);
        }
        items.push_back(std::move(item));
    }
    auto& row = to.add<Row>(8);
    auto& list = row.add<Choice>(std::move(items));
    list.expand();
    list.set_min_size({0, phone_or(48, 0)});
    list.set_picked(place_of(picker.options, picker.current));
    list.chosen.connect(&list, [picker](int at) {
        picker.set(picker.options[size_t(at)].id);
        Settings->save_settings();
    });
    if (!picker.preview.empty() && !picker.options.empty()) info_button(row, popups, picker.label, picker.help, stepper(list, picker));
    return list;
}
Button& info_button(Control& to, Popups& popups, Text heading, Text body, Popups::Fill preview) {
    auto& button = flat_button(to, std::string("ⓘ"), Palette->NEON_CYAN, phone_or(22, 17), body);
    button.set_min_size({30, 30});
    button.set_focus_mode(Focus::all);
    button.pressed.connect(&button, [&popups, heading, body, preview] { popups.show_info_popup(heading, body, preview); });
    return button;
}
