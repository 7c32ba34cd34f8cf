#include "core/option_table.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/option_lists.h"
#include "core/os_notify.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include "platform/controls/control.h"
#include "platform/system/system.h"
#include "platform/system/window.h"

using Options = std::vector<Option>;
using C = CosmeticStore;

// ---- Kinds

static constexpr OptionKind on_off{};
static constexpr OptionKind slider(int low, int high, int step, const char* words, double unit = 1, Options (*names)() = nullptr) {
    return {OptionKind::slider, names, {low, high, step, words, unit}};
}
static constexpr OptionKind list(Options (*options)()) { return {OptionKind::list, options}; }
static constexpr OptionKind cycle(Options (*options)()) { return {OptionKind::cycle, options}; }
static constexpr OptionKind color(Options (*options)()) { return {OptionKind::color, options}; }
template <const auto& LIST> Options all_of() { return options_of(LIST); }

// ---- Choices that only this table needs

static Options strengths() { return {{"0", "Off"}, {"1", "Subtle"}, {"2", "Full"}}; }
static Options touch_schemes() {
    return {{"0", "Drag to position", "Drag the piece where you want it"}, {"1", "Tap zones", "Tap areas of the screen to move and turn"},
        {"2", "D-pad buttons", "On-screen buttons"}, {"3", "Assist", "Tap a suggested landing spot"}};
}
static Options rotations() { return {{"classic", "Classic", "The original rotation"}, {"srs", "SRS", "Modern guideline rotation, with kicks"}}; }
static Options targetings() { return {{"0", "Classic", "1 to 6 pick a seat"}, {"1", "Relative", "1 is you, 2 to 6 your opponents in seat order"}}; }
static Options preview_sizes() {
    return {{"0", "Normal", "The usual size"}, {"1", "Large", "Bigger, where the column has room"}, {"2", "Huge", "Bigger still, close to the field's blocks"}};
}
static Options bot_levels() { return {{"1", "Beginner"}, {"2", "Easy"}, {"3", "Normal"}, {"4", "Hard"}, {"5", "Insane"}}; }
static Options bot_speeds() { return {{"1", "Very slow"}, {"2", "Slow"}, {"3", "Normal"}, {"4", "Fast"}, {"5", "Very fast"}}; }
static Options cpu_levels() {
    Options all = bot_levels();
    for (size_t i = 0; i < all.size(); ++i) all[i].hint = i < 2 ? "Practice only" : "Counts toward your rating";
    return all;
}
static Options keyboards() { return {{"0", "Auto"}, {"1", "Always on"}, {"2", "Off"}}; }
static Options qualities() {
    return {{"high", "High", "Every effect on"}, {"medium", "Medium", "A lighter mix"}, {"low", "Low", "The lightest, for older or battery-powered devices"},
        {"custom", "Custom", "Your own mix: change any effect to make one"}};
}
static Options touch_sizes() { return {{"100", "Standard", "Sized to this screen"}, {"115", "Large"}, {"130", "Larger"}, {"150", "Largest"}}; }
static Options interface_sizes() {
    return {{"0", "Auto", tr("%s on this device", SettingsStore::is_steam_deck() ? "140%" : "100%")}, {"100", "100%"}, {"120", "120%"},
        {"140", "140%", "Steam Deck size"}, {"160", "160%"}};
}
static Options frame_caps() { return {{"0", "Auto"}, {"30", "30"}, {"60", "60"}, {"120", "120"}, {"144", "144"}, {"240", "240"}}; }
static Options renderers() { return {{"auto", "Automatic"}, {"gl", "Compatibility (OpenGL)", "Steadier on weak or integrated GPUs"}}; }
static Options motd_modes() {
    return {{"card", "Card", "A panel above the chat"}, {"popup", "Popup", "Opens once, on change"}, {"inline", "Inline", "As chat lines"},
        {"off", "Off", "Only when you open it"}};
}
static Options partylines() {
    return {{"0", "Classic", "Columns"}, {"1", "Modern grouped", "Messages grouped by who sent them"}, {"2", "Thumb first", "For a phone held upright"},
        {"3", "Top tabs", "Chat and players as tabs"}, {"4", "Icon rail tabs", "Tabs down the side"}};
}
static Options face_styles() {
    return {{"tetromino", "Tetromino"}, {"identicon", "Identicon"}, {"pixel", "Pixel sprite"}, {"monogram", "Monogram"}, {"ring", "Neon ring"}};
}
static Options front_screens() { return {{"true", "Arcade shell", "This screen"}, {"false", "Classic menu", "The original menu"}}; }
static Options flourishes() { return {{"true", "On", "Confetti across your field when you win"}, {"false", "Off", "No celebration"}}; }

