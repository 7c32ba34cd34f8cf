#include "ui/help/nudges.h"
#include "ui/help/tips.h"
#include "ui/help/tutorial_practice.h"
#include "ui/settings/settings_pages.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/os_notify.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/connect/carousel.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/first_run.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/version_check.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/kit/scrolling.h"
#include "ui/play/touch_calibration.h"
#include "ui/settings/death_fields.h"
#include "ui/settings/look_preview.h"
#include "ui/settings/settings_ui.h"

using Rows = SettingsRows;

// ---- Display ----

static void add_renderer_note(Rows& rows) {
    auto& note = rows.text({}, small_ink());
    const auto show = [&note, options = rows.main.options.get()] { note.set_text(options->renderer_note()); };
    rows.main.options->changed.connect(&note, show);
    show();
}
static void display(Rows& rows) {
    rows.section("DISPLAY");
    rows.option("fullscreen", is_phone() || pads.count() > 0
                                  ? Text("Start in fullscreen")
                                  : Text("Start in fullscreen  (Alt+Enter toggles anytime)"));
    rows.option("fps_cap", "Frame rate cap");
    rows.option("vsync", "V-Sync  (uncheck to exceed your monitor's refresh rate — may tear)");
    rows.option("renderer", "Graphics backend");
    add_renderer_note(rows);
    rows.option("show_fps", "Show FPS on the playing field");
    rows.note(rows.main.settings_ui->frame_rate.advice());

    auto& theme = rows.button("theme", tr("Theme") + ":  " + tr(Settings->theme) + "   ▸", Palette->NEON_MAGENTA);
    theme.pressed.connect(&theme, [&main = rows.main] { main.carousel->open_themes(); });
    rows.option("backdrop_hue", {},
        "Turn the theme's backdrop a little round the colour wheel, warmer or cooler. 0 = as the theme comes.");
    rows.option("language");
    rows.option("list_font_size", "List font size");
}

// ---- Effects ----

static void effects(Rows& rows) {
    rows.section("VISUALS");
    rows.option("gfx_quality", "Graphics quality");
    rows.option("effects");
    rows.option("crt_effect", "Scanline / CRT effect");
    for (const char* key : {"bg_effects", "ambience_level", "smooth_fall", "smooth_slide", "screen_shake"})
        rows.option(key);

    rows.section("GAME FEEL");
    for (const char* key : {"fx_hard_drop", "fx_settle", "fx_ghost"}) rows.option(key);
    rows.option("ghost_color", "Ghost color");
    rows.option("fx_spawn");
    rows.option("fx_piece_glow");
    rows.option("fx_grid_glow", "   ↳ Light cast into the well around it");
    for (const char* key : {"fx_jelly", "fx_hold_idle", "fx_odometer", "fx_combo"}) rows.option(key);
    rows.option("fx_cascade", "Multi-line collapse animation");
    for (const char* key : {"fx_level", "fx_opp_hit", "special_glow"}) rows.option(key);
    rows.option("field_lite", "Lite field (drop block glow, higher FPS)");
    rows.option("multimesh", "Draw fields in one batch (much higher FPS on weak graphics chips)");
    rows.option("multimesh_keep_skins", "   ↳ Keep block skins (off = flatten all art for max speed)");
    rows.option("mono_garbage");
    rows.option("garbage_color", "Garbage color");
}

// ---- Audio, gameplay ----

