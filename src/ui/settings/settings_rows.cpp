#include "ui/settings/settings_rows.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "platform/system/system.h"
#include "ui/frame/input_router.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/kit/scrolling.h"

SettingsRows::SettingsRows(MainScreen& main, Column& page) : main(main), _options(*main.options), _page(page) {}

Column& SettingsRows::row(std::string name) {
    _last = &_page.add<Column>(4);
    _last->name = std::move(name);
    return *_last;
}
void SettingsRows::section(Text title) {
    auto& label = add_wrapped(row({}), std::move(title), section_ink());
    label.set_margin({0, _page.child_count() > 1 ? 14.f : 0.f, 0, 2});
}
void SettingsRows::note(Text words) { add_wrapped(*_last, std::move(words), small_ink(phone_or(15, 12))); }
Label& SettingsRows::text(Text words, Ink ink) { return add_wrapped(row({}), std::move(words), ink); }
Button& SettingsRows::button(std::string name, Text words, Color color) { return neon_button(row(std::move(name)), std::move(words), color); }

template <class T> void SettingsRows::_bind(T& control, std::string key, std::function<void(const Value&)> show) {
    _options.follow(control, key, std::move(show));
}
Row& SettingsRows::_captioned(const std::string& name, Text caption) {
    auto& place = row(name);
    const bool narrow = is_phone() && scene.size().x < 560;      // there it stands above the value
    auto* line = narrow ? nullptr : &place.add<Row>(12);
    auto& label = add_wrapped(narrow ? static_cast<Control&>(place) : *line, std::move(caption), label_ink());
    if (narrow) return place.add<Row>(12);
    label.expand();
    label.place(Align::fill, Align::center);
    return *line;
}

// ---- Values ----

CheckBox& SettingsRows::check(const std::string& key, Text caption) {
    auto& box = row(key).add<CheckBox>(std::move(caption));
    box.set_overflow(Overflow::wrap);
    box.set_min_size({0, phone_or(44, 28)});
    _bind(box, key, [&box](const Value& on) { box.set_on(on.flag()); });
    box.toggled.connect(&box, [&options = _options, key](bool on) { options.set(key, on); });
    return box;
}
Choice& SettingsRows::choice(const std::string& key, Text caption, const std::vector<Pick>& picks) {
    std::vector<Item> items;
    for (const Pick& pick : picks) items.push_back({.text = pick.caption});
    auto& list = _captioned(key, std::move(caption)).add<Choice>(std::move(items));
    list.expand();
    list.set_min_size({0, phone_or(48, 32)});
    _bind(list, key, [&list, picks](const Value& value) {
        const auto at = std::find_if(picks.begin(), picks.end(), [&](const Pick& pick) { return pick.value.text() == value.text(); });
        list.set_picked(at == picks.end() ? 0 : int(at - picks.begin()));
    });
    list.chosen.connect(&list, [&options = _options, key, picks](int at) { options.set(key, picks[size_t(at)].value); });
    return list;
}
Slider& SettingsRows::slider(const std::string& key, Text caption, Range range, Text help) {
    auto& line = _captioned(key, caption);
    auto& bar = line.add<Slider>(range.low, range.high, range.step, range.low);
    bar.expand();
    bar.place(Align::fill, Align::center);
    auto& figure = line.add<Label>(Text(), strong_ink(phone_or(18, 13)));
    figure.set_min_size({46, phone_or(44, 28)});
    figure.set_align(Align::end);
    const auto show = [&figure, range](float value) { figure.set_text(fmt(range.words, value * range.unit)); };
    _bind(bar, key, [&bar, show](const Value& value) {
        bar.set_value(float(value.real()));
        show(float(value.real()));
    });
    bar.changed.connect(&bar, [&options = _options, key, show](float value) {
        options.set(key, std::lround(value));
        show(value);
    });
    if (!help.shown.empty()) info_button(line, *main.popups, std::move(caption), std::move(help));
    return bar;
}

// ---- Colours ----

static void open_color_picker(MainScreen& main, Text caption, Color now, std::function<void(Color)> set) {
    Dialog& dialog = main.popups->make_dialog(std::move(caption), Palette->NEON_CYAN);
    auto& picker = dialog.content().add<ColorPicker>(now);
    picker.picked.connect(&dialog, std::move(set));
    dialog.button("Done", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
}
void SettingsRows::color(const std::string& key, Text caption, const Tint& tint) {
    auto& line = _captioned(key, caption);
    auto& swatch = line.add<Button>();
    swatch.set_min_size({70, phone_or(44, 28)});
    auto& back = small_button(line, tint.back);
    Label* const state = tint.plain.shown.empty() ? nullptr : &add_wrapped(*_last, {}, small_ink());
    _bind(swatch, key, [&swatch, &back, state, tint](const Value& hex) {
        const bool custom = !hex.text().empty();
        const Box box{.fill = from_hex(hex.text(), tint.otherwise), .edge = Palette->TEXT_BRIGHT.alpha(0.6f), .radius = 5, .border = 1};
        swatch.set_look({.normal = {.box = box}});
        back.set_disabled(!custom);
        if (state) state->set_text(custom ? tint.custom : tint.plain);
    });
    swatch.pressed.connect(&swatch, [&main = main, &options = _options, caption, key, tint] {
        const Color now = from_hex(options.value(key).text(), tint.otherwise);
        open_color_picker(main, caption, now, [&options, key](Color color) { options.set(key, color.hex()); });
    });
    back.pressed.connect(&back, [&options = _options, key] { options.set(key, ""); });
}

// ---- Looks ----

Choice& SettingsRows::look(const std::string& key, Text caption, std::vector<Option> options, Text help) {
    auto& list = cos_picker(row(key), *main.popups, {.label = std::move(caption), .options = options, .current = _options.value(key).text(),
        .set = [&model = _options, key](const std::string& id) { model.set(key, id); }, .preview = key, .help = std::move(help)});
    _bind(list, key, [&list, options = std::move(options)](const Value& id) {
        for (size_t i = 0; i < options.size(); ++i)
            if (options[i].id == id.text()) list.set_picked(int(i));
    });
    return list;
}

// ---- Keys ----

void SettingsRows::key(const std::string& action, Text caption) {
    auto& button = _captioned(action, std::move(caption)).add<KeyButton>(main, action);
    button.set_min_size({150, 32});
}
KeyButton::KeyButton(MainScreen& main, std::string action) : _main(main), _action(std::move(action)) {
    set_tooltip("Click, then press the new key. Hold to put back the default.");
    went_down.connect(this, [this] {
        _was_reset = false;
        _hold = after_ms(this, HOLD_MS, [this] { _reset(); });
    });
    went_up.connect(this, [this] { _hold.stop(); });
    _show();
}
void KeyButton::_show() { set_text(key_name(Settings->keycode_for(_action))); }
void KeyButton::press() {
    Button::press();
    if (_was_reset) return;                        // it was held: this is its end
    _main.input_router->capture_key(_action, {this, &KeyButton::_show});
    set_text("press a key…");
}
void KeyButton::_reset() {
    if (!shown()) return;
    _was_reset = true;
    _main.input_router->capture_key({}, {});       // ends one that waits
    Settings->keybinds.erase(_action);
    Settings->refresh_input_map();
    Settings->save_settings();
    _show();
    const auto& all = SettingsStore::ACTIONS;
    const auto known = std::find_if(all.begin(), all.end(), [this](const auto& each) { return each.action == _action; });
    _main.toasts->notice("⌨", tr("%s: back to its default key", known == all.end() ? _action : tr(known->label)), Palette->NEON_CYAN);
}