// ---- Which devices have an option

static bool has_modes() { return is_browser() ? call_page("zvCanFillScreen", {}).flag() : !is_phone(); }   // a phone's program always fills the screen
static bool computer() { return !is_phone(); }
static bool has_side_menu() { return computer() || std::min(scene.size().x, scene.size().y) >= 580; }   // tablets, too
static bool program() { return !is_phone() && !is_browser(); }   // runs on a desktop, not in a browser
static bool whole_game() { return !WebLite::on(); }
static bool with_pad() { return !is_phone() || SettingsStore::has_gamepad(); }
static bool has_vsync() { return program() && !SettingsStore::is_steam_deck(); }
static bool weak_graphics() { return graphics_facts()["compatible"].flag(); }
static bool batches() { return weak_graphics() && Settings->multimesh_field; }
static bool has_home_server() { return !maker_value("home_server").empty(); }
static bool has_presence() { return program() && !maker_value("presence_app").empty(); }

static std::string about_fullscreen() { return is_phone() || SettingsStore::has_gamepad() ? "" : tr("Alt+Enter toggles it any time."); }
static std::string about_banner() {
    const std::string site = site_host();
    return site.empty() ? tr("Behind your profile card.") : tr("Behind your profile card, in the game and on %s.", site);
}
static std::string about_start() { return tr("Open straight into #Lobby on %s instead of Home.", maker_value("home_server")); }
static std::string about_renderer() { return tr("Running %s now. A change takes effect after a restart.", weak_graphics() ? "OpenGL ES 3.0" : "OpenGL 3.3"); }

// ---- The table. To give all players a new default, raise the number in the key's name in the file: "das_ms5"

