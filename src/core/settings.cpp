#include "core/settings.h"
#include "base/encoding.h"
#include "base/log.h"
#include "base/random.h"
#include "base/text.h"
#include "core/device.h"
#include "core/i18n.h"
#include "core/settings_keys.h"
#include "core/web_lite.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "platform/system/window.h"

namespace {

std::string system_language() {
    const std::string language = lower(locale()).substr(0, 2);
    const auto& known = LanguageStore::LANGS;
    return std::any_of(std::begin(known), std::end(known), [&](auto& one) { return one.code == language; }) ? language : "en";
}

// What a value is when the file lacks it, where that depends on the device.
void set_device_defaults(SettingsValues& values) {
    const bool web_phone = SettingsStore::web_phone(), deck = SettingsStore::is_steam_deck(), big = Device::mobile() || deck;
    values.bot_difficulty = values.bot_speed = Device::mobile() ? 2 : 3;
    values.touch_split = web_phone;
    values.hide_game_chat = web_phone || deck;
    values.language = system_language();
    values.chat_font_size = web_phone ? 24 : big ? 20 : 16;
    values.list_font_size = big ? 20 : 16;
}

std::string key_in_file(const SettingsKey& key) {
    return key.variable == "hide_game_chat" && SettingsStore::web_phone() ? "hide_game_chat_web" : key.key;
}

Map merged(Map defaults, const Map& stored) {
    for (const auto& [key, value] : stored) defaults.set(key, value);
    return defaults;
}

// What older versions kept elsewhere, and what is done once for a file. These keys leave the file with the next save.
void move_old_values(SettingsValues& values, const Value& file) {
    const Value &conn = file["conn"], &cosmetics = file["cosmetics"], &video = file["video"], &game = file["game"];

    if (conn["nick_chosen"].is_null()) values.nick_chosen = !trim(values.nick).empty() && values.nick != "Player";
    if (cosmetics["name_style"].text().empty()) values.cos_name_style = cosmetics["name_shimmer"].flag() ? "shimmer" : "none";
    if (video["cutout_fill"].is_null()) values.cutout_fill = video["web_cutout"].flag(values.cutout_fill);

    if (video["touch_scheme"].integer(-1) < 0) values.touch_scheme = values.touch_show_buttons ? 2 : 0;
    values.touch_scheme = std::clamp(values.touch_scheme, 0, 3);
    values.touch_show_buttons = values.touch_scheme == 2;

    if (!values.mm_defaults_reset) {
        values.mm_defaults_reset = values.multimesh_keep_skins = true;
        values.multimesh_field = false;
    }
    if (SettingsStore::web_phone() && !values.web_phone_defaults_moved) {
        values.web_phone_defaults_moved = values.touch_split = true;
        if (values.chat_font_size == 20) values.chat_font_size = 24;
    }
    const List& marathon = game["marathon_scores"].list();
    if (!values.mode_scores.has("marathon") && !marathon.empty()) values.mode_scores.set("marathon", marathon);
}

}

SettingsStore::SettingsStore() {
    _load();
    refresh_input_map();
    pads.changed.connect(this, &SettingsStore::refresh_input_map);
}

SettingsStore::~SettingsStore() { _write(); }

void SettingsStore::_load() {
    const Value file = load_json(PATH);
    set_device_defaults(*this);
    for (const SettingsKey& key : SETTINGS_KEYS)
        if (const Value* stored = file[key.section].map().find(key_in_file(key))) key.set(*this, *stored);
    move_old_values(*this, file);

    if (channel_browser_view != "list") channel_browser_view = "cards";
    if (WebLite::on()) shell_ui = true;
    const SettingsValues defaults;
    playtime = merged(defaults.playtime, playtime);
    fight_train = merged(defaults.fight_train, fight_train);
    _move_old_passwords(file["auth"]["nick_creds"].map());
}

void SettingsStore::save_settings() {
    _unsaved = true;
    _write_soon.ask();
}

void SettingsStore::_write() {
    if (!_unsaved) return;
    _unsaved = false;
    Map file, section;
    for (const SettingsKey& key : SETTINGS_KEYS) {
        section.set(key_in_file(key), key.get(*this));
        if (&key != &SETTINGS_KEYS.back() && (&key + 1)->section == key.section) continue;
        file.set(key.section, std::exchange(section, {}));
    }
    if (!save_json(PATH, file)) log_warning("The settings could not be saved");
}

std::string SettingsStore::get_install_id() {
    if (install_id.empty()) {
        install_id = to_hex(random_bytes(16));
        save_settings();
    }
    return install_id;
}

float SettingsStore::ambience_mul() const { return ambience <= 0 ? 0 : ambience == 1 ? 0.55f : 1; }
bool SettingsStore::web_phone() { return Device::web() && Device::mobile(); }
bool SettingsStore::osk_active() const { return !Device::mobile() && (osk_mode == 1 || (osk_mode != 2 && is_steam_deck())); }
void SettingsStore::apply_fullscreen() const { window.set_mode(start_fullscreen ? Window::fullscreen : Window::normal); }

std::string SettingsStore::roll_random_fighter() {
    std::vector<std::string> roster = fighters();
    if (roster.empty()) return preferred_fighter;
    if (roster.size() > 1) std::erase(roster, preferred_fighter);
    preferred_fighter = roster[size_t(Random().range(0, int(roster.size()) - 1))];
    save_settings();
    return preferred_fighter;
}

std::string SettingsStore::costume_for(std::string_view fighter) const {
    const std::string costume = fighter_costumes[lower(fighter)].text();
    return costume_exists(costume) ? costume : "";
}
