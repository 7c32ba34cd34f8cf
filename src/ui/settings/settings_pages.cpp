#include "ui/settings/settings_pages.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/os_notify.h"
#include "core/palette.h"
#include "core/settings.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/connect/carousel.h"
#include "ui/frame/first_run.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/version_check.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/kit/scrolling.h"
#include "ui/play/touch_calibration.h"
#include "ui/settings/look_preview.h"
#include "ui/settings/settings_ui.h"

using Rows = SettingsRows;
using Pick = Rows::Pick;

static std::vector<Pick> text_sizes() {
    std::vector<Pick> picks;
    for (const int size : {12, 14, 16, 18, 20, 24, 28, 32}) picks.push_back({size, fmt("%dpx", size)});
    return picks;
}

// ---- Display ----

static void add_renderer(Rows& rows) {             // phones and browsers have only one
    if (!is_phone() && !is_browser()) rows.choice("renderer", "Graphics backend", {{"auto", "Automatic (recommended)"}, {"gl", "Compatibility (OpenGL ES)"}});
    auto& note = rows.text({}, small_ink());
    Options* const options = rows.main.options.get();
    const auto show = [&note, options] { note.set_text(options->renderer_note()); };
    options->changed.connect(&note, show);
    show();
}
static void display(Rows& rows) {
    rows.section("DISPLAY");
    if (is_phone()) rows.check("fullscreen", "Start in fullscreen");
    else rows.check("fullscreen", "Start in fullscreen  (Alt+Enter toggles anytime)");
    std::vector<Pick> caps{{0, "Auto"}};
    for (const int cap : {30, 60, 120, 144, 240}) caps.push_back({int(caps.size()), fmt("%d FPS", cap)});
    rows.choice("fps_cap_idx", "Frame rate cap", caps);
    if (!is_phone()) rows.check("vsync", "V-Sync  (uncheck to exceed your monitor's refresh rate — may tear)");
    add_renderer(rows);
    rows.check("show_fps", "Show FPS on the playing field");
    rows.note(rows.main.settings_ui->frame_rate.advice());

    auto& theme = rows.button("theme", tr("Theme") + ":  " + tr(Settings->theme) + "   ▸", Palette->NEON_MAGENTA);
    theme.pressed.connect(&theme, [&main = rows.main] { main.carousel->open_themes(); });
    rows.slider("backdrop_hue", "Backdrop hue", {-30, 30, 5}, "Turn the theme's backdrop a little round the colour wheel, warmer or cooler. 0 = as the theme comes.");
    std::vector<Pick> languages;
    for (const auto& [code, name] : LanguageStore::LANGS) languages.push_back({code, std::string(name)});
    rows.choice("language", "Language", languages);
    rows.choice("list_font_size", "List font size", text_sizes());
}

// ---- Effects ----

