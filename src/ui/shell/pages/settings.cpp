#include "core/palette.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include "platform/system/system.h"
#include "ui/frame/input_router.h"
#include "ui/frame/version_check.h"
#include "ui/settings/gfx_quality.h"
#include "ui/settings/options.h"
#include "ui/shell/option_rows.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/settings_parts.h"
#include "ui/shell/pages/settings_pictures.h"

namespace {

constexpr const char* QUICK[] = {
    "theme", "language", "music_pct", "sfx_pct", "gfx_quality", "fullscreen", "chat_font", "touch_scheme"};

class SettingsPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
    void closed() override {
        // Ends the wait for a new key, whose button goes away with the page
        if (main.input_router->capturing()) main.input_router->capture_key({}, {});
    }
    std::string title() const override { return _group() ? tr(_group()->title) : ""; }
    std::vector<Tab> tabs() const override;

private:
    std::optional<OptionGroup> _group() const;
    Control& _add_grid(Control& to) const;
    void _add_group(Control& to, const OptionGroup&), _add_keys(Control& to),
        _add_reset(Control& to, const OptionGroup&);
    void _add_overview(Control& to), _add_groups(Control& to), _search();
    bool _add_found(Control& to, const OptionGroup&, const std::string& wanted) const;
    std::string _summary(std::string_view group) const;
    std::string _query;
    Weak<Control> _found, _rest;
};

std::optional<OptionGroup> SettingsPage::_group() const {
    for (const OptionGroup& group : option_groups())
        if (what() == group.key) return group;
    return {};
}
std::vector<Tab> SettingsPage::tabs() const {
    std::vector<Tab> tabs;
    if (_group())
        for (const OptionGroup& group : option_groups())
            tabs.push_back({tr(group.title), fmt("settings/%s", group.key)});
    return tabs;
}
Control* SettingsPage::build(Control& head, Control& body) {
    add_head(head);
    const auto group = _group();
    if (group) _add_group(body, *group);
    else _add_overview(body);
    return group ? first_stop(body) : nullptr;
}
Control& SettingsPage::_add_grid(Control& to) const {
    return add_card(to, {6, 6, 6, 6}).add<Grid>(shell.shape().single ? 1 : 2, Vec2{18, 2});
}

// ---- A group

void SettingsPage::_add_group(Control& to, const OptionGroup& known) {
    const std::string_view group = known.key;
    if (group == "about") add_about(to, shell);
    if (group == "gamefeel")
        show_while(
            *add_note(to, "Visual effects are off, so the rest of this group does nothing until you turn them back on.")
                .parent(),
            [] { return !Settings->effects_enabled; });
    Control* grid = nullptr;
    const auto place = [&](const char* section) -> Control& {
        if (section) add_caption(to, tr(section));
        if (section || !grid) grid = &_add_grid(to);
        return *grid;
    };
    for (const OptionRow& row : option_rows()) {
        if (row.group != group || !row.shown()) continue;
        Control& cell = place(row.section).add();
        cell.expand();
        add_option_row(cell, shell, row);
        if (group == "gamefeel" && row.key != "effects")
            follow(
                cell, [] { return Settings->effects_enabled; },
                [&cell](bool on) { cell.set_tint(Color().alpha(on ? 1 : 0.45f)); });
    }
    if (group == "controls") _add_keys(to), grid = nullptr;
    for (const ActionRow& row : action_rows())
        if (row.group == group && row.shown()) add_action_row(place(row.section), shell, row);
    if (group == "about" && WebLite::has("updater")) add_update_state(place(nullptr), shell);
    const auto resets = [group](const OptionRow& row) { return row.group == group && Options::resets(row); };
    // "gamefeel" has a reset of its own
    if (group != "gamefeel" && std::any_of(option_rows().begin(), option_rows().end(), resets))
        _add_reset(place(nullptr), known);

    // Some rows exist only while another option is on, or with a pad
    pads.changed.connect(&to, [this] { shell.refresh(); });
    const auto state = [] { return std::pair(Settings->multimesh_field, pads.count() > 0); };
    follow(to, state, [this, built = state()](const auto& now) {
        if (now != built) later(this, [this] { shell.rebuild_page(); });
    });
}
void SettingsPage::_add_keys(Control& to) {
    if (!is_phone() || pads.count() > 0) {
        add_note(to, "Tap a button, then press the one you want on the controller. Start cancels.");
        auto& grid = _add_grid(to);
        for (const std::string& action : SettingsStore::PAD_ACTIONS) add_key_row(grid, shell, action, true);
    }
    if (is_phone()) return;
    add_caption(to, "KEYBOARD");
    add_note(to, "Tap a key, then press the new one. Hold to put back its default. Esc cancels.");
    for (const KeySection& section : key_sections()) {
        add_caption(to, tr(section.title));
        auto& grid = _add_grid(to);
        for (const std::string& action : section.actions) add_key_row(grid, shell, action);
    }
}
void SettingsPage::_add_reset(Control& to, const OptionGroup& group) {
    auto& button = add_action(to, tr("Reset %s to defaults", title_case(tr(group.title))),
        "Puts every setting on this page back as it was on a fresh install.", "Reset");
    button.name = "reset";
    press_twice(button, "Sure?", [this, key = group.key] { main.options->reset_group(key); });
    main.options->follow(button, {},
        [this, &button, key = group.key](const Value&) { button.set_disabled(main.options->is_reset(key)); });
}

