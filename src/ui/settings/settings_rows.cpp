#include "ui/settings/settings_rows.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/scrolling.h"
#include "ui/settings/key_button.h"
#include "ui/settings/look_preview.h"

SettingsRows::SettingsRows(MainScreen& main, Column& page, Placed& placed)
    : main(main), _options(*main.options), _page(page), _placed(placed) {}

Column& SettingsRows::row(std::string name) {
    if (const OptionRow* const option = option_row(name)) _placed.insert(option->key);
    _last = &_page.add<Column>(4);
    _last->name = std::move(name);
    return *_last;
}
void SettingsRows::section(Text title) {
    auto& label = add_wrapped(row({}), std::move(title), section_ink());
    label.set_margin({0, _page.child_count() > 1 ? 14.f : 0.f, 0, 2});
}
void SettingsRows::note(Text words) {
    if (_last) add_wrapped(*_last, std::move(words), small_ink(phone_or(15, 12)));
}
Label& SettingsRows::text(Text words, Ink ink) { return add_wrapped(row({}), std::move(words), ink); }
Button& SettingsRows::button(std::string name, Text words, Color color) {
    return neon_button(row(std::move(name)), std::move(words), color);
}
void SettingsRows::key(const std::string& action, Text caption) {
    auto& button = _captioned(action, std::move(caption)).add<KeyButton>(main, action);
    button.set_min_size({150, 32});
}

Row& SettingsRows::_captioned(const std::string& name, Text caption) {
    auto& place = row(name);
    const bool narrow = is_phone() && scene.size().x < 560;   // the caption stands above the value there
    auto* line = narrow ? nullptr : &place.add<Row>(12);
    auto& label = add_wrapped(narrow ? static_cast<Control&>(place) : *line, std::move(caption), label_ink());
    if (narrow) return place.add<Row>(12);
    label.expand();
    label.place(Align::fill, Align::center);
    return *line;
}

// ---- Options of the table

void SettingsRows::option(std::string_view name, Text caption, Text help) {
    const OptionRow* const option = option_row(name);
    const std::string key(name);
    _last = nullptr;
    if (option) _placed.insert(option->key);
    if (option && !option->shown()) return;
    if (caption.shown.empty()) caption = Options::label(key);
    if (!option) return _choice(key, std::move(caption));
    switch (option->kind.is) {
        case OptionKind::toggle: return _check(key, std::move(caption));
        case OptionKind::slider: return _slider(*option, std::move(caption), std::move(help));
        case OptionKind::color: return _color(key, std::move(caption));
        default:
            help.shown.empty() ? _choice(key, std::move(caption)) : _look(key, std::move(caption), std::move(help));
    }
}
void SettingsRows::rest(std::string_view group) {
    for (const OptionRow& row : option_rows()) {
        if (row.group != group || _placed.contains(row.key)) continue;
        option(row.key);
        note(row.help());
    }
}