static void effects(Rows& rows) {
    rows.section("VISUALS");
    rows.choice("gfx_quality", "Graphics quality", {{"high", "High"}, {"medium", "Medium"}, {"low", "Low"}, {"custom", "Custom"}});
    rows.check("effects", "Visual effects");
    rows.check("crt_effect", "Scanline / CRT effect");
    rows.check("bg_effects", "Background effects");
    rows.choice("ambience_level", "Ambience", {{0, "Off"}, {1, "Subtle"}, {2, "Full"}});
    rows.check("smooth_fall", "Smooth falling");
    rows.check("smooth_slide", "Smooth sideways slide");
    rows.check("screen_shake", "Screen shake");

    rows.section("GAME FEEL");
    rows.check("fx_hard_drop", "Hard-drop trail");
    rows.check("fx_settle", "Lock pulse");
    rows.check("fx_ghost", "Ghost piece");
    rows.color("ghost_color", "Ghost color", {Palette->NEON_CYAN, "Use piece color", "✓ using piece color", "✦ custom tint"});
    rows.check("fx_spawn", "Spawn animation");
    rows.check("fx_piece_glow", "Falling piece glow");
    rows.check("fx_grid_glow", "   ↳ Light cast into the well around it");
    rows.check("fx_jelly", "Jelly blocks");
    rows.check("fx_hold_idle", "Idle Hold glint");
    rows.check("fx_odometer", "Odometer counters");
    rows.check("fx_combo", "Combo popups");
    rows.check("fx_cascade", "Multi-line collapse animation");
    rows.check("fx_level", "Level-up flash");
    rows.check("fx_opp_hit", "Opponent hit effect");
    rows.check("special_glow", "Glow special blocks");
    rows.check("field_lite", "Lite field (drop block glow, higher FPS)");
    if (graphics_facts()["compatible"].flag()) {
        rows.check("multimesh", "Draw fields in one batch (much higher FPS on weak graphics chips)");
        rows.check("multimesh_keep_skins", "   ↳ Keep block skins (off = flatten all art for max speed)");
    }
    rows.check("mono_garbage", "Monotone garbage");
    rows.color("garbage_color", "Garbage color", {{0.4f, 0.47f, 0.66f}, "Default"});
}

// ---- Audio, gameplay ----

static void audio(Rows& rows) {
    rows.section("VOLUME");
    rows.slider("music_pct", "Music", {0, 100, 5, "%d%%"});
    rows.slider("sfx_pct", "Effects (SFX)", {0, 100, 5, "%d%%"});
    rows.check("chat_sounds", "Notification sounds (mentions & PMs)");
    if (is_phone()) rows.check("haptics", "Haptics (vibration)");
}
static void gameplay(Rows& rows) {
    rows.section("GAMEPLAY");
    rows.choice("solo_rotation", "Rotation (solo)", {{"classic", "Classic"}, {"srs", "SRS + 7-bag (modern)"}});
    rows.note("Classic is the original rotation (state-cycling, horizontal wall kicks). SRS is the modern Guideline system — fixed spawn orientations, full "
              "wall kicks / T-spins, and a 7-bag piece randomizer so every piece comes once per set. Applies to solo and vs-CPU games; online play uses the "
              "channel's system (the #SRS- rooms are SRS), and Daily Puzzle is always classic.");
    rows.choice("special_targeting", "Special targeting", {{0, "Classic (by seat)"}, {1, "Relative (1 = you)"}});
    rows.note("Classic: number keys 1-6 target players by seat. Relative: 1 always uses the special on yourself, 2-6 on opponents in order. Either way, the "
              "R key / ⚔ button (Select on a controller) fires your next special back at whoever last hit you.");
    rows.choice("next_preview_size", "Next piece preview", {{0, "Normal"}, {1, "Large"}, {2, "Huge"}});
    rows.check("next_in_well", "Show the next piece in the well");

    rows.section("SOLO BOTS");
    rows.slider("bot_difficulty", "Bot difficulty (1-5)", {1, 5, 1});
    rows.slider("bot_speed", "Bot speed (1-5)", {1, 5, 1});
}

// ---- Controls ----

