#include "core/settings.h"
#include "base/encoding.h"
#include "base/format.h"
#include "base/log.h"
#include "base/random.h"
#include "core/device.h"
#include "core/i18n.h"
#include "core/merge.h"
#include "core/nick.h"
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
    return std::any_of(std::begin(known), std::end(known), [&](auto& one) { return one.code == language; }) ? language
                                                                                                            : "en";
}

// Defaults that depend on the device.
void set_device_defaults(SettingsValues& values) {
    const bool web_phone = SettingsStore::web_phone(), deck = SettingsStore::is_steam_deck(),
               big = Device::mobile() || deck;
    values.bot_difficulty = values.bot_speed = Device::mobile() ? 2 : 3;
    values.touch_split = web_phone;
    values.hide_game_chat = web_phone || deck;
    values.language = system_language();
    values.chat_font_size = web_phone ? 24 : big ? 20 : 16;
    values.list_font_size = big ? 20 : 16;
}

std::string key_in_file(const SettingsKey& key) {
    return key.variable == "hide_game_chat" && SettingsStore::web_phone() ? "hide_game_chat_web" : std::string(key.key);
}

Map over(Map defaults, const Map& stored) {
    for (const auto& [key, value] : stored) defaults.set(key, value);
    return defaults;
}

// Reads the file and gives people the keys of this version. Each save does so again, because an older version that runs
// at the same time may write its own keys.
std::optional<Map> read_map(const std::string& text) {
    const auto value = parse_json(text);
    if (!value || !value->is_map()) return {};
    Map file = value->map(), chat = file["chat"].map();
    for (const auto& [key, how] : {std::pair("h2h", Merge::count), {"friend_seen", Merge::best}})
        if (chat.has(key)) chat.set(key, with_new_keys(chat[key].map(), kept_key, how));
    if (file.has("chat")) file.set("chat", chat);
    return file;
}

Merge merge_of(std::string_view key) {   // by its name in the file
    // clang-format off
    static const std::map<std::string_view, Merge> kinds = {
        {"zodiac_cleared", Merge::best}, {"episode_stars", Merge::best}, {"episode_medals", Merge::best}, {"pantheon_best", Merge::best},
        {"best_win_streak", Merge::best}, {"playtime", Merge::count}, {"month_stats", Merge::count}, {"fighter_record", Merge::count},
        {"solo_games", Merge::count}, {"solo_lines_total", Merge::count}, {"pugilox_played", Merge::count}, {"h2h", Merge::count},
        {"death_fields", Merge::all}, {"starred_rooms", Merge::all}, {"mode_scores", Merge::all}, {"solo_achv", Merge::all},
        {"muted_nicks", Merge::all}, {"friend_nicks", Merge::all}};
    // clang-format on
    const auto found = kinds.find(key);
    return found == kinds.end() ? Merge::newest : found->second;
}

Map merged_settings(const Map& before, const Map& mine, const Map& theirs) {
    Map file;   // only keys that this version knows: values that have moved elsewhere go
    for (const auto& [section, values] : mine) {
        Map result;
        for (const auto& [key, value] : values.map())
            result.set(key, merged(merge_of(key), before[section][key], value, theirs[section][key]));
        file.set(section, result);
    }
    return file;
}

