#include "ui/shell/option_rows.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/connect/carousel.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/settings/options.h"
#include "ui/shell/kit.h"

// ---- The catalogue, in the order of the pages

static std::vector<Option> languages() {
    std::vector<Option> all;
    for (const auto& [code, name] : LanguageStore::LANGS) all.push_back({std::string(code), std::string(name)});
    return all;
}
static std::vector<Option> text_sizes() {
    std::vector<Option> all;
    for (const int size : {12, 14, 16, 18, 20, 24, 28, 32}) all.push_back({std::to_string(size), fmt("%dpx", size)});
    return all;
}
static std::vector<Option> caps() {
    std::vector<Option> all;
    for (const int cap : DisplaySettings::FPS_CAP_VALUES) all.push_back({std::to_string(all.size()), cap > 0 ? std::to_string(cap) : tr("Auto")});
    return all;
}
static std::vector<Option> qualities() { return {{"high", tr("High")}, {"medium", tr("Medium")}, {"low", tr("Low")}, {"custom", tr("Custom")}}; }
static std::vector<Option> strengths() { return {{"0", tr("Off")}, {"1", tr("Subtle")}, {"2", tr("Full")}}; }
static bool desktop() { return !is_phone(); }

static constexpr OptionRow ROWS[] = {
    {"appearance", "theme", "Theme", "Every theme applies to the shell too.", {}, &Options::themes},
    {"appearance", "language", "Language", "Menus, settings and this screen.", {}, languages},
    {"appearance", "backdrop_hue", "Backdrop hue", "Turn the theme's backdrop a little warmer or cooler.", {-30, 30, 5, "%+d°"}},
    {"appearance", "ambience_level", "Ambience", "Floating pieces, grids and the equalizer.", {}, strengths},

    {"audio", "music_pct", "Music", "", {0, 100, 5, "%d%%"}},
    {"audio", "sfx_pct", "Effects", "", {0, 100, 5, "%d%%"}},
    {"audio", "music_theme", "Music from", "Any theme's soundtrack, in game and on the menus, whatever theme you look at.", {}, &Options::music_themes},
    {"audio", "announcer", "Announcer", "A voice for the countdown, rounds, knockouts, level-ups and 4-line clears."},
    {"audio", "ui_sounds", "Menu sounds", "Soft clicks and chirps as you move around the menus."},

    {"graphics", "gfx_quality", "Quality", "A preset for the effects and the backdrop.", {}, qualities},
    {"graphics", "fullscreen", "Fullscreen", "Alt+Enter toggles it any time."},
    {"graphics", "bg_effects", "Background effects", "The moving backdrop behind the menus and the game."},
    {"graphics", "crt_effect", "CRT filter", "Scanlines and a curved-glass glow."},
    {"graphics", "smooth_fall", "Smooth falling", "Pieces glide down between rows."},
    {"graphics", "smooth_slide", "Smooth sideways slide", "Pieces glide between columns."},
    {"graphics", "screen_shake", "Screen shake", "The board jolts on big clears and hits."},
    {"graphics", "show_fps", "Show FPS", "A frame counter on the playing field."},
    {"graphics", "vsync", "VSync", "Off can reduce input lag; on removes tearing.", {}, nullptr, desktop},
    {"graphics", "fps_cap_idx", "Frame cap", "Auto matches your display (60 on a Steam Deck).", {}, caps},

    {"chat", "chat_font", "Chat text size", "Partyline and in-game chat.", {}, text_sizes},
    {"chat", "modern_chat", "Modern partyline", "Grouping, nick colours, timestamps."},
    {"chat", "chat_sounds", "Notification sounds", "A ping for mentions and private messages."},
    {"chat", "auto_away", "Auto-away", "Marks you away after five minutes without a key or a tap in a lobby. Back on your next one."},
};
std::span<const OptionRow> option_rows() { return ROWS; }
const OptionRow* option_row(std::string_view key) {
    const auto found = std::find_if(std::begin(ROWS), std::end(ROWS), [key](const OptionRow& row) { return row.key == key; });
    return found == std::end(ROWS) ? nullptr : found;
}