void SettingsRows::_check(const std::string& key, Text caption) {
    auto& box = row(key).add<CheckBox>(std::move(caption));
    box.set_overflow(Overflow::wrap);
    box.set_min_size({0, phone_or(44, 28)});
    _options.follow(box, key, [&box](const Value& on) { box.set_on(on.flag()); });
    box.toggled.connect(&box, [&options = _options, key](bool on) { options.set(key, on); });
}
void SettingsRows::_choice(const std::string& key, Text caption) {
    const std::vector<Option> picks = Options::options(key);
    std::vector<Item> items;
    for (const Option& pick : picks) items.push_back({.text = tr(pick.name), .tooltip = tr(pick.hint)});
    auto& list = _captioned(key, std::move(caption)).add<Choice>(std::move(items));
    list.expand();
    list.set_min_size({0, phone_or(48, 32)});
    const OptionRow* const option = option_row(key);
    const std::string usual = option ? SettingsStore::default_value(option->variable.variable).text() : "";
    _options.follow(list, key, [&list, picks, usual](const Value& value) {
        const auto place = [&picks](const std::string& id) {
            return std::find_if(picks.begin(), picks.end(), [&id](const Option& pick) { return pick.id == id; });
        };
        // A value that is not in the list shows as the default
        const auto now = place(value.text()), at = now == picks.end() ? place(usual) : now;
        list.set_picked(at == picks.end() ? 0 : int(at - picks.begin()));
    });
    list.chosen.connect(&list, [&options = _options, key, picks](int at) { options.set(key, picks[size_t(at)].id); });
}
void SettingsRows::_slider(const OptionRow& option, Text caption, Text help) {
    const auto& range = option.kind.range;
    auto& line = _captioned(std::string(option.key), caption);
    auto& bar = line.add<Slider>(range.low, range.high, range.step, range.low);
    bar.expand();
    bar.place(Align::fill, Align::center);
    auto& figure = line.add<Label>(Text(), strong_ink(phone_or(18, 13)));
    figure.set_min_size({46, phone_or(44, 28)});
    figure.set_align(Align::end);
    _options.follow(bar, option.key, [&bar, &figure, &options = _options, key = option.key](const Value& value) {
        bar.set_value(float(value.real()));
        figure.set_text(options.shown(key));
    });
    bar.changed.connect(&bar,
        [&options = _options, key = std::string(option.key)](float value) { options.set(key, std::lround(value)); });
    if (help.shown.empty()) return;
    // Left and right are the slider's: no pad would reach a button beside it
    if (pads.count() > 0) note(std::move(help));
    else info_button(line, *main.popups, std::move(caption), std::move(help));
}

// ---- Colours

static void open_color_picker(MainScreen& main, Text caption, Color now, std::function<void(Color)> set) {
    Dialog& dialog = main.popups->make_dialog(std::move(caption), Palette->NEON_CYAN);
    auto& picker = dialog.content().add<ColorPicker>(now);
    picker.picked.connect(&dialog, std::move(set));
    dialog.button("Done", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
}
void SettingsRows::_color(const std::string& key, Text caption) {
    const bool ghost = key == "ghost_color";
    // Shown until the player chooses a colour
    const Color usual = ghost ? Palette->NEON_CYAN : Color{0.4f, 0.47f, 0.66f};
    auto& line = _captioned(key, caption);
    auto& swatch = line.add<Button>();
    swatch.set_min_size({70, phone_or(44, 28)});
    auto& back = small_button(line, ghost ? tr("Use piece color") : tr("Default"));
    Label* const state = ghost ? &add_wrapped(*_last, {}, small_ink()) : nullptr;
    _options.follow(swatch, key, [&swatch, &back, state, usual](const Value& hex) {
        const Box box{
            .fill = from_hex(hex.text(), usual), .edge = Palette->TEXT_BRIGHT.alpha(0.6f), .radius = 5, .border = 1};
        swatch.set_look({.normal = {.box = box}});
        back.set_disabled(hex.text().empty());
        if (state) state->set_text(hex.text().empty() ? tr("✓ using piece color") : tr("✦ custom tint"));
    });
    swatch.pressed.connect(&swatch, [&main = main, &options = _options, caption, key, usual] {
        const Color now = from_hex(options.value(key).text(), usual);
        open_color_picker(main, caption, now, [&options, key](Color color) { options.set(key, color.hex()); });
    });
    back.pressed.connect(&back, [&options = _options, key] { options.set(key, ""); });
}

// ---- Looks

void SettingsRows::_look(const std::string& key, Text caption, Text help) {
    std::vector<Option> options = Options::options(key);
    auto& list = cos_picker(row(key), *main.popups,
        {.label = std::move(caption),
            .options = options,
            .current = _options.value(key).text(),
            .set = [&model = _options, key](const std::string& id) { model.set(key, id); },
            .preview = key,
            .help = std::move(help)});
    _options.follow(list, key, [&list, options = std::move(options)](const Value& id) {
        for (size_t i = 0; i < options.size(); ++i)
            if (options[i].id == id.text()) list.set_picked(int(i));
    });
    if (key == "cos_sting") list.chosen.connect(&list, [](int) { play_sting(Settings->cos_sting); });
}