// ---- The overview

void SettingsPage::_add_overview(Control& to) {
    auto& search = to.add<TextField>(_query);
    search.name = "search";
    search.set_hint("Search settings");
    search.set_clearable(true);
    search.edited.connect(this, [this](const std::string& query) { _query = query, _search(); });
    _found = to.add<Column>(12);
    auto& rest = to.add<Column>(12);
    _rest = rest;
    add_caption(rest, "QUICK SETTINGS");
    auto& grid = _add_grid(rest);
    for (const char* key : QUICK)
        if (option_row(key)->shown()) add_option_row(grid, shell, *option_row(key));
    add_caption(rest, "ALL SETTINGS");
    _add_groups(rest);
    _search();
}
void SettingsPage::_add_groups(Control& to) {
    const float room = scene.size().x - (shell.shape().rail_below ? 30 : 150);
    auto& grid = to.add<Grid>(std::clamp(int(room / 170), 2, 5), Vec2{10, 10});
    for (const OptionGroup& group : option_groups()) {
        auto& tile = grid.add<Button>();
        tile.name = group.key;
        tile.expand();
        tile.set_look(padded(small_look(), {10, 8, 10, 8}));
        auto& words = tile.add<Column>(2);
        add_group_picture(words, shell, group.key).set_margin({0, 0, 0, 3});
        words.add<Label>(tr(group.title), title_ink(16)).set_overflow(Overflow::cut);
        add_wrapped(words, tr(group.blurb), quiet_ink(13));
        words.add().expand();
        auto& now = add_wrapped(words, Text(), strong_ink(13));
        main.options->follow(
            now, {}, [this, &now, key = std::string_view(group.key)](const Value&) { now.set_text(_summary(key)); });
        press_through(tile);
        tile.pressed.connect(this, [this, key = std::string(group.key)] { shell.go("settings/" + key); });
    }
}
// The line on a group's tile that tells what is chosen
std::string SettingsPage::_summary(std::string_view group) const {
    const Options& options = *main.options;
    if (group == "appearance")
        return tr(Palette->current_theme) + (Settings->effects_enabled ? "" : "  ·  " + tr("effects off"));
    if (group == "gamefeel") return Settings->effects_enabled ? tr("Effects on") : tr("Effects off");
    if (group == "controls") return is_phone() ? options.shown("touch_scheme") : tr("Keyboard and controller");
    if (group == "gameplay") return tr("Bots: %s", options.shown("bot_difficulty"));
    if (group == "audio")
        return tr("Music %d · Effects %d", options.value("music_pct").integer(), options.value("sfx_pct").integer())
             + (Settings->music_theme.empty() ? "" : " · " + tr(Settings->music_theme));
    if (group == "graphics")
        return options.shown("gfx_quality") + "  ·  "
             + (Settings->fps_cap > 0 ? tr("%d fps", Settings->fps_cap) : tr("no frame cap"));
    if (group == "chat") return options.shown("partyline_style") + "  ·  " + options.shown("chat_font");
    if (group == "system") return Settings->auto_reconnect ? tr("Auto-reconnect on") : tr("Auto-reconnect off");
    return group == "about" ? VersionCheck::APP_VERSION : "";
}

// ---- The search, in English and in the player's language

void SettingsPage::_search() {
    const std::string wanted = lower(trim(_query));
    _found->clear();
    _rest->set_visible(wanted.empty());
    if (wanted.empty()) return;
    bool any = false;
    for (const OptionGroup& group : option_groups()) any |= _add_found(*_found, group, wanted);
    if (!any)
        add_note(*_found,
            tr("Nothing in the shell's settings matches \"%s\". The classic panel has the rest.", trim(_query)));
}
bool SettingsPage::_add_found(Control& to, const OptionGroup& group, const std::string& wanted) const {
    Control* grid = nullptr;
    const auto place = [&]() -> Control& {
        if (!grid) add_caption(to, tr(group.title)), grid = &_add_grid(to);
        return *grid;
    };
    const auto fits = [&wanted](const std::string& label, const std::string& more) {
        return lower(fmt("%s %s %s %s", label, tr(label), more, tr(more))).find(wanted) != std::string::npos;
    };
    for (const OptionRow& row : option_rows())
        if (row.group == group.key && row.shown()
            && fits(row.label, row.help() + " " + row.hint + " " + main.options->shown(row.key)))
            add_option_row(place(), shell, row);
    for (const ActionRow& row : action_rows())
        if (row.group == group.key && row.shown() && fits(row.label, row.hint)) add_action_row(place(), shell, row);
    if (group.key == std::string_view("controls") && !is_phone())
        for (const auto& [action, label] : SettingsStore::ACTIONS)
            if (fits(label, "")) add_key_row(place(), shell, action);
    return grid;
}

}

std::unique_ptr<Page> settings_page(Shell& shell) { return std::make_unique<SettingsPage>(shell); }
