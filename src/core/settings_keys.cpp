#include "core/settings_keys.h"
#include "base/log.h"
#include "core/option_table.h"
#include "core/settings.h"
#include <algorithm>

// What the game remembers by itself. What players set stands in the table of options.
static const std::vector<SettingsKey> REMEMBERED = {
    {"conn", "host", VALUE(last_host)},
    {"conn", "port", VALUE(last_port)},
    {"conn", "nick", VALUE(nick)},
    {"conn", "nick_chosen", VALUE(nick_chosen)},
    {"conn", "nick_prompted_join2", VALUE(nick_prompted_join)},
    {"conn", "team", VALUE(team)},
    {"conn", "mode", VALUE(mode)},
    {"conn", "recent", VALUE(recent_servers)},

    {"servers", "cache", VALUE(server_list_cache)},
    {"servers", "fetched", VALUE(server_list_fetched)},

    {"cosmetics", "death_fields", VALUE(death_fields)},

    {"video", "deck_perf_applied", VALUE(deck_perf_applied)},
    {"video", "window_width", VALUE(window_width), 0, 100'000},
    {"video", "channel_browser_view", VALUE(channel_browser_view)},
    {"video", "mm_defaults_reset", VALUE(mm_defaults_reset)},
    {"video", "web_phone_defaults_moved", VALUE(web_phone_defaults_moved)},
    {"video", "touch_buttons", VALUE(touch_show_buttons)},
    {"video", "ingame_dock_open", VALUE(ingame_dock_open)},
    {"video", "ingame_dock_tab", VALUE(ingame_dock_tab)},
    {"video", "modern_rail_split", VALUE(modern_rail_split)},
    {"video", "modern_rcol_split", VALUE(modern_rcol_split)},
    {"video", "graphics_preset_keys", VALUE(graphics_preset_keys)},

    {"input", "keybinds", VALUE(keybinds)},
    {"input", "padbinds", VALUE(padbinds)},

    {"net", "install_id", VALUE(install_id)},

    {"game", "solo_bots", VALUE(solo_bots)},
    {"game", "solo_specials", VALUE(solo_specials)},
    {"game", "zodiac_cleared", VALUE(zodiac_cleared), 0, 12},
    {"game", "episode_stars", VALUE(episode_stars)},
    {"game", "episode_seen", VALUE(episode_seen)},
    {"game", "episode_teams", VALUE(episode_teams)},
    {"game", "episode_difficulty", VALUE(episode_difficulty), 0, 3},
    {"game", "episode_medals", VALUE(episode_medals)},
    {"game", "pantheon_best", VALUE(pantheon_best)},
    {"game", "zodiac_intro_seen", VALUE(zodiac_intro_seen)},
    {"game", "pugilox_intro_seen", VALUE(pugilox_intro_seen)},
    {"game", "palisar_intro_seen", VALUE(palisar_intro_seen)},
    {"game", "host_rotation", VALUE(host_rotation)},
    {"game", "host_specials", VALUE(host_specials)},
    {"game", "host_speed", VALUE(host_speed)},
    {"game", "tutorial_seen", VALUE(tutorial_seen)},
    {"game", "whatsnew_seen", VALUE(whatsnew_seen)},
    {"game", "dismissed_update_ver", VALUE(dismissed_update_ver)},
    {"game", "share_prompt_dismissed", VALUE(share_prompt_dismissed)},
    {"game", "theme_nudge_day", VALUE(theme_nudge_day)},
    {"game", "theme_nudge_next", VALUE(theme_nudge_next)},
    {"game", "tips_startup", VALUE(tips_startup)},
    {"game", "tip_next", VALUE(tip_next)},
    {"game", "startup_flip", VALUE(startup_flip)},
    {"game", "preferred_fighter", VALUE(preferred_fighter)},
    {"game", "fighter_random", VALUE(fighter_random)},
    {"game", "win_streak", VALUE(win_streak)},
    {"game", "best_win_streak", VALUE(best_win_streak)},
    {"game", "playtime", VALUE(playtime)},
    {"game", "month_stats", VALUE(month_stats)},
    {"game", "recap_offered", VALUE(recap_offered)},
    {"game", "fight_train", VALUE(fight_train)},
    {"game", "fighter_costumes", VALUE(fighter_costumes)},
    {"game", "preferred_arena", VALUE(preferred_arena)},
    {"game", "recent_opponents", VALUE(recent_opponents)},
    {"game", "starred_rooms", VALUE(starred_rooms)},
    {"game", "mode_scores", VALUE(mode_scores)},
    {"game", "channel_history", VALUE(channel_history)},
    {"game", "fighter_record", VALUE(fighter_record)},
    {"game", "solo_achv", VALUE(solo_achv)},
    {"game", "daily_submit_day", VALUE(daily_submit_day)},
    {"game", "daily_handle", VALUE(daily_handle)},
    {"game", "daily_device_id", VALUE(daily_device_id)},
    {"game", "daily_submit_score", VALUE(daily_submit_score)},
    {"game", "daily_local_best", VALUE(daily_local_best)},
    {"game", "daily_local_best_day", VALUE(daily_local_best_day)},
    {"game", "daily_streak", VALUE(daily_streak)},
    {"game", "daily_streak_day", VALUE(daily_streak_day)},
    {"game", "daily_pending", VALUE(daily_pending)},
    {"game", "solo_games", VALUE(solo_games)},
    {"game", "solo_lines_total", VALUE(solo_lines_total)},
    {"game", "pugilox_played", VALUE(pugilox_played)},
    {"game", "solo_play_day", VALUE(solo_play_day)},
    {"game", "solo_play_streak", VALUE(solo_play_streak)},
    {"game", "crest_seen_tier", VALUE(crest_seen_tier)},
    {"game", "crest_seen_prov", VALUE(crest_seen_prov)},
    {"game", "winlist_name", VALUE(last_winlist_name)},

    {"chat", "motd_last_hash", VALUE(motd_last_hash)},
    {"chat", "muted_nicks", VALUE(muted_nicks)},
    {"chat", "friend_nicks", VALUE(friend_nicks)},
    {"chat", "friend_seen", VALUE(friend_seen)},
    {"chat", "h2h", VALUE(h2h)},
    {"chat", "qc_slots", VALUE(qc_slots)},

    {"auth", "cred_salt", VALUE(cred_salt)},
};

const std::vector<SettingsKey> SETTINGS_KEYS = [] {
    std::vector<SettingsKey> all = REMEMBERED;
    for (const OptionRow& row : option_rows()) all.push_back(row.variable);
    std::stable_sort(all.begin(), all.end(), [](const SettingsKey& a, const SettingsKey& b) { return a.section < b.section; });
    return all;
}();

namespace {

Value to_value(const std::vector<std::string>& texts) { return List(texts.begin(), texts.end()); }
template <class T> Value to_value(const T& plain) { return plain; }

void read(bool& target, const Value& value) { target = value.flag(target); }
void read(int& target, const Value& value) { target = value.integer(target); }
void read(int64_t& target, const Value& value) { target = value.integer64(target); }
void read(double& target, const Value& value) { target = value.real(target); }
void read(std::string& target, const Value& value) { target = value.text(target); }
void read(List& target, const Value& value) { if (value.is_list()) target = value.list(); }
void read(Map& target, const Value& value) { if (value.is_map()) target = value.map(); }
void read(std::vector<std::string>& target, const Value& value) {
    if (!value.is_list()) return;
    target.clear();
    for (const Value& text : value.list()) target.push_back(text.text());
}

template <class T> void limit(T& target, double low, double high) {
    if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>)
        if (low != high) target = std::clamp(target, T(low), T(high));
}

}

Value SettingsKey::get(const SettingsValues& values) const {
    return std::visit([&](auto place) { return to_value(values.*place); }, member);
}

void SettingsKey::set(SettingsValues& values, const Value& value) const {
    std::visit([&](auto place) {
        read(values.*place, value);
        limit(values.*place, low, high);
    }, member);
}

const SettingsKey* find_settings_key(std::string_view variable) {
    const auto key = std::find_if(SETTINGS_KEYS.begin(), SETTINGS_KEYS.end(), [&](auto& key) { return key.variable == variable; });
    if (key != SETTINGS_KEYS.end()) return &*key;
    log_warning("There is no setting %s", variable);
    return nullptr;
}

Value SettingsStore::value(std::string_view variable) const {
    const SettingsKey* key = find_settings_key(variable);
    return key ? key->get(*this) : Value();
}

void SettingsStore::set_value(std::string_view variable, const Value& value) {
    if (const SettingsKey* key = find_settings_key(variable)) key->set(*this, value);
}

Value SettingsStore::default_value(std::string_view variable) {
    const SettingsKey* key = find_settings_key(variable);
    return key ? key->get(SettingsValues()) : Value();
}
