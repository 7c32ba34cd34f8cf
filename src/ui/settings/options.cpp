#include "core/themes.h"
#include "ui/settings/option_table.h"
#include "base/log.h"
#include "core/audio.h"
#include "core/device.h"
#include "core/i18n.h"
#include "core/os_notify.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/window.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/flourishes.h"
#include "ui/kit/scenes/backdrop.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/motd.h"
#include "ui/play/game_view.h"

// ---- What follows from a change ----

namespace {
using Then = void (*)(MainScreen&);
constexpr Then QUALITY = [](MainScreen&) { gfx_refresh_quality(); };   // one of those that the presets fix
constexpr Then REBUILD = [](MainScreen& main) { main.screens->rebuild(); };
constexpr Then CHAT = [](MainScreen& main) { main.chat->replay(); };
constexpr Then FLAIR = [](MainScreen&) { Net->send_flair_tags(true); };   // the others see it at once
}

using S = Options;
const S::Entry S::TABLE[] = {
    {.key = "theme", .set = &S::_set_theme},
    {.key = "language", .set = &S::_set_language},
    {"ambience_level", "ambience", QUALITY, 0, 2},
    {.key = "backdrop_hue", .then = [](MainScreen& main) { main.backdrop->apply_hue(); }, .low = -30, .high = 30, .slides = true},

    // Game feel
    {"effects", "effects_enabled", QUALITY},
    {.key = "fx_ghost"}, {.key = "fx_piece_glow"}, {.key = "mono_garbage"},
    {"fx_hard_drop", {}, QUALITY}, {"fx_settle", {}, QUALITY}, {"fx_spawn", {}, QUALITY}, {"fx_grid_glow", {}, QUALITY}, {"fx_jelly", {}, QUALITY},
    {"fx_hold_idle", {}, QUALITY}, {"fx_odometer", {}, QUALITY}, {"fx_combo", {}, QUALITY}, {"fx_cascade", {}, QUALITY}, {"fx_level", {}, QUALITY},
    {"fx_opp_hit", {}, QUALITY}, {"special_glow", {}, QUALITY}, {"field_lite", {}, QUALITY},
    {.key = "gamefeel_reset", .resets = true, .set = &S::_reset_game_feel},

    // Controls
    {.key = "das_ms", .slides = true}, {.key = "arr_ms", .slides = true}, {.key = "soft_drop_ms", .slides = true},
    {"touch_scheme", {}, [](MainScreen&) { Settings->touch_show_buttons = Settings->touch_scheme == 2; }, 0, 3},
    {.key = "touch_split"}, {.key = "touch_creep_guard"}, {.key = "haptics"},
    {.key = "touch_deadzone_pct", .variable = "touch_move_deadzone", .low = 0.5, .high = 1.3, .unit = 100, .slides = true},
    {"pad_ignores_arrows", {}, [](MainScreen&) { Settings->refresh_input_map(); }},
    {"osk_mode", {}, nullptr, 0, 2},

    // The game
    {.key = "solo_rotation"}, {.key = "next_in_well"}, {.key = "record_replays"},
    {.key = "special_targeting", .set = &S::_set_targeting},
    {"next_preview_size", {}, nullptr, 0, 2},
    {.key = "bot_difficulty", .low = 1, .high = 5, .slides = true}, {.key = "bot_speed", .low = 1, .high = 5, .slides = true},
    {"cpu_level", "vs_bot_diff", [](MainScreen&) { Net->send_vs_bot_diff(Settings->vs_bot_diff); }, 1, 5},
    {.key = "preferred_arena", .set = &S::_set_arena},
    {.key = "fighter_costume", .variable = "fighter_costumes", .set = &S::_set_costume},

    // Sound
    {"music_pct", "music_volume", [](MainScreen&) { Audio->set_music_volume(Settings->music_volume); }, 0, 1, 100, true},
    {.key = "sfx_pct", .variable = "sfx_volume", .low = 0, .high = 1, .unit = 100, .slides = true},
    {.key = "music_theme", .set = &S::_set_music_theme},
    {"ui_sounds", {}, [](MainScreen&) { if (Settings->ui_sounds) Audio->play_ui("toggle_on"); }},
    {"announcer", {}, [](MainScreen&) { if (Settings->announcer) Audio->announce("ann_go"); }},

    // Picture
    {.key = "gfx_quality", .variable = "graphics_quality", .set = &S::_set_quality},
    {"bg_effects", {}, QUALITY}, {"smooth_fall", {}, QUALITY}, {"smooth_slide", {}, QUALITY}, {"screen_shake", {}, QUALITY},
    {"crt_effect", {}, [](MainScreen& main) { main.backdrop->apply_crt(); }},
    {"vsync", {}, [](MainScreen& main) { main.display->apply_vsync(); }},
    {.key = "fps_cap_idx", .variable = "fps_cap", .set = &S::_set_fps_cap},
    {"multimesh", "multimesh_field"}, {.key = "multimesh_keep_skins"}, {.key = "show_fps"},
    {.key = "renderer", .set = &S::_set_renderer},
    {.key = "fullscreen", .variable = "start_fullscreen", .set = &S::_set_fullscreen},
    {"cutout_fill", {}, [](MainScreen&) { Device::apply_cutout(); }},
    {.key = "ghost_color", .variable = "cos_ghost_color", .slides = true}, {.key = "garbage_color", .variable = "mono_garbage_color", .slides = true},
    {"ui_size", {}, nullptr, 0, 200}, {"ui_size_touch", {}, nullptr, 100, 150}, {"rail_slim", "shell_rail_slim"},

    // Chat
    {"modern_chat", {}, CHAT}, {"chat_avatar_style", {}, CHAT},
    {"list_font_size", {}, REBUILD, 12, 32}, {"chat_font", "chat_font_size", REBUILD, 12, 32},
    {"motd_mode", {}, [](MainScreen& main) { main.motd->apply_mode(); }},
    {"chat_sounds", {}, [](MainScreen&) { if (Settings->chat_sounds) Audio->play_chat_ping("mention"); }},
    {.key = "auto_away"}, {.key = "hide_game_chat"}, {.key = "flash_taskbar"},
    {.key = "partyline_style", .set = &S::_set_partyline_style},
    {"os_notify", {}, [](MainScreen&) { if (Settings->os_notify) OsNotify::on_enabled(); }},

    // System
    {.key = "auto_reconnect"}, {.key = "start_in_lobby"}, {"discord_rpc", "discord_rich_presence"},
    {.key = "start_screen", .variable = "shell_ui", .set = &S::_set_start_screen},

    // Looks
    {.key = "cos_block"}, {.key = "cos_frame"}, {.key = "cos_clear_fx"}, {.key = "cos_arc"}, {.key = "cos_emblem"}, {.key = "cos_eq_style"},
    {.key = "cos_drop_style"}, {.key = "cos_lock_style"}, {.key = "cos_ghost_style"}, {.key = "cos_spawn_style"}, {.key = "cos_death_field"},
    {.key = "cos_win_flourish"},
    {"cos_name_style", {}, [](MainScreen&) { Net->send_flair_tags(); }},
    {.key = "cos_avatar", .then = [](MainScreen& main) { FLAIR(main), CHAT(main); }, .only = CosmeticStore::AVATARS},
    {.key = "cos_banner", .then = FLAIR, .only = CosmeticStore::BANNERS}, {.key = "cos_garbage", .then = FLAIR, .only = CosmeticStore::GARBAGE_STYLES},
    {.key = "cos_well", .then = FLAIR, .only = CosmeticStore::WELL_STYLES}, {.key = "cos_finisher", .then = FLAIR, .only = CosmeticStore::FINISHERS},
    {.key = "cos_entrance", .then = FLAIR, .only = CosmeticStore::ENTRANCES}, {.key = "cos_sting", .then = FLAIR, .only = CosmeticStore::STINGS},

    // Lists, people, resets
    {.key = "starred_rooms", .set = &S::_set_starred},
    {.key = "unmute", .variable = "muted_nicks", .set = &S::_unmute},
    {.key = "qc_reset", .resets = true, .set = &S::_reset_emotes},
    {.key = "group_reset", .resets = true, .set = &S::_reset_group},
};
const S::Entry* S::_find(std::string_view key) {
    const auto found = std::find_if(std::begin(TABLE), std::end(TABLE), [&](const Entry& entry) { return entry.key == key; });
    return found == std::end(TABLE) ? nullptr : found;
}
std::span<const S::Entry> S::_table() { return TABLE; }

