// Everything the settings file keeps, with its default. settings_keys.cpp has the key, the limits and the place in
// the file of each; how a default depends on the device and what older files held stands in settings.cpp.
// Assign a value, then call Settings->save_settings().
// Values that many files ask for lie in three headers of their own. A file that only reads such values includes just
// those headers, so a new setting here does not compile it anew.
#pragma once
#include "base/value.h"
#include "core/device.h"
#include "core/effects.h"
#include "core/steering.h"
#include "core/this_player.h"

struct SettingsValues : EffectValues, SteeringValues, PlayerValues {
    // The last server
    std::string last_host = "localhost";
    int last_port = 31457;
    bool nick_prompted_join = false;
    std::string team;
    std::string mode = "TetriNET";             // protocol of the last server
    std::vector<std::string> recent_servers;   // newest first: "host:port" or "host:port|mode"

    List server_list_cache;            // maps: host, port, mode, country, players, ping
    int64_t server_list_fetched = 0;   // Unix seconds

    // Looks: ids of the cosmetic catalogue. Ask `Cosmetics` which ones are in effect
    std::string cos_block = "default", cos_arc = "default";
    std::string cos_emblem = "none", cos_avatar = "none", cos_frame = "none", cos_name_style = "none";
    bool cos_win_flourish = false;
    std::string cos_banner = "none", cos_garbage = "none", cos_well = "none", cos_finisher = "none",
                cos_entrance = "none", cos_sting = "none";
    std::string cos_clear_fx = "default";
    std::string cos_death_field = "random";   // or "preset:ID", "user:NAME"
    List death_fields;                        // the player's own: maps of name and cells
    std::string cos_drop_style = "default", cos_lock_style = "default", cos_ghost_style = "default";
    std::string cos_spawn_style = "default", cos_eq_style = "dots";

    bool deck_perf_applied = false;   // the Steam Deck got its lighter effects once
    bool haptics = true;
    std::string channel_browser_view = "cards";   // or "list"

    // Picture
    bool mm_defaults_reset = false, web_phone_defaults_moved = false;   // what was done once for this file
    bool start_fullscreen = false;
    int window_width = 0;            // in pixels, as the player dragged it; 0: fits the screen. The height follows
    int fps_cap = 0;                 // 0: automatic
    std::string renderer = "auto";   // or "gl"
    bool show_fps = false;
    bool cutout_fill = !Device::web();   // draw under a phone's notch
    bool vsync = true;
    std::string theme = "Synthwave";   // or "Random"

    // Touch and sizes
    bool touch_show_buttons = false;   // always touch_scheme == 2; older versions read it
    int ui_size = 0;                   // percent, counts as 100 to 200; 0: automatic
    int ui_size_touch = 100;           // percent, 100 to 150

    // Chat and lobby
    bool hide_game_chat = false, flash_taskbar = true;
    std::string language = "en";
    int chat_font_size = 16;
    bool modern_chat = true, ingame_dock_open = false;
    int ingame_dock_tab = 0;   // 0 chat, 1 watching
    int partyline_style = 1;   // 0 classic, 1 grouped, 2 thumb first, 3 tabs on top, 4 tabs with icons
    int modern_rail_split = 0, modern_rcol_split = 0;
    std::string chat_avatar_style = "tetromino";
    std::string graphics_quality;                    // "high", "medium", "low", "custom"; empty: not yet found out
    std::vector<std::string> graphics_preset_keys;   // the variables that the preset covered
    int list_font_size = 16;

    // Input
    bool pad_ignores_arrows = true, pad_swaps_sticks = false;
    int osk_mode = 0;   // 0 automatic, 1 on, 2 off; ask osk_active()

    // Sound
    double music_volume = 0.6;   // 0 to 1, as sfx_volume
    std::string music_theme;     // empty: that of the colour theme
    double sfx_volume = 0.8;
    bool ui_sounds = true, announcer = true;

    bool discord_rich_presence = true;
    bool auto_reconnect = true, start_in_lobby = false;
    std::string install_id;   // ask get_install_id()

    // The game
    int solo_bots = 3, bot_difficulty = 3, bot_speed = 3;
    bool solo_specials = true;
    std::string solo_rotation = "classic";   // or "srs"
    Map episode_seen, episode_teams;         // by episode, by mission
    bool zodiac_intro_seen = false, pugilox_intro_seen = false, palisar_intro_seen = false;
    std::string host_rotation = "classic";   // or "srs"
    std::string host_specials = "2.0";       // or "pure", "classic"
    std::string host_speed = "fast";         // or "relaxed"
    bool tutorial_seen = false;
    std::string whatsnew_seen, dismissed_update_ver;
    bool share_prompt_dismissed = false;
    int theme_nudge_day = 0, theme_nudge_next = 0;   // day: Unix seconds / 86400
    bool tips_startup = true;
    int tip_next = 0;
    bool startup_flip = false;
    bool record_replays = true;
    bool shell_ui = true, shell_rail_slim = false;   // the arcade shell in place of the classic menus
    int vs_bot_diff = 3;                             // 1 to 5
    std::string preferred_fighter;
    bool fighter_random = false;
    int win_streak = 0, best_win_streak = 0;
    Map playtime = {{"online", 0}, {"solo", 0}, {"modes", Map()}, {"week_start", ""}, {"week", 0}};   // seconds
    std::string recap_offered;
    Map fight_train = {{"bot_mode", "dummy"}, {"level", 3}, {"speed", 3}, {"cpu_fighter", ""}, {"endless", true}};
    Map fighter_costumes;          // ask costume_for()
    std::string preferred_arena;   // or "random"
    List recent_opponents;         // newest first, maps: nick, room, at
    Map channel_history;
    std::string daily_submit_day, daily_handle, daily_device_id;
    int daily_submit_score = 0, daily_local_best = 0;
    std::string daily_local_best_day;
    int daily_streak = 0;
    std::string daily_streak_day;
    Map daily_pending;   // a result that waits for a connection
    std::string solo_play_day;
    int solo_play_streak = 0;
    int crest_seen_tier = -2, crest_seen_prov = -2;   // -2: none yet

    // Chat
    bool chat_sounds = true, os_notify = false, auto_away = true;
    std::string motd_mode = "popup";   // or "card", "inline", "off"
    std::string motd_last_hash;
    Map friend_seen;                     // by kept_key(): Unix seconds
    Map h2h;                             // by kept_key(), escaped: wins and losses; ask h2h_record()
    std::vector<std::string> qc_slots;   // emote wheel; empty: the usual eight

    std::string cred_salt;   // only password files of older versions need it
};