static void touch_controls(Rows& rows) {
    rows.slider("touch_deadzone_pct", "Touch swipe deadzone (cells)", {50, 130, 2, "%.2f", 0.01f},
        "How far your finger must move past a column before the piece steps to it (swipe-to-move). Higher = steadier, fewer accidental column changes, but "
        "less responsive; lower = snappier but can overshoot. Typical 0.6–0.9 cells.");
    rows.check("touch_creep_guard", "Anti-drift: hold column while finger is settling");
    rows.note("Holds the piece in place while your finger is settling, so a tiny drift as you lift doesn't bump it a column. Recommended ON for small / "
              "handheld screens; turn OFF on large, clean screens for pure 1:1 tracking.");
    rows.section("TOUCH CONTROLS");
    rows.choice("touch_scheme", "Touch controls", {{0, "Drag to position"}, {1, "Tap zones"}, {2, "D-pad buttons"}, {3, "Assist (AI suggestions)"}});
    rows.note("Drag to position: swipe to move, tap to rotate, flick down to hard-drop, flick up = self special.");
    rows.note("Tap zones: tap/hold the board's left/right half to move (hold to repeat), swipe up to rotate, drag down to soft-drop, flick down to hard-drop.");
    rows.note("D-pad: on-screen buttons.");
    rows.note("Assist: the AI marks its best spots in red — tap one to place there; start sliding to take over manually.");
    rows.check("touch_split", "Split controls to the bottom corners");
}
static void controls(Rows& rows) {
    const bool phone = is_phone();
    rows.section("TIMING");
    if (phone) {
        auto& calibrate = rows.button("calibrate", "Calibrate controls", Palette->NEON_CYAN);
        calibrate.pressed.connect(&calibrate, [&main = rows.main] { main.calibration->open(); });
        rows.note("Pick buttons/D-pad (sets DAS / ARR / soft-drop) or touch swipe (deadzone + anti-drift), then fine-tune below.");
    }
    rows.slider("das_ms", "DAS — repeat delay (ms)", {0, 400, 5},
        "How long you hold a direction before the piece starts auto-repeating (sliding on its own). Lower = it repeats sooner / feels snappier; higher = you "
        "can tap without it running away. Typical 120–200 ms.");
    rows.slider("arr_ms", "ARR — repeat rate (ms)", {5, 200, 5},
        "Once auto-repeat starts, the gap between each step. Lower = the piece slides across the board faster; higher = slower and easier to control. "
        "Typical 15–40 ms.");
    rows.slider("soft_drop_ms", "Soft drop (ms)", {5, 200, 5},
        "How fast the piece falls while you hold Down (or drag downward). Lower = faster soft drop; higher = slower. Typical 20–60 ms.");
    if (!phone || SettingsStore::has_gamepad()) {
        rows.check("pad_ignores_arrows", "Controller: ignore keyboard arrow keys (fixes Steam Deck d-pad)");
        rows.note("On a Steam Deck the d-pad also sends arrow keys, so a single press fires twice. Leave this ON when playing with a controller. Only affects "
                  "gameplay while a controller is connected — keyboard-only play is unchanged.");
        rows.choice("osk_mode", "On-screen keyboard", {{0, "Auto (Steam Deck)"}, {1, "Always on"}, {2, "Off"}});
    }
    if (phone) return touch_controls(rows);
    rows.section("CONTROLS  (click a key, then press the new key)");
    for (const auto& [action, label] : SettingsStore::ACTIONS) rows.key(action, tr(label));
}

// ---- Chat, online ----