static constexpr OptionRow ROWS[] = {
    {"appearance", "language", {"video", "language", VALUE(language)}, "Language", "Menus, settings and this screen.", list(languages)},
    {"appearance", "theme", {"video", "theme", VALUE(theme)}, "Theme", "Every theme applies to the shell too.", list(themes)},
    {"appearance", "backdrop_hue", {"video", "backdrop_hue", VALUE(backdrop_hue), -30, 30}, "Backdrop hue", "Turn the theme's backdrop a little warmer or cooler.", slider(-30, 30, 5, "%+d°")},
    {"appearance", "ambience_level", {"video", "ambience", VALUE(ambience)}, "Ambience", "Floating pieces, grids and the equalizer.", cycle(strengths), {2, 1, 0}},
    {"appearance", "cos_block", {"cosmetics", "block", VALUE(cos_block)}, "Block skin", "Cosmetic, per theme.", list(all_of<C::BLOCK_SKINS>), {}, whole_game},
    {"appearance", "cos_frame", {"cosmetics", "frame", VALUE(cos_frame)}, "Field frame", "Chrome around the well.", list(all_of<C::FRAMES>), {}, whole_game},
    {"appearance", "cos_clear_fx", {"cosmetics", "clear_fx", VALUE(cos_clear_fx)}, "Line-clear effect", "How a cleared line leaves the board.", list(clear_effects), {}, whole_game},

    {"looks", "cos_avatar", {"cosmetics", "avatar", VALUE(cos_avatar)}, "Chat avatar", "Your portrait beside every message you send. Everyone sees it.", list(avatars), {}, whole_game, "IN CHAT"},
    {"looks", "cos_banner", {"cosmetics", "banner", VALUE(cos_banner)}, "Profile banner", "", list(all_of<C::BANNERS>), {}, whole_game, "WHAT OTHERS SEE", about_banner},
    {"looks", "cos_garbage", {"cosmetics", "garbage", VALUE(cos_garbage)}, "Garbage style", "The lines you send rise in your rivals' wells in this style.", list(all_of<C::GARBAGE_STYLES>), {}, whole_game},
    {"looks", "cos_well", {"cosmetics", "well", VALUE(cos_well)}, "Well backdrop", "A quiet animated scene behind your stack. Rivals and watchers see it too.", list(all_of<C::WELL_STYLES>), {}, whole_game},
    {"looks", "cos_finisher", {"cosmetics", "finisher", VALUE(cos_finisher)}, "KO finisher", "When your attack tops a player out, their well breaks apart like this. The whole room sees it.", list(all_of<C::FINISHERS>), {}, whole_game},
    {"looks", "cos_sting", {"cosmetics", "sting", VALUE(cos_sting)}, "Victory sting", "The jingle the room hears when you win online.", list(all_of<C::STINGS>), {}, whole_game},
    {"looks", "cos_arc", {"cosmetics", "arc", VALUE(cos_arc)}, "Attack effect", "What your attacks look like on the way across.", list(all_of<C::ARCS>), {}, whole_game, "EFFECTS"},
    {"looks", "cos_emblem", {"cosmetics", "emblem", VALUE(cos_emblem)}, "Emblem", "A mark beside your name.", list(all_of<C::EMBLEMS>), {}, whole_game},
    {"looks", "cos_name_style", {"cosmetics", "name_style", VALUE(cos_name_style)}, "Name style", "Animated flair on your name in the partyline.", list(all_of<C::NAME_STYLES>), {}, whole_game},
    {"looks", "cos_eq_style", {"cosmetics", "eq_style", VALUE(cos_eq_style)}, "Equalizer", "The music-reactive bars behind the panels.", list(all_of<C::EQ_STYLES>), {}, whole_game},
    {"looks", "cos_drop_style", {"cosmetics", "drop_style", VALUE(cos_drop_style)}, "Hard-drop style", "The trail a slammed piece leaves.", list(all_of<C::DROP_STYLES>), {}, whole_game},
    {"looks", "cos_lock_style", {"cosmetics", "lock_style", VALUE(cos_lock_style)}, "Lock style", "The flash as a piece settles.", list(all_of<C::LOCK_STYLES>), {}, whole_game},
    {"looks", "cos_ghost_style", {"cosmetics", "ghost_style", VALUE(cos_ghost_style)}, "Ghost style", "How the landing preview is drawn.", list(all_of<C::GHOST_STYLES>), {}, whole_game},
    {"looks", "cos_spawn_style", {"cosmetics", "spawn_style", VALUE(cos_spawn_style)}, "Spawn style", "How a new piece arrives.", list(all_of<C::SPAWN_STYLES>), {}, whole_game},
    {"looks", "cos_death_field", {"cosmetics", "death_field", VALUE(cos_death_field)}, "Death field", "The board that fills in when you top out.", list(death_fields), {}, whole_game},
    {"looks", "cos_win_flourish", {"cosmetics", "win_flourish", VALUE(cos_win_flourish)}, "Win flourish", "A celebration across the board when you win.", list(flourishes), {}, whole_game},

    {"gamefeel", "effects", {"video", "effects", VALUE(effects_enabled)}, "Visual effects", "The master switch for everything below.", on_off, {1, 1, 0}},
    {"gamefeel", "fx_ghost", {"video", "fx_ghost", VALUE(fx_ghost)}, "Ghost piece", "Where the piece will land."},
    {"gamefeel", "fx_hard_drop", {"video", "fx_hard_drop", VALUE(fx_hard_drop)}, "Hard-drop trail", "A streak behind a slammed piece.", on_off, {1, 1, 0}},
    {"gamefeel", "fx_settle", {"video", "fx_settle", VALUE(fx_settle)}, "Lock pulse", "The flash as a piece locks.", on_off, {1, 1, 0}},
    {"gamefeel", "fx_spawn", {"video", "fx_spawn", VALUE(fx_spawn)}, "Spawn animation", "New pieces fade in.", on_off, {1, 0, 0}},
    {"gamefeel", "fx_piece_glow", {"video", "fx_piece_glow", VALUE(fx_piece_glow)}, "Falling piece glow", "The active piece carries its own light."},
    {"gamefeel", "fx_grid_glow", {"video", "fx_grid_glow", VALUE(fx_grid_glow)}, "Glow lights the well", "That light spills onto the walls around it.", on_off, {1, 0, 0}},
    {"gamefeel", "fx_jelly", {"video", "fx_jelly", VALUE(fx_jelly)}, "Jelly blocks", "Blocks wobble as they settle.", on_off, {1, 0, 0}},
    {"gamefeel", "fx_hold_idle", {"video", "fx_hold_idle", VALUE(fx_hold_idle)}, "Idle hold glint", "The held piece catches the light.", on_off, {1, 0, 0}},
    {"gamefeel", "fx_odometer", {"video", "fx_odometer", VALUE(fx_odometer)}, "Odometer counters", "Numbers roll instead of jumping.", on_off, {1, 1, 0}},
    {"gamefeel", "fx_combo", {"video", "fx_combo", VALUE(fx_combo)}, "Combo popups", "Combo and back-to-back callouts.", on_off, {1, 1, 0}},
    {"gamefeel", "fx_cascade", {"video", "fx_cascade", VALUE(fx_cascade)}, "Collapse animation", "Multi-line clears fall in stages.", on_off, {1, 1, 0}},
    {"gamefeel", "fx_level", {"video", "fx_level", VALUE(fx_level)}, "Level-up flash", "The board marks a new level.", on_off, {1, 1, 0}},
    {"gamefeel", "fx_opp_hit", {"video", "fx_opp_hit", VALUE(fx_opp_hit)}, "Opponent hit effect", "Their board reacts when you land garbage.", on_off, {1, 1, 0}},
    {"gamefeel", "special_glow", {"video", "special_glow", VALUE(special_glow)}, "Glow special blocks", "Specials stand out on the stack.", on_off, {1, 1, 0}},
    {"gamefeel", "mono_garbage", {"video", "mono_garbage", VALUE(mono_garbage)}, "Monotone garbage", "Garbage in one colour, easier to read."},
    {"gamefeel", "field_lite", {"video", "field_lite", VALUE(field_lite)}, "Lite field", "Cheaper drawing, and a real gain on a weak GPU.", on_off, {0, 0, 1}},

    {"controls", "das_ms", {"input", "das_ms5", VALUE(das_ms)}, "Repeat delay (DAS)", "How long a held key waits before repeating.", slider(0, 400, 5, "%d ms")},
    {"controls", "arr_ms", {"input", "arr_ms5", VALUE(arr_ms)}, "Repeat rate (ARR)", "How fast it repeats once it starts.", slider(5, 200, 5, "%d ms")},
    {"controls", "soft_drop_ms", {"input", "soft_drop_ms2", VALUE(soft_drop_ms)}, "Soft drop", "How fast down moves the piece.", slider(5, 200, 5, "%d ms")},
    {"controls", "touch_scheme", {"video", "touch_scheme", VALUE(touch_scheme)}, "Touch controls", "How your fingers move the piece.", list(touch_schemes), {}, is_phone, "TOUCH"},
    {"controls", "touch_split", {"video", "touch_split", VALUE(touch_split)}, "Split controls", "Movement bottom-left, actions bottom-right.", on_off, {}, is_phone},
    {"controls", "touch_deadzone_pct", {"video", "touch_move_deadzone", VALUE(touch_move_deadzone), 0.5, 1.3}, "Swipe deadzone", "How far a finger travels before the piece moves, in % of a cell.", slider(50, 130, 2, "%d%%", 100), {}, is_phone},
    {"controls", "touch_creep_guard", {"video", "touch_creep_guard", VALUE(touch_creep_guard)}, "Anti-drift", "Holds the column while your finger settles.", on_off, {}, is_phone},
    {"controls", "haptics", {"video", "haptics", VALUE(haptics)}, "Haptics", "Vibration on drops, clears and incoming garbage.", on_off, {}, is_phone},
    {"controls", "pad_ignores_arrows", {"input", "pad_ignores_arrows", VALUE(pad_ignores_arrows)}, "Ignore arrow keys with a controller", "Stops a Steam Deck d-pad moving the piece twice.", on_off, {}, with_pad, "CONTROLLER"},
    {"controls", "pad_swaps_sticks", {"input", "pad_swaps_sticks", VALUE(pad_swaps_sticks)}, "Swap the controller's sticks", "The right one moves the piece, so the right hand can play alone.", on_off, {}, with_pad},

    {"gameplay", "solo_rotation", {"game", "solo_rotation", VALUE(solo_rotation)}, "Rotation (solo)", "How pieces turn in your own games.", list(rotations)},
    {"gameplay", "special_targeting", {"game", "special_targeting", VALUE(special_targeting)}, "Special targeting", "What the number keys do in a match.", list(targetings)},
    {"gameplay", "next_preview_size", {"game", "next_preview_size", VALUE(next_preview_size), 0, 2}, "Next piece preview", "How big the next pieces show beside your field.", list(preview_sizes)},
    {"gameplay", "next_in_well", {"game", "next_in_well", VALUE(next_in_well)}, "Next piece in the well", "A faint outline of the next piece where it will appear."},
    {"gameplay", "bot_difficulty", {"game", "bot_difficulty", VALUE(bot_difficulty), 1, 5}, "Bot difficulty", "How well the solo bots play.", slider(1, 5, 1, "%d", 1, bot_levels)},
    {"gameplay", "bot_speed", {"game", "bot_speed", VALUE(bot_speed), 1, 5}, "Bot speed", "How fast they play it.", slider(1, 5, 1, "%d", 1, bot_speeds)},
    {"gameplay", "record_replays", {"game", "record_replays", VALUE(record_replays)}, "Save replays", "Networked games are kept for later."},
    {"gameplay", "osk_mode", {"input", "osk_mode", VALUE(osk_mode)}, "On-screen keyboard", "For a device with no keyboard of its own.", cycle(keyboards), {}, with_pad},

    {"audio", "music_pct", {"audio", "music", VALUE(music_volume), 0, 1}, "Music", "", slider(0, 100, 5, "%d%%", 100)},
    {"audio", "music_theme", {"audio", "music_theme", VALUE(music_theme)}, "Music from", "Any theme's soundtrack, in game and on the menus, whatever theme you look at.", list(music_themes)},
    {"audio", "sfx_pct", {"audio", "sfx", VALUE(sfx_volume), 0, 1}, "Effects", "", slider(0, 100, 5, "%d%%", 100)},
    {"audio", "ui_sounds", {"audio", "ui_sounds", VALUE(ui_sounds)}, "Menu sounds", "Soft clicks and chirps as you move around the menus."},
    {"audio", "announcer", {"audio", "announcer", VALUE(announcer)}, "Announcer", "A voice for the countdown, rounds, knockouts, level-ups and 4-line clears."},

    {"graphics", "gfx_quality", {"video", "graphics_quality", VALUE(graphics_quality)}, "Quality", "A preset for the effects and the backdrop.", list(qualities)},
    {"graphics", "bg_effects", {"video", "bg_effects", VALUE(bg_effects)}, "Background effects", "The moving backdrop behind the menus and the game.", on_off, {1, 1, 0}},
    {"graphics", "crt_effect", {"video", "crt_effect", VALUE(crt_effect)}, "CRT filter", "Scanlines and a curved-glass glow."},
    {"graphics", "smooth_fall", {"video", "smooth_fall", VALUE(smooth_fall)}, "Smooth falling", "Pieces glide down between rows.", on_off, {1, 1, 0}},
    {"graphics", "smooth_slide", {"video", "smooth_slide", VALUE(smooth_slide)}, "Smooth sideways slide", "Pieces glide between columns.", on_off, {1, 1, 0}},
    {"graphics", "screen_shake", {"video", "shake", VALUE(screen_shake)}, "Screen shake", "The board jolts on big clears and hits.", on_off, {1, 0, 0}},
    {"graphics", "fullscreen", {"video", "fullscreen", VALUE(start_fullscreen)}, "Fullscreen", "", on_off, {}, has_modes, nullptr, about_fullscreen},
    {"graphics", "ui_size_touch", {"video", "ui_size_touch", VALUE(ui_size_touch), 100, 150}, "Text size", "How big this menu's text and icons are.", list(touch_sizes), {}, is_phone},
    {"graphics", "ui_size", {"video", "ui_size", VALUE(ui_size), 0, 200}, "Interface size", "How big this menu's text and icons are.", list(interface_sizes), {}, computer},
    {"graphics", "rail_slim", {"game", "shell_rail_slim", VALUE(shell_rail_slim)}, "Slim side menu", "Icons only: a narrower menu column and more room for the page. (The side menu on tablets and computers.)", on_off, {}, has_side_menu},
    {"graphics", "show_fps", {"video", "show_fps", VALUE(show_fps)}, "Show FPS", "A frame counter on the playing field."},
    {"graphics", "cutout_fill", {"video", "cutout_fill", VALUE(cutout_fill)}, "Use the screen around the camera", "Off keeps the game clear of the camera cutout. On fills the whole screen, under it too.", on_off, {}, SettingsStore::web_phone},
    {"graphics", "ghost_color", {"cosmetics", "ghost_color", VALUE(cos_ghost_color)}, "Ghost colour", "The landing preview's tint.", color(ghost_colors)},
    {"graphics", "garbage_color", {"video", "mono_garbage_color", VALUE(mono_garbage_color)}, "Garbage colour", "For monotone garbage, in Game Feel.", color(garbage_colors)},
    {"graphics", "vsync", {"video", "vsync", VALUE(vsync)}, "VSync", "Off can reduce input lag; on removes tearing.", on_off, {}, has_vsync},
    {"graphics", "fps_cap", {"video", "fps_cap", VALUE(fps_cap)}, "Frame cap", "Auto matches your display (60 on a Steam Deck).", cycle(frame_caps)},
    {"graphics", "multimesh", {"video", "multimesh_field", VALUE(multimesh_field)}, "Draw fields in one batch", "OpenGL fallback only - a real gain on weak GPUs.", on_off, {}, weak_graphics},
    {"graphics", "multimesh_keep_skins", {"video", "multimesh_keep_skins", VALUE(multimesh_keep_skins)}, "Keep block skins", "Off flattens all block art for the most speed.", on_off, {}, batches},
    {"graphics", "renderer", {"video", "renderer", VALUE(renderer)}, "Renderer", "", list(renderers), {}, program, nullptr, about_renderer},

    {"chat", "modern_chat", {"video", "modern_chat", VALUE(modern_chat)}, "Modern partyline", "Grouping, nick colours, timestamps."},
    {"chat", "list_font_size", {"video", "list_font_size", VALUE(list_font_size), 12, 32}, "List text size", "The player list, winlist and room list.", list(text_sizes)},
    {"chat", "chat_font", {"video", "chat_font_size", VALUE(chat_font_size)}, "Chat text size", "Partyline and in-game chat.", list(text_sizes)},
    {"chat", "motd_mode", {"chat", "motd_mode", VALUE(motd_mode)}, "Message of the day", "How the server's notice is shown.", list(motd_modes)},
    {"chat", "chat_sounds", {"chat", "chat_sounds", VALUE(chat_sounds)}, "Notification sounds", "A ping for mentions and private messages."},
    {"chat", "auto_away", {"chat", "auto_away", VALUE(auto_away)}, "Auto-away", "Marks you away after five minutes without a key or a tap in a lobby. Back on your next one."},
    {"chat", "cos_entrance", {"cosmetics", "entrance", VALUE(cos_entrance)}, "Entrance", "The line the room's chat shows when you walk in.", list(all_of<C::ENTRANCES>), {}, whole_game},
    {"chat", "hide_game_chat", {"video", "hide_game_chat", VALUE(hide_game_chat)}, "Hide in-game chat", "More room for the board."},
    {"chat", "partyline_style", {"video", "partyline_style", VALUE(partyline_style)}, "Partyline layout", "How a room's chat and players are laid out.", list(partylines)},
    {"chat", "chat_avatar_style", {"video", "chat_avatar_style", VALUE(chat_avatar_style)}, "Avatar style", "The picture beside each name in the modern partyline.", list(face_styles)},
    {"chat", "flash_taskbar", {"video", "flash_taskbar", VALUE(flash_taskbar)}, "Flash the taskbar", "When something happens while Zelvarin is in the background.", on_off, {}, program},
    {"chat", "os_notify", {"chat", "os_notify", VALUE(os_notify)}, "System notifications", "A notification when a friend comes online or a starred room fills up, while Zelvarin is behind other windows. At most one every 90 seconds.", on_off, {}, OsNotify::supported},

    {"system", "auto_reconnect", {"net", "auto_reconnect", VALUE(auto_reconnect)}, "Auto-reconnect", "Dial back in and rejoin your room after a dropped connection."},
    {"system", "start_in_lobby", {"net", "start_in_lobby", VALUE(start_in_lobby)}, "Start in the Lobby", "", on_off, {}, has_home_server, nullptr, about_start},
    {"system", "discord_rpc", {"integration", "discord_rpc", VALUE(discord_rich_presence)}, "Discord Rich Presence", "Show what you are playing on your Discord profile.", on_off, {}, has_presence},
    {"system", "start_screen", {"game", "shell_ui", VALUE(shell_ui)}, "Start screen", "It also follows whichever menu you last opened.", list(front_screens), {}, whole_game},

    {"", "cpu_level", {"game", "vs_bot_diff", VALUE(vs_bot_diff), 1, 5}, "CPU difficulty", "", list(cpu_levels)},
};
std::span<const OptionRow> option_rows() { return ROWS; }
const OptionRow* option_row(std::string_view key) {
    const auto found = std::find_if(std::begin(ROWS), std::end(ROWS), [key](const OptionRow& row) { return row.key == key; });
    return found == std::end(ROWS) ? nullptr : found;
}
std::string OptionRow::help() const { return told ? told() : *hint ? tr(hint) : ""; }