static void audio(Rows& rows) {
    rows.section("VOLUME");
    rows.option("music_pct");
    rows.option("sfx_pct", "Effects (SFX)");
    rows.option("chat_sounds", "Notification sounds (mentions & PMs)");
    rows.option("haptics", "Haptics (vibration)");
}
static void gameplay(Rows& rows) {
    rows.section("GAMEPLAY");
    rows.option("solo_rotation");
    rows.note(
        "Classic is the original rotation (state-cycling, horizontal wall kicks). SRS is the modern Guideline system — fixed spawn orientations, full "
        "wall kicks / T-spins, and a 7-bag piece randomizer so every piece comes once per set. Applies to solo and vs-CPU games; online play uses the "
        "channel's system (the #SRS- rooms are SRS), and Daily Puzzle is always classic.");
    rows.option("special_targeting");
    rows.note(
        "Classic: number keys 1-6 target players by seat. Relative: 1 always uses the special on yourself, 2-6 on opponents in order. Either way, the "
        "R key / ⚔ button (Select on a controller) fires your next special back at whoever last hit you.");
    rows.option("next_preview_size");
    rows.option("next_in_well", "Show the next piece in the well");
    if (rows.main.pugilox->there) {
        rows.button("pugilox_film", "Replay Pugilox intro", Palette->NEON_MAGENTA)
            .pressed.connect(rows.main.pugilox.get(), [&main = rows.main] {
                main.screens->leave_settings();
                main.pugilox->play_film();
            });
        rows.note(
            "The cartoon opening for #Pugilox. It plays by itself the first time you enter the mode; this plays it again.");
    }

    rows.section("SOLO BOTS");
    rows.option("bot_difficulty", "Bot difficulty (1-5)");
    rows.option("bot_speed", "Bot speed (1-5)");
}

// ---- Controls ----

static void touch_controls(Rows& rows) {
    rows.option("touch_deadzone_pct", "Touch swipe deadzone",
        "How far your finger must move past a column before the piece steps to it (swipe-to-move). Higher = steadier, fewer accidental column changes, but "
        "less responsive; lower = snappier but can overshoot. Typical 0.6–0.9 cells.");
    rows.option("touch_creep_guard", "Anti-drift: hold column while finger is settling");
    rows.note(
        "Holds the piece in place while your finger is settling, so a tiny drift as you lift doesn't bump it a column. Recommended ON for small / "
        "handheld screens; turn OFF on large, clean screens for pure 1:1 tracking.");
    rows.section("TOUCH CONTROLS");
    rows.option("touch_scheme");
    rows.note("Drag to position: swipe to move, tap to rotate, flick down to hard-drop, flick up = self special.");
    rows.note(
        "Tap zones: tap/hold the board's left/right half to move (hold to repeat), swipe up to rotate, drag down to soft-drop, flick down to hard-drop.");
    rows.note("D-pad: on-screen buttons.");
    rows.note(
        "Assist: the AI marks its best spots in red — tap one to place there; start sliding to take over manually.");
    rows.option("touch_split", "Split controls to the bottom corners");
}
static void controls(Rows& rows) {
    rows.section("TIMING");
    if (is_phone()) {
        auto& calibrate = rows.button("calibrate", "Calibrate controls", Palette->NEON_CYAN);
        calibrate.pressed.connect(&calibrate, [&main = rows.main] { main.calibration->open(); });
        rows.note(
            "Pick buttons/D-pad (sets DAS / ARR / soft-drop) or touch swipe (deadzone + anti-drift), then fine-tune below.");
    }
    rows.option("das_ms", "DAS — repeat delay (ms)",
        "How long you hold a direction before the piece starts auto-repeating (sliding on its own). Lower = it repeats sooner / feels snappier; higher = you "
        "can tap without it running away. Typical 120–200 ms.");
    rows.option("arr_ms", "ARR — repeat rate (ms)",
        "Once auto-repeat starts, the gap between each step. Lower = the piece slides across the board faster; higher = slower and easier to control. "
        "Typical 15–40 ms.");
    rows.option("soft_drop_ms", "Soft drop (ms)",
        "How fast the piece falls while you hold Down (or drag downward). Lower = faster soft drop; higher = slower. Typical 20–60 ms.");
    rows.option("pad_ignores_arrows", "Controller: ignore keyboard arrow keys (fixes Steam Deck d-pad)");
    rows.note(
        "On a Steam Deck the d-pad also sends arrow keys, so a single press fires twice. Leave this ON when playing with a controller. Only affects "
        "gameplay while a controller is connected — keyboard-only play is unchanged.");
    rows.option("pad_swaps_sticks");
    rows.option("osk_mode");
    if (is_phone()) return touch_controls(rows);
    rows.section("CONTROLS  (click a key, then press the new key)");
    for (const auto& [action, label] : SettingsStore::ACTIONS) rows.key(action, tr(label));
}