static constexpr std::string_view SLOT = "qc_slot_";

// ---- Setting and reading ----

void Options::follow(Owner& owner, std::string_view key, std::function<void(const Value&)> show) {
    const auto refresh = [this, key = std::string(key), show = std::move(show)] { show(value(key)); };
    refresh();
    changed.connect(&owner, refresh);
}

Options::Options(MainScreen& main) : _main(main) {
    gfx_changed.connect(this, [this] {
        _main.backdrop->apply_bg_effects();
        _main.backdrop->apply_crt();
        _round_soon.ask();
        changed.emit();
    });
    main.display->fullscreen_changed.connect(this, [this] { changed.emit(); });
}

void Options::set(const std::string& key, const Value& value) {
    const Entry* const entry = _find(key);
    if (key.starts_with(SLOT)) _set_emote(key.substr(SLOT.size()), value);
    else if (!entry) return log_warning("There is no option %s", key);
    else if (entry->set) (this->*entry->set)(value);
    else _store(*entry, value);
    if (entry && entry->slides) Settings->save_settings_soon();
    else Settings->save_settings();
    _round_soon.ask();
    changed.emit();
}
void Options::_store(const Entry& entry, const Value& value) {
    if (!entry.only.empty() && position_of(entry.only, value.text()) < 0) return;
    const bool limited = entry.low != entry.high;
    Settings->set_value(entry.stored(), limited ? Value(std::clamp(value.real() / entry.unit, entry.low, entry.high)) : value);
    if (entry.then) entry.then(_main);
}

