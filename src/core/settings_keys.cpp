#include "core/settings_keys.h"
#include "core/settings.h"
#include "base/log.h"

#define VALUE(member) #member, &SettingsValues::member

// Section, key in the file, variable, limits. A number in a key's name goes up when all players shall get a new default.
const std::vector<SettingsKey> SETTINGS_KEYS = {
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

    {"cosmetics", "block", VALUE(cos_block)},
    {"cosmetics", "arc", VALUE(cos_arc)},
    {"cosmetics", "emblem", VALUE(cos_emblem)},
    {"cosmetics", "avatar", VALUE(cos_avatar)},
    {"cosmetics", "frame", VALUE(cos_frame)},
    {"cosmetics", "name_style", VALUE(cos_name_style)},
    {"cosmetics", "win_flourish", VALUE(cos_win_flourish)},
    {"cosmetics", "banner", VALUE(cos_banner)},
    {"cosmetics", "garbage", VALUE(cos_garbage)},
    {"cosmetics", "well", VALUE(cos_well)},
    {"cosmetics", "finisher", VALUE(cos_finisher)},
    {"cosmetics", "entrance", VALUE(cos_entrance)},
    {"cosmetics", "sting", VALUE(cos_sting)},
    {"cosmetics", "clear_fx", VALUE(cos_clear_fx)},
    {"cosmetics", "death_field", VALUE(cos_death_field)},
    {"cosmetics", "death_fields", VALUE(death_fields)},
    {"cosmetics", "drop_style", VALUE(cos_drop_style)},
    {"cosmetics", "lock_style", VALUE(cos_lock_style)},
    {"cosmetics", "ghost_style", VALUE(cos_ghost_style)},
    {"cosmetics", "ghost_color", VALUE(cos_ghost_color)},
    {"cosmetics", "spawn_style", VALUE(cos_spawn_style)},
    {"cosmetics", "eq_style", VALUE(cos_eq_style)},

    {"video", "fx_hard_drop", VALUE(fx_hard_drop)},
    {"video", "fx_combo", VALUE(fx_combo)},
    {"video", "fx_settle", VALUE(fx_settle)},
    {"video", "fx_cascade", VALUE(fx_cascade)},
    {"video", "fx_level", VALUE(fx_level)},
    {"video", "fx_opp_hit", VALUE(fx_opp_hit)},
    {"video", "fx_ghost", VALUE(fx_ghost)},
    {"video", "fx_piece_glow", VALUE(fx_piece_glow)},
    {"video", "fx_spawn", VALUE(fx_spawn)},
    {"video", "fx_grid_glow", VALUE(fx_grid_glow)},
    {"video", "fx_jelly", VALUE(fx_jelly)},
    {"video", "fx_hold_idle", VALUE(fx_hold_idle)},
    {"video", "fx_odometer", VALUE(fx_odometer)},
    {"video", "deck_perf_applied", VALUE(deck_perf_applied)},
    {"video", "effects", VALUE(effects_enabled)},
    {"video", "crt_effect", VALUE(crt_effect)},
    {"video", "bg_effects", VALUE(bg_effects)},
    {"video", "ambience", VALUE(ambience)},
    {"video", "backdrop_hue", VALUE(backdrop_hue), -30, 30},
    {"video", "smooth_fall", VALUE(smooth_fall)},
    {"video", "smooth_slide", VALUE(smooth_slide)},
    {"video", "haptics", VALUE(haptics)},
    {"video", "channel_browser_view", VALUE(channel_browser_view)},
    {"video", "shake", VALUE(screen_shake)},
    {"video", "special_glow", VALUE(special_glow)},
    {"video", "field_lite", VALUE(field_lite)},
    {"video", "multimesh_field", VALUE(multimesh_field)},
    {"video", "multimesh_keep_skins", VALUE(multimesh_keep_skins)},
    {"video", "mm_defaults_reset", VALUE(mm_defaults_reset)},
    {"video", "web_phone_defaults_moved", VALUE(web_phone_defaults_moved)},
    {"video", "mono_garbage", VALUE(mono_garbage)},
    {"video", "mono_garbage_color", VALUE(mono_garbage_color)},
    {"video", "fullscreen", VALUE(start_fullscreen)},
    {"video", "fps_cap", VALUE(fps_cap)},
    {"video", "renderer", VALUE(renderer)},
    {"video", "show_fps", VALUE(show_fps)},
    {"video", "cutout_fill", VALUE(cutout_fill)},
    {"video", "vsync", VALUE(vsync)},
    {"video", "theme", VALUE(theme)},
    {"video", "touch_buttons", VALUE(touch_show_buttons)},
    {"video", "touch_scheme", VALUE(touch_scheme)},
    {"video", "touch_split", VALUE(touch_split)},
    {"video", "touch_move_deadzone", VALUE(touch_move_deadzone), 0.5, 1.3},
    {"video", "touch_creep_guard", VALUE(touch_creep_guard)},
    {"video", "ui_size", VALUE(ui_size), 0, 200},
    {"video", "ui_size_touch", VALUE(ui_size_touch), 100, 150},
    {"video", "hide_game_chat", VALUE(hide_game_chat)},
    {"video", "flash_taskbar", VALUE(flash_taskbar)},
    {"video", "language", VALUE(language)},
    {"video", "chat_font_size", VALUE(chat_font_size)},
    {"video", "modern_chat", VALUE(modern_chat)},
    {"video", "ingame_dock_open", VALUE(ingame_dock_open)},
    {"video", "ingame_dock_tab", VALUE(ingame_dock_tab)},
    {"video", "partyline_style", VALUE(partyline_style)},
    {"video", "modern_rail_split", VALUE(modern_rail_split)},
    {"video", "modern_rcol_split", VALUE(modern_rcol_split)},
    {"video", "chat_avatar_style", VALUE(chat_avatar_style)},
    {"video", "graphics_quality", VALUE(graphics_quality)},
    {"video", "graphics_preset_keys", VALUE(graphics_preset_keys)},
    {"video", "list_font_size", VALUE(list_font_size)},

    {"input", "das_ms5", VALUE(das_ms)},
    {"input", "arr_ms5", VALUE(arr_ms)},
    {"input", "soft_drop_ms2", VALUE(soft_drop_ms)},
    {"input", "pad_ignores_arrows", VALUE(pad_ignores_arrows)},
    {"input", "osk_mode", VALUE(osk_mode)},
    {"input", "keybinds", VALUE(keybinds)},
    {"input", "padbinds", VALUE(padbinds)},

    {"audio", "music", VALUE(music_volume)},
    {"audio", "music_theme", VALUE(music_theme)},
    {"audio", "sfx", VALUE(sfx_volume)},
    {"audio", "ui_sounds", VALUE(ui_sounds)},
    {"audio", "announcer", VALUE(announcer)},

    {"integration", "discord_rpc", VALUE(discord_rich_presence)},

    {"net", "auto_reconnect", VALUE(auto_reconnect)},
    {"net", "start_in_lobby", VALUE(start_in_lobby)},
    {"net", "install_id", VALUE(install_id)},

    {"game", "solo_bots", VALUE(solo_bots)},
    {"game", "bot_difficulty", VALUE(bot_difficulty)},
    {"game", "bot_speed", VALUE(bot_speed)},
    {"game", "solo_specials", VALUE(solo_specials)},
    {"game", "solo_rotation", VALUE(solo_rotation)},
    {"game", "zodiac_cleared", VALUE(zodiac_cleared)},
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
    {"game", "record_replays", VALUE(record_replays)},
    {"game", "shell_ui", VALUE(shell_ui)},
    {"game", "shell_rail_slim", VALUE(shell_rail_slim)},
    {"game", "vs_bot_diff", VALUE(vs_bot_diff), 1, 5},
    {"game", "special_targeting", VALUE(special_targeting)},
    {"game", "next_preview_size", VALUE(next_preview_size), 0, 2},
    {"game", "next_in_well", VALUE(next_in_well)},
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

    {"chat", "chat_sounds", VALUE(chat_sounds)},
    {"chat", "os_notify", VALUE(os_notify)},
    {"chat", "auto_away", VALUE(auto_away)},
    {"chat", "motd_mode", VALUE(motd_mode)},
    {"chat", "motd_last_hash", VALUE(motd_last_hash)},
    {"chat", "muted_nicks", VALUE(muted_nicks)},
    {"chat", "friend_nicks", VALUE(friend_nicks)},
    {"chat", "friend_seen", VALUE(friend_seen)},
    {"chat", "h2h", VALUE(h2h)},
    {"chat", "qc_slots", VALUE(qc_slots)},

    {"auth", "cred_salt", VALUE(cred_salt)},
};

#undef VALUE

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