// ---- Chat, online ----

static void add_emote_wheel(Rows& rows) {
    rows.section("EMOTE WHEEL");
    rows.note(tr(
        "Choose the emotes on the in-game wheel (hold %s, or push the right stick on a controller, during a match). Pick “— None —” to leave a slot "
        "empty. Emoji send as text every player can read.",
        key_name(Settings->keycode_for("emote_wheel"))));
    for (int slot = 0; slot < Options::QC_SLOTS; ++slot) rows.option(fmt("qc_slot_%d", slot));
    auto& reset = rows.button("qc_reset", "Reset wheel to defaults", Palette->NEON_CYAN);
    reset.pressed.connect(&reset, [&options = *rows.main.options] { options.reset_emotes(); });
    rows.main.options->follow(reset, {}, [&reset](const Value&) { reset.set_disabled(Settings->qc_slots.empty()); });
}
static void chat(Rows& rows) {
    rows.section("CHAT");
    rows.option("hide_game_chat", "Hide in-game chat (more room for the game)");
    rows.option("chat_font", "Chat font size");
    rows.option("modern_chat", "Modern chat style");
    rows.note("Grouped messages, coloured names, timestamps, avatars, reactions & mentions (off = classic <nick> log)");
    rows.option("partyline_style");
    rows.note(
        "Classic = chat + players + winlist columns. Modern Grouped = chat with a unified right sidebar. Thumb First / Top Tabs / Icon Rail = one panel at "
        "a time behind tabs (best for phones & Steam Deck).");
    rows.option("motd_mode", "MOTD display");
    rows.note(
        "Card = collapsible panel above the partyline; Popup = one-time window on join; Inline = let it scroll by. Reopen any time with the 📜 MOTD button.");
    rows.option("flash_taskbar", "Flash the taskbar on activity in the background");
    rows.note(
        "Chat, private messages, in-game messages and players joining, leaving or switching channels flash the taskbar button while Zelvarin isn't the "
        "active window. It stops as soon as you switch back.");
    rows.option("os_notify");
    rows.note(
        "A notification when a friend comes online or a starred room fills up, while Zelvarin is behind other windows. At most one every 90 seconds.");
    rows.option("chat_avatar_style", {}, "How your chat avatar (in the partyline) is drawn from your name.");
    rows.section("ENTRANCE");
    rows.option("cos_entrance", {}, "What the room reads when you come in.");
    add_emote_wheel(rows);
}
static void online(Rows& rows) {
    rows.section("ONLINE");
    rows.option("record_replays", "Record online games (replays)");
    rows.option("auto_reconnect", "Auto-reconnect after a dropped connection");
    rows.option("discord_rpc");
}

// ---- Looks ----