// Takes over what older versions kept under other keys, and makes changes that each file needs once. The old keys leave
// the file with the next save.
void move_old_values(SettingsValues& values, const Value& file) {
    const Value &conn = file["conn"], &cosmetics = file["cosmetics"], &video = file["video"], &game = file["game"];

    if (conn["nick_chosen"].is_null()) values.nick_chosen = !trim(values.nick).empty() && values.nick != "Player";
    if (cosmetics["name_style"].text().empty())
        values.cos_name_style = cosmetics["name_shimmer"].flag() ? "shimmer" : "none";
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

SettingsStore::SettingsStore()
    : _file({PATH, read_map, [](const Map& values) { return to_json(values); }, merged_settings}) {
    _load();
    refresh_input_map();
    pads.changed.connect(this, &SettingsStore::refresh_input_map);
    _file.state_changed.connect(this, [this] { problem_changed.emit(); });
    window.focus_changed.connect(this, [this] {   // a phone may end a game that lies behind others
        if (!window.focused()) _save_what_waits();
    });
    window.closing.connect(this, [this] {           // a restarted game reads the file before this one has ended
        _ending = true;                             // others may save after this, and no frame follows
        later(this, [this] { _ending = false; });   // a page that was only left goes on
        _save_what_waits();
    });
}

SettingsStore::~SettingsStore() { _save_what_waits(); }

void SettingsStore::_load() {
    const Value file = _file.load();
    _was_damaged = _file.state() == SharedFile::damaged;
    set_device_defaults(*this);
    for (const SettingsKey& key : SETTINGS_KEYS)
        if (const Value* stored = file[key.section].map().find(key_in_file(key))) key.set(*this, *stored);
    _old_passwords = file["auth"]["nick_creds"].map();
    _file.start_from(_as_file());   // what changes from here on is for the next save
    move_old_values(*this, file);

    if (channel_browser_view != "list") channel_browser_view = "cards";
    if (WebLite::on()) shell_ui = true;
    const SettingsValues defaults;
    playtime = over(defaults.playtime, playtime);
    fight_train = over(defaults.fight_train, fight_train);
    _move_old_passwords();
}

void SettingsStore::save_settings() {
    _unsaved = true;
    if (_ending) _save_what_waits();
    else _save_now.ask();
}

void SettingsStore::save_settings_soon() {
    _unsaved = true;
    _save_later = after_ms(this, 500, [this] { _save_what_waits(); });
}

void SettingsStore::_save_what_waits() {
    if (std::exchange(_unsaved, false)) _file.save(_as_file());
}

Map SettingsStore::_as_file() const {
    Map file, section;
    for (const SettingsKey& key : SETTINGS_KEYS) {
        section.set(key_in_file(key), key.get(*this));
        if (&key != &SETTINGS_KEYS.back() && (&key + 1)->section == key.section) continue;
        if (key.section == "auth" && _old_passwords.size()) section.set("nick_creds", _old_passwords);
        file.set(key.section, std::exchange(section, {}));
    }
    return file;
}

std::string SettingsStore::problem() const {
    const bool of_passwords = _file.state() == SharedFile::fine && _password_file;
    const std::string path = full_path(of_passwords ? CREDS_PATH : PATH);
    switch (of_passwords ? _password_file->state() : _file.state()) {
        case SharedFile::unreadable:
            return tr("The game may not read %s. It leaves the file as it is, and nothing new is saved there.", path);
        case SharedFile::not_saved:
            return tr("The game could not save %s. The disk may be full or write-protected. It keeps trying.", path);
        default:
            return _was_damaged
                     ? tr("Your settings were damaged, so the game starts with new ones. The old ones are kept beside %s.",
                           path)
                     : "";
    }
}

std::string SettingsStore::get_install_id() {
    if (install_id.empty()) {
        install_id = to_hex(random_bytes(16));
        save_settings();
    }
    return install_id;
}

const EffectValues& effects() { return *Settings; }
const SteeringValues& steering() { return *Settings; }
const PlayerValues& this_player() { return *Settings; }
float EffectValues::ambience_mul() const { return ambience <= 0 ? 0 : ambience == 1 ? 0.55f : 1; }
bool SettingsStore::web_phone() { return Device::web() && Device::mobile(); }
bool SettingsStore::osk_active() const {
    return !Device::mobile() && (osk_mode == 1 || (osk_mode != 2 && is_steam_deck()));
}
void SettingsStore::apply_fullscreen() const {
    window.set_mode(start_fullscreen ? Window::fullscreen : Window::normal);
}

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