static void add_emote_wheel(Rows& rows) {
    rows.section("EMOTE WHEEL");
    rows.note(tr("Choose the emotes on the in-game wheel (hold %s, or push the right stick on a controller, during a match). Pick “— None —” to leave a slot "
                 "empty. Emoji send as text every player can read.", key_name(Settings->keycode_for("emote_wheel"))));
    std::vector<Pick> emotes;
    for (const Option& emote : Options::emotes()) emotes.push_back({emote.id, tr(emote.name)});
    for (int slot = 0; slot < Options::QC_SLOTS; ++slot) rows.choice(fmt("qc_slot_%d", slot), tr("Slot %d", slot + 1), emotes);
    auto& reset = rows.button("qc_reset", "Reset wheel to defaults", Palette->NEON_CYAN);
    reset.pressed.connect(&reset, [&options = *rows.main.options] { options.set("qc_reset", {}); });
}
static void chat(Rows& rows) {
    rows.section("CHAT");
    rows.check("hide_game_chat", "Hide in-game chat (more room for the game)");
    rows.choice("chat_font", "Chat font size", text_sizes());
    rows.check("modern_chat", "Modern chat style");
    rows.note("Grouped messages, coloured names, timestamps, avatars, reactions & mentions (off = classic <nick> log)");
    rows.choice("partyline_style", "Partyline layout",
        {{0, "Classic (columns)"}, {1, "Modern Grouped"}, {2, "Thumb First (mobile)"}, {3, "Top Tabs"}, {4, "Icon Rail Tabs"}});
    rows.note("Classic = chat + players + winlist columns. Modern Grouped = chat with a unified right sidebar. Thumb First / Top Tabs / Icon Rail = one panel at "
              "a time behind tabs (best for phones & Steam Deck).");
    rows.choice("motd_mode", "MOTD display", {{"popup", "Popup on join"}, {"card", "Pinned card"}, {"inline", "Inline (scroll)"}, {"off", "Off (open with 📜 MOTD)"}});
    rows.note("Card = collapsible panel above the partyline; Popup = one-time window on join; Inline = let it scroll by. Reopen any time with the 📜 MOTD button.");
    if (!is_phone()) {
        rows.check("flash_taskbar", "Flash the taskbar on activity in the background");
        rows.note("Chat, private messages, in-game messages and players joining, leaving or switching channels flash the taskbar button while Zelvarin isn't the "
                  "active window. It stops as soon as you switch back.");
    }
    if (OsNotify::supported()) {
        rows.check("os_notify", "System notifications");
        rows.note("A notification when a friend comes online or a starred room fills up, while Zelvarin is behind other windows. At most one every 90 seconds.");
    }
    rows.look("chat_avatar_style", "Avatar style",
        {{"tetromino", "Tetromino"}, {"identicon", "Identicon"}, {"pixel", "Pixel sprite"}, {"monogram", "Monogram"}, {"ring", "Neon ring"}},
        "How your chat avatar (in the partyline) is drawn from your name.");
    rows.section("ENTRANCE");
    rows.look("cos_entrance", "Entrance", options_of(CosmeticStore::ENTRANCES), "What the room reads when you come in.");
    add_emote_wheel(rows);
}
static void online(Rows& rows) {
    rows.section("ONLINE");
    rows.check("record_replays", "Record online games (replays)");
    rows.check("auto_reconnect", "Auto-reconnect after a dropped connection");
    if (!is_phone()) rows.check("discord_rpc", "Discord Rich Presence");
}

// ---- Looks ----

static void add_spectrum(Rows& rows) {             // dances in the chosen style
    auto& frame = rows.row({}).add<Panel>(Box{.fill = {0.03f, 0.02f, 0.07f}, .edge = Palette->NEON_CYAN.alpha(0.5f), .border = 1});
    frame.set_min_size({0, 56});
    auto& bars = frame.add<AudioViz>();
    bars.height_frac = 0.85f;
    bars.alpha = 0.6f;
}
static void looks(Rows& rows) {
    using C = CosmeticStore;
    rows.section("LOOKS");
    rows.look("cos_block", "Block skin", options_of(C::BLOCK_SKINS), "How your own settled blocks look on the field.");
    rows.look("cos_arc", "Attack effect", options_of(C::ARCS), "The trail your attacks arc across to opponents.");
    rows.look("cos_emblem", "Emblem", options_of(C::EMBLEMS), "A small badge shown beside your name in the partyline.");
    rows.look("cos_avatar", "Chat avatar", Options::avatars(), "The face beside what you write.");
    rows.look("cos_frame", "Field frame", options_of(C::FRAMES), "A decorative animated border around your playfield.");
    rows.look("cos_banner", "Profile banner", options_of(C::BANNERS), "The picture behind your name on your player card.");
    rows.look("cos_garbage", "Garbage style", options_of(C::GARBAGE_STYLES), "How the garbage you send looks on other fields.");
    rows.look("cos_well", "Well backdrop", options_of(C::WELL_STYLES), "What moves behind your blocks.");
    rows.look("cos_finisher", "KO finisher", options_of(C::FINISHERS), "What happens to the field of a player you knock out.");
    auto& sting = rows.look("cos_sting", "Victory sting", options_of(C::STINGS), "What everybody hears when you win.");
    sting.chosen.connect(&sting, [](int) { play_sting(Settings->cos_sting); });
    rows.look("cos_clear_fx", "Line-clear effect", options_of(C::CLEAR_FX), "How cleared lines burst apart on your field.");
    rows.look("cos_drop_style", "Hard-drop style", options_of(C::DROP_STYLES), "The trail left behind when you hard-drop a piece.");
    rows.look("cos_lock_style", "Lock style", options_of(C::LOCK_STYLES), "The little pulse when a piece locks into place.");
    rows.look("cos_ghost_style", "Ghost style", options_of(C::GHOST_STYLES), "How the landing-preview ghost of your piece looks.");
    rows.look("cos_spawn_style", "Spawn style", options_of(C::SPAWN_STYLES), "How a new piece materializes at the top of the field.");
    rows.look("cos_eq_style", "Equalizer style", options_of(C::EQ_STYLES, {"dots", "orbs"}), "How the music dances behind the menus.");

    add_spectrum(rows);

    rows.section("YOUR NAME");
    rows.look("cos_name_style", "Name style", options_of(C::NAME_STYLES), "Animated flair on your name in the partyline.");
    rows.section("YOUR FIELD");
    rows.look("cos_death_field", "Death field", Options::death_fields(), "The board that paints itself across your field when you top out.");
    rows.check("cos_win_flourish", "Confetti burst when you win");
}

