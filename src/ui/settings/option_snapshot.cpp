#include "core/device.h"
#include "core/i18n.h"
#include "core/os_notify.h"
#include "core/palette.h"
#include "core/settings.h"
#include "platform/system/window.h"
#include "ui/settings/option_table.h"

// What pages read under another name than they set, as it is stored: "music" is a fraction, "fps_cap" the cap itself.
static std::string_view name_to_read(std::string_view key) {
    constexpr std::pair<std::string_view, std::string_view> NAMES[] = {
        {"theme", "theme_setting"}, {"music_pct", "music"}, {"sfx_pct", "sfx"}, {"touch_deadzone_pct", "touch_deadzone"}, {"fps_cap_idx", "fps_cap"},
        {"motd_mode", "motd"}, {"start_screen", "shell_ui"}, {"renderer", "renderer_setting"}, {"unmute", "muted"}, {"fighter_costume", "fighter_costumes"},
        {"cos_block", "block_skin_id"}, {"cos_frame", "field_frame_id"}, {"cos_clear_fx", "clear_fx_id"}, {"cos_arc", "arc_id"}, {"cos_emblem", "emblem_id"},
        {"cos_avatar", "avatar_id"}, {"cos_name_style", "name_style_id"}, {"cos_eq_style", "eq_style_id"}, {"cos_banner", "banner_id"},
        {"cos_garbage", "garbage_style_id"}, {"cos_well", "well_style_id"}, {"cos_finisher", "finisher_id"}, {"cos_entrance", "entrance_id"},
        {"cos_sting", "sting_id"}, {"cos_drop_style", "drop_style_id"}, {"cos_lock_style", "lock_style_id"}, {"cos_ghost_style", "ghost_style_id"},
        {"cos_spawn_style", "spawn_style_id"}, {"cos_death_field", "death_field_id"}, {"cos_win_flourish", "win_flourish"},
    };
    for (const auto& [set, read] : NAMES)
        if (set == key) return read;
    return key;
}
static List rows_of(const std::vector<Option>& options) {
    List rows;
    for (const Option& option : options) {
        List row{option.id, option.name, option.hint, option.locked};
        if (!option.picture.empty()) row.push_back(option.picture);
        rows.push_back(std::move(row));
    }
    return rows;
}

Map Options::snapshot() const {
    using C = CosmeticStore;
    Map all;
    for (const Entry& entry : _table())
        if (!entry.resets) all.set(name_to_read(entry.key), Settings->value(entry.stored()));
    all.set("gfx_quality", detect_gfx_quality());
    all.set("block_skin_id", Cosmetics->picked_block_skin());
    all.set("theme", Palette->current_theme);
    all.set("renderer_note", renderer_note());
    const auto slots = qc_slots();
    all.set("qc_slots", List(slots.begin(), slots.end()));

    const std::pair<const char*, std::vector<Option>> lists[] = {
        {"themes", themes()}, {"music_themes", music_themes()}, {"avatars", avatars()}, {"death_fields", death_fields()}, {"qc_catalog", emotes()},
        {"skins", options_of(C::BLOCK_SKINS)}, {"frames", options_of(C::FRAMES)}, {"clear_fxs", options_of(C::CLEAR_FX)}, {"arcs", options_of(C::ARCS)},
        {"emblems", options_of(C::EMBLEMS)}, {"name_styles", options_of(C::NAME_STYLES)}, {"eq_styles", options_of(C::EQ_STYLES)},
        {"banners", options_of(C::BANNERS)}, {"garbage_styles", options_of(C::GARBAGE_STYLES)}, {"well_styles", options_of(C::WELL_STYLES)},
        {"finishers", options_of(C::FINISHERS)}, {"entrances", options_of(C::ENTRANCES)}, {"stings", options_of(C::STINGS)},
        {"drop_styles", options_of(C::DROP_STYLES)}, {"lock_styles", options_of(C::LOCK_STYLES)}, {"ghost_styles", options_of(C::GHOST_STYLES)},
        {"spawn_styles", options_of(C::SPAWN_STYLES)},
    };
    for (const auto& [name, options] : lists) all.set(name, rows_of(options));
    List languages;
    for (const auto& [code, name] : LanguageStore::LANGS) languages.push_back(List{code, name});
    all.set("languages", languages);

    const bool phone = Device::mobile(), deck = SettingsStore::is_steam_deck(), pad = SettingsStore::has_gamepad();
    const Map device = {{"mobile", phone}, {"steam_deck", deck}, {"show_pad", !phone || pad}, {"show_osk", !phone || pad}, {"show_renderer", !phone && !Device::web()},
        {"show_vsync", !phone && !deck}, {"show_fps_cap", true}, {"show_multimesh", graphics_facts()["compatible"].flag()}, {"os_notify_ok", OsNotify::supported()}};
    for (const auto& [name, value] : device) all.set(name, value);
    return all;
}
