#include "ui/shell/option_rows.h"
#include "core/audio.h"
#include "core/palette.h"
#include "core/web_lite.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/settings/options.h"
#include "ui/shell/kit.h"
#include "ui/shell/shell.h"

std::vector<OptionGroup> option_groups() {
    const bool lite = WebLite::on();
    std::vector<OptionGroup> all{
        {"appearance", "APPEARANCE", lite ? "Theme, backdrop, ambience" : "Theme, skin, frame, effects"},
        {"looks", "LOOKS", "Attack effects, emblems, piece styles"},
        {"gamefeel", "GAME FEEL", "Trails, glow, jelly, popups"}, {"controls", "CONTROLS", "Keys, touch, controller"},
        {"gameplay", "GAMEPLAY", "Rotation, targeting, bots"}, {"audio", "AUDIO", "Music and effects"},
        {"graphics", "GRAPHICS", "Quality, display, frame rate"},
        {"chat", "CHAT", "Layout, sounds, text size, emote wheel"},
        {"system", "SYSTEM", lite ? "Reconnect" : "Reconnect, Discord, start screen"},
        {"about", "ABOUT", "Version, what's new, updates"}};
    if (lite) std::erase_if(all, [](const OptionGroup& group) { return group.key == std::string_view("looks"); });
    return all;
}

// ---- Parts of the rows

static const Sides ROW_INNER{14, 9, 14, 9};

static Control& add_words(Control& to, Text label, Text hint) {   // returns the line, to which the value is added
    // A phone with large texts, on which a long value gets a line of its own
    const bool narrow = scene.size().x < 380;
    Control& line = narrow ? static_cast<Control&>(to.add<Flow>(Vec2{14, 4})) : to.add<Row>(14);
    auto& words = text_column(line);
    if (narrow) words.set_min_size({130, 0});
    add_wrapped(words, std::move(label), strong_ink(15));
    if (!hint.shown.empty()) add_wrapped(words, std::move(hint), quiet_ink(13));
    return line;
}
static Label& add_value(Control& line, Text value = {}) {
    Ink ink = strong_ink(15);
    ink.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    auto& label = line.add<Label>(std::move(value), ink);
    label.set_align(Align::end);
    return label;
}
static Button& add_press_row(Control& to) {
    auto& button = to.add<Button>();
    button.expand();
    button.set_look(padded(row_look(), ROW_INNER));
    button.set_min_size({0, 54});
    return button;
}
Button& add_setting(Control& to, Text label, Text hint, Text value) {
    auto& button = add_press_row(to);
    add_value(add_words(button, std::move(label), std::move(hint)), std::move(value));
    press_through(button);
    return button;
}
Button& add_action(Control& to, Text label, Text hint, Text action) {
    auto& place = to.add<Column>();
    place.expand();
    place.set_margin(ROW_INNER);
    place.set_min_size({0, 54});
    return row_button(add_words(place, std::move(label), std::move(hint)), std::move(action));
}

// ---- Options

static void add_slider(Control& to, Options& options, const OptionRow& row) {
    auto& place = to.add<Column>(6);
    place.expand();
    place.set_margin(ROW_INNER);
    auto& value = add_value(add_words(place, Options::label(row.key), row.help()));
    const auto& range = row.kind.range;
    auto& slider = place.add<Slider>(range.low, range.high, range.step, range.low);
    slider.name = row.key;
    slider.set_min_size({0, phone_or(34, 20)});
    options.follow(slider, row.key, [&slider, &value, &options, key = row.key](const Value& now) {
        slider.set_value(float(now.real()));
        value.set_text(options.shown(key));
    });
    slider.changed.connect(
        &slider, [&options, key = std::string(row.key)](float now) { options.set(key, std::lround(now)); });
    if (row.key == "sfx_pct") slider.settled.connect(&slider, [] { Audio->play_sfx("line"); });
}
static void add_switch(Button& button, Control& line, Options& options, const std::string& key) {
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
static void choose_next(Options& options, const std::string& key) {
    const std::vector<Option> all = Options::options(key);
    const std::string now = options.value(key).text();
    const auto at = std::find_if(all.begin(), all.end(), [&now](const Option& option) { return option.id == now; });
    const size_t next = at == all.end() ? 1 : size_t(at - all.begin()) + 1;
    options.set(key, all[next % all.size()].id);
}

void add_option_row(Control& to, Shell& shell, const OptionRow& row) {
    Options& options = *shell.main.options;
    if (row.kind.is == OptionKind::slider) return add_slider(to, options, row);
    const std::string key(row.key);
    auto& button = add_press_row(to);
    button.name = key;
    auto& line = add_words(button, Options::label(key), row.help());
    if (row.kind.is == OptionKind::toggle) add_switch(button, line, options, key);
    else {
        auto& value = add_value(line);
        const char* const sign = row.kind.is == OptionKind::cycle ? "" : "  ›";
        options.follow(value, key, [&value, &options, key, sign, last = Value()](const Value& now) mutable {
            // Only after a change, because the name has to be found in a long list
            if (!(std::exchange(last, now) == now)) value.set_text(options.shown(key) + sign);
        });
        if (row.kind.is == OptionKind::cycle)
            button.pressed.connect(&button, [&options, key] { choose_next(options, key); });
        else button.pressed.connect(&button, [&shell, key] { shell.go("picker/" + key); });
    }
    press_through(button);
}