// ---- About ----

static void add_update(Rows& rows) {
    VersionCheck& check = *rows.main.version_check;
    auto& ask = rows.button("check", "Check for updates", Palette->NEON_ORANGE);
    auto& status = rows.text(tr("Current version: %s", version_text()), quiet_ink());
    auto& get = rows.button("download", "Download the new version", Palette->NEON_MAGENTA);
    const auto offer = [&get, &check] {
        get.set_visible(check.updater.plan_kind != Updater::NONE);
        if (get.visible()) get.set_text(check.updater.action_text());
    };
    offer();
    check.changed.connect(&get, offer);
    check.updater.changed.connect(&get, offer);
    get.pressed.connect(&get, [&check] { check.updater.act(); });
    ask.pressed.connect(&ask, [&check, &status] {
        check.check_by_hand({&status, [&status](const std::string& words) { status.set_text(words); }});
    });
}
static void about(Rows& rows) {
    rows.section("HELP / ABOUT");
    rows.text(std::string("Zelvarin v2.0"), strong_ink());
    rows.text("Clear lines to rain garbage on opponents; collect special blocks and unleash them on rivals (or yourself). Outlast everyone to win.", quiet_ink());
    const Map facts = graphics_facts();
    const std::string renderer = facts["compatible"].flag() ? "OpenGL ES 3.0" : "OpenGL 3.3";
    rows.text(tr("Renderer: %s · %s · %d×%d", renderer, facts["adapter"].text(), window.pixels().x, window.pixels().y), small_ink());
    auto& news = rows.button("news", "What's new", Palette->NEON_MAGENTA);
    news.pressed.connect(&news, [&main = rows.main] { main.first_run->show_whats_new(); });
    if (const std::string site = site_url("/"); !site.empty()) {
        auto& home = rows.button("web", "Zelvarin on the web", Palette->NEON_CYAN);
        home.pressed.connect(&home, [site] { open_url(site); });
    }
    add_update(rows);
}

const SettingsPage SETTINGS_PAGES[9] = {
    {"Display", "display", display}, {"Effects", "effects", effects}, {"Audio", "av", audio}, {"Gameplay", "gameplay", gameplay}, {"Controls", "game", controls},
    {"Chat", "chat", chat}, {"Online", "online", online}, {"Looks", "theme", looks}, {"About", "info", about},
};