Value Options::value(std::string_view key) const {
    if (key.starts_with(SLOT)) return qc_slots().at(size_t(whole_number(key.substr(SLOT.size())).value_or(0)));
    const Entry* const entry = _find(key);
    if (!entry || entry->resets) return {};
    return key == "gfx_quality" ? Value(detect_gfx_quality()) : _for_page(*entry, Settings->value(entry->stored()));
}
Value Options::_for_page(const Entry& entry, const Value& stored) {
    if (entry.key == "start_screen") return stored.flag() ? "shell" : "classic";
    if (entry.key == "fps_cap_idx") {
        const auto& caps = DisplaySettings::FPS_CAP_VALUES;
        const auto at = std::find(std::begin(caps), std::end(caps), stored.integer());
        return at == std::end(caps) ? 0 : int(at - caps);
    }
    return entry.unit == 1 ? stored : Value(std::lround(stored.real() * entry.unit));
}

// The screen of a round may wait behind the settings: it is measured and drawn anew when it shows.
void Options::_refresh_round() {
    if (Control* const screen = _main.game_view->panel())
        screen->walk([](Control& part) {
            part.queue_layout();
            part.redraw();
            return true;
        });
}

// ---- Looks and languages ----

void Options::_set_theme(const Value& value) {
    const std::string name = value.text();
    if (name != "Random" && (!find_theme(name) || Palette->theme_locked(name))) return;
    Settings->theme = name;
    Palette->apply_theme(name);                    // the screens follow by themselves
    theme_wipe(_main);
}
void Options::_set_language(const Value& value) {
    I18n->set_language(value.text());
    _main.screens->rebuild();
}
void Options::_set_partyline_style(const Value& value) {
    const int style = std::clamp(value.integer(), 0, 4);
    if (std::exchange(Settings->partyline_style, style) != style) _main.screens->rebuild();
}
void Options::_set_music_theme(const Value& value) {
    const std::string name = value.text();
    Settings->music_theme = find_theme(name) && !Palette->theme_locked(name) ? name : "";
    Audio->refresh_music();
}

// ---- The window ----

void Options::_set_fullscreen(const Value& value) { _main.display->set_fullscreen(value.flag()); }
void Options::_set_quality(const Value& value) { apply_gfx_preset(value.text()); }
void Options::_set_fps_cap(const Value& value) {
    const auto& caps = DisplaySettings::FPS_CAP_VALUES;
    Settings->fps_cap = caps[std::clamp(value.integer(), 0, int(std::size(caps)) - 1)];
    _main.display->apply_fps_cap();
}
void Options::_set_renderer(const Value& value) { Settings->renderer = value.text() == "gl" ? "gl" : "auto"; }
std::string Options::renderer_note() const {
    const Map facts = graphics_facts();
    const bool compatible = facts["compatible"].flag(), wanted = Settings->renderer == "gl";
    const auto name = [](bool es) { return es ? "OpenGL ES 3.0" : "OpenGL 3.3"; };
    const std::string runs = tr("Currently running: %s.", name(compatible) + (facts.has("adapter") ? "  ·  " + facts["adapter"].text() : ""));
    return wanted == window.compatible ? runs : runs + "\n" + tr("Restart Zelvarin to switch to %s.", name(wanted));
}

// ---- The game ----