static void add_spectrum(Rows& rows) {   // dances in the chosen style
    auto& frame = rows.row({}).add<Panel>(
        Box{.fill = {0.03f, 0.02f, 0.07f}, .edge = Palette->NEON_CYAN.alpha(0.5f), .border = 1});
    frame.set_min_size({0, 56});
    auto& bars = frame.add<AudioViz>();
    bars.height_frac = 0.85f;
    bars.alpha = 0.6f;
}
static void looks(Rows& rows) {
    rows.section("LOOKS");
    rows.option("cos_block", {}, "How your own settled blocks look on the field.");
    rows.option("cos_arc", {}, "The trail your attacks arc across to opponents.");
    rows.option("cos_emblem", {}, "A small badge shown beside your name in the partyline.");
    rows.option("cos_avatar", {}, "The face beside what you write.");
    rows.option("cos_frame", {}, "A decorative animated border around your playfield.");
    rows.option("cos_banner", {}, "The picture behind your name on your player card.");
    rows.option("cos_garbage", {}, "How the garbage you send looks on other fields.");
    rows.option("cos_well", {}, "What moves behind your blocks.");
    rows.option("cos_finisher", {}, "What happens to the field of a player you knock out.");
    rows.option("cos_sting", {}, "What everybody hears when you win.");
    rows.option("cos_clear_fx", {}, "How cleared lines burst apart on your field.");
    rows.option("cos_drop_style", {}, "The trail left behind when you hard-drop a piece.");
    rows.option("cos_lock_style", {}, "The little pulse when a piece locks into place.");
    rows.option("cos_ghost_style", {}, "How the landing-preview ghost of your piece looks.");
    rows.option("cos_spawn_style", {}, "How a new piece materializes at the top of the field.");
    rows.option("cos_eq_style", "Equalizer style", "How the music dances behind the menus.");
    add_spectrum(rows);

    rows.section("YOUR NAME");
    rows.option("cos_name_style", {}, "Animated flair on your name in the partyline.");
    rows.section("YOUR FIELD");
    rows.option("cos_death_field", {}, "The board that paints itself across your field when you top out.");
    auto& design = rows.button("design", "Design a death field", Palette->NEON_CYAN);
    design.pressed.connect(&design, [&main = rows.main] { DeathFields::show_designer(main); });
    rows.note("Paint your own, or edit and share one.");
    rows.option("cos_win_flourish", {}, "A celebratory confetti burst across your field when you win.");
}

// ---- About ----

static void about(Rows& rows) {
    rows.section("HELP / ABOUT");
    rows.text(tr("Zelvarin  %s", version_text()), strong_ink());
    rows.text(
        "Clear lines to rain garbage on opponents; collect special blocks and unleash them on rivals (or yourself). Outlast everyone to win.",
        quiet_ink());
    const Map facts = graphics_facts();
    const std::string renderer = facts["compatible"].flag() ? "OpenGL ES 3.0" : "OpenGL 3.3";
    rows.text(tr("Renderer: %s · %s · %d×%d", renderer, facts["adapter"].text(), window.pixels().x, window.pixels().y),
        small_ink());
    const auto help = [&rows](const char* name, Text text, Color color, void (*open)(MainScreen&)) {
        auto& button = rows.button(name, std::move(text), color);
        button.pressed.connect(&button, [&main = rows.main, open] { open(main); });
    };
    help("howto", "How to Play", Palette->NEON_CYAN, [](MainScreen& main) { main.first_run->show_tutorial(); });
    help("practice", "Interactive Tutorial", Palette->NEON_CYAN, [](MainScreen& main) { main.lessons->start(); });
    help("tips", "Did you know?", Palette->NEON_YELLOW, [](MainScreen& main) { main.tips->show(); });
    if (Nudges::can_share())
        help("share", "Share Zelvarin", Palette->NEON_MAGENTA,
            [](MainScreen& main) { main.nudges->show_share_prompt(); });
    auto& news = rows.button("news", "What's new", Palette->NEON_MAGENTA);
    news.pressed.connect(&news, [&main = rows.main] { main.first_run->show_whats_new(); });
    if (const std::string site = site_url("/"); !site.empty()) {
        auto& home = rows.button("web", "Zelvarin on the web", Palette->NEON_CYAN);
        home.pressed.connect(&home, [site] { open_url(site); });
    }
    if (!WebLite::has("updater")) return;
    auto& ask = rows.button("check", "Check for updates", Palette->NEON_ORANGE);
    auto& told = rows.text(tr("Current version: %s", version_text()), quiet_ink());
    follow_update(rows.main, ask, told, rows.button("download", Text(), Palette->NEON_MAGENTA));
}

const SettingsPage SETTINGS_PAGES[9] = {
    {"Display", "display", display, {"appearance", "graphics"}},
    {"Effects", "effects", effects, {"gamefeel"}},
    {"Audio", "av", audio, {"audio"}},
    {"Gameplay", "gameplay", gameplay, {"gameplay"}},
    {"Controls", "game", controls, {"controls"}},
    {"Chat", "chat", chat, {"chat"}},
    {"Online", "online", online, {"system"}},
    {"Looks", "theme", looks, {"looks"}},
    {"About", "info", about},
};