static constexpr OptionGroup GROUPS[] = {
    {"appearance", "APPEARANCE", "Theme, skin, frame, effects", "theme", "Display"}, {"looks", "LOOKS", "Attack effects, emblems, piece styles", "spark", "Looks"},
    {"gamefeel", "GAME FEEL", "Trails, glow, jelly, popups", "piece", "Effects"}, {"controls", "CONTROLS", "Keys, touch, controller", "pad", "Controls"},
    {"gameplay", "GAMEPLAY", "Rotation, targeting, bots", "grid", "Gameplay"}, {"audio", "AUDIO", "Music and effects", "av", "Audio"},
    {"graphics", "GRAPHICS", "Quality, display, frame rate", "display", "Display"}, {"chat", "CHAT", "Layout, sounds, text size, emote wheel", "chat", "Chat"},
    {"system", "SYSTEM", "Reconnect, Discord, start screen", "globe", "Online"}, {"about", "ABOUT", "Version, what's new, updates", "info", "About"}};
std::span<const OptionGroup> option_groups() { return GROUPS; }

// ---- A row

static Row& add_words(Control& to, const OptionRow& row) {   // the line; what is set goes behind them
    auto& line = to.add<Row>(14);
    auto& words = text_column(line);
    words.add<Label>(tr(row.label), strong_ink(15)).set_overflow(Overflow::cut);
    if (*row.hint) add_wrapped(words, tr(row.hint), quiet_ink(13));
    return line;
}
static Label& add_value(Control& line) {
    Ink ink = strong_ink(15);
    ink.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    return line.add<Label>(Text(), ink);
}

static void add_slider(Control& to, Options& options, const OptionRow& row) {
    auto& place = to.add<Column>(6);
    place.expand();
    place.set_margin({14, 9, 14, 9});
    auto& value = add_value(add_words(place, row));
    auto& slider = place.add<Slider>(row.range.low, row.range.high, row.range.step, row.range.low);
    slider.name = row.key;
    slider.set_min_size({0, phone_or(34, 20)});
    const auto show = [&value, row](float now) { value.set_text(fmt(row.range.words, std::lround(now))); };
    options.follow(slider, row.key, [&slider, show](const Value& now) { slider.set_value(float(now.real())), show(float(now.real())); });
    slider.changed.connect(&slider, [&options, row, show](float now) {
        options.set(std::string(row.key), std::lround(now));
        show(now);
    });
    if (row.key == "sfx_pct") slider.settled.connect(&slider, [] { Audio->play_sfx("line"); });
}

void add_option_row(Control& to, MainScreen& main, const OptionRow& row) {
    Options& options = *main.options;
    const std::string key(row.key);
    if (row.range.step > 0) return add_slider(to, options, row);
    auto& button = to.add<Button>();
    button.name = key;
    button.expand();
    button.set_look(padded(row_look(), {14, 9, 14, 9}));
    button.set_min_size({0, 54});
    auto& line = add_words(button, row);
    if (row.choices) {
        auto& value = add_value(line);
        options.follow(button, key, [&value, row](const Value& now) {
            std::string name = now.text();
            for (const Option& choice : row.choices())
                if (choice.id == now.text()) name = choice.name;
            value.set_text(name + "  ▾");
        });
        button.pressed.connect(&button, [&main, &options, &button, row, key] {
            if (key == "theme") return main.carousel->open_themes();
            const std::vector<Option> choices = row.choices();
            std::vector<Item> items;
            int ticked = -1;
            for (const Option& choice : choices) {
                if (choice.id == options.value(key).text()) ticked = int(items.size());
                items.push_back({.text = choice.name, .disabled = choice.locked});
            }
            open_menu(button, items, {&button, [&options, key, choices](int at) { options.set(key, choices[size_t(at)].id); }}, ticked);
        });
    } else {
        auto& mark = line.add<CheckBox>();
        mark.set_focus_mode(Focus::none);
        mark.place(Align::end, Align::center);
        options.follow(mark, key, [&mark](const Value& on) { mark.set_on(on.flag()); });
        button.pressed.connect(&button, [&options, key] {
            const bool on = !options.value(key).flag();
            Audio->play_ui(on ? "toggle_on" : "toggle_off");
            options.set(key, on);
        });
    }
    press_through(button);
}