void Options::_set_targeting(const Value& value) { Settings->special_targeting = value.integer() == 1; }
void Options::_set_start_screen(const Value& value) { Settings->shell_ui = value.text() != "classic"; }
void Options::_set_arena(const Value& value) {
    Settings->preferred_arena = lower(value.text());
    Net->send_vs_arena(Settings->preferred_arena);
}
void Options::_set_costume(const Value& value) {
    if (value.list().size() < 2) return;
    const std::string fighter = lower(value.list()[0].text()), costume = value.list()[1].text();
    if (costume.empty()) Settings->fighter_costumes.erase(fighter);
    else Settings->fighter_costumes.set(fighter, costume);
    const auto chosen = Net->vs_chars.find(Net->our_slot);
    if (Net->versus_mode && chosen != Net->vs_chars.end() && chosen->second == fighter) Net->send_vs_costume(costume);
}

// ---- Lists and people ----

void Options::_set_starred(const Value& value) {
    std::vector<std::string> rooms;
    for (const Value& room : value.list()) {
        const std::string name = room_key(room.text());
        if (!name.empty() && std::find(rooms.begin(), rooms.end(), name) == rooms.end()) rooms.push_back(name);
    }
    Settings->starred_rooms = rooms;
}
void Options::_unmute(const Value& nick) {
    if (_main.chat->is_muted(nick.text())) _main.chat->set_muted(nick.text(), false);
}
void Options::_set_emote(const std::string& slot, const Value& emote) {
    auto slots = qc_slots();
    const auto at = whole_number(slot);
    if (!at || *at < 0 || *at >= int64_t(slots.size())) return;
    slots[size_t(*at)] = emote.text();
    Settings->qc_slots = slots;
}
void Options::_reset_emotes(const Value&) { Settings->qc_slots.clear(); }

// ---- Resets ----

void Options::_reset_game_feel(const Value&) {
    constexpr std::string_view GAME_FEEL_KEYS[] = {"effects_enabled", "fx_ghost", "fx_hard_drop", "fx_settle", "fx_spawn", "fx_piece_glow", "fx_grid_glow",
        "fx_jelly", "fx_hold_idle", "fx_odometer", "fx_combo", "fx_cascade", "fx_level", "fx_opp_hit", "special_glow", "mono_garbage", "field_lite"};
    for (const std::string_view variable : GAME_FEEL_KEYS) Settings->set_value(variable, SettingsStore::default_value(variable));
    gfx_refresh_quality();
}
void Options::_reset_group(const Value& group) {
    for (const auto& [key, value] : group_defaults(group.text())) set(key, value);
}
Options::Defaults Options::group_defaults(std::string_view group) {
    struct Group { std::string_view name; std::vector<std::string_view> keys; };
    static const Group GROUPS[] = {                // the theme last: it rebuilds the screens
        {"appearance", {"backdrop_hue", "ambience_level", "cos_block", "cos_frame", "cos_clear_fx", "theme"}},
        {"controls", {"das_ms", "arr_ms", "soft_drop_ms", "touch_scheme", "touch_split", "touch_deadzone_pct", "touch_creep_guard", "haptics", "pad_ignores_arrows"}},
        {"gameplay", {"solo_rotation", "special_targeting", "next_preview_size", "next_in_well", "bot_difficulty", "bot_speed", "record_replays", "osk_mode"}},
        {"audio", {"music_pct", "music_theme", "sfx_pct", "ui_sounds", "announcer"}},
        {"graphics", {"bg_effects", "crt_effect", "smooth_fall", "smooth_slide", "screen_shake", "show_fps", "ghost_color", "garbage_color", "vsync",
            "fps_cap_idx", "multimesh", "multimesh_keep_skins", "ui_size", "ui_size_touch", "rail_slim"}},
        {"chat", {"modern_chat", "list_font_size", "chat_font", "motd_mode", "chat_sounds", "auto_away", "hide_game_chat", "partyline_style",
            "chat_avatar_style", "flash_taskbar", "os_notify"}},
        {"system", {"auto_reconnect", "start_in_lobby", "discord_rpc", "start_screen"}},
    };
    const bool big = Device::mobile() || SettingsStore::is_steam_deck(), phone_page = SettingsStore::web_phone();
    Defaults defaults;
    for (const Group& one : GROUPS)
        for (const std::string_view key : one.name == group ? one.keys : std::vector<std::string_view>()) {
            const Entry& entry = *_find(key);
            Value value = _for_page(entry, SettingsStore::default_value(entry.stored()));
            if (key == "touch_split") value = phone_page;
            if (big && (key == "list_font_size" || key == "chat_font")) value = phone_page ? 24 : 20;
            defaults.emplace_back(key, value);
        }
    return defaults;
}
