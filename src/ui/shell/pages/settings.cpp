#include "core/palette.h"
#include "core/settings.h"
#include "platform/system/system.h"
#include "ui/frame/screens.h"
#include "ui/settings/options.h"
#include "ui/shell/option_rows.h"
#include "ui/shell/pages.h"

namespace {

constexpr const char* QUICK[] = {"theme", "language", "music_pct", "sfx_pct", "gfx_quality", "fullscreen", "chat_font", "announcer"};

class SettingsPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
    std::string title() const override { return _group() ? tr(_group()->title) : ""; }
    std::vector<Tab> tabs() const override;

private:
    const OptionGroup* _group() const;
    void _add_rows(Control& to, const std::vector<const OptionRow*>&) const;
    void _add_overview(Control& to), _add_groups(Control& to), _search();
    std::string _summary(std::string_view group) const;
    std::string _query;
    Weak<Control> _found, _rest;
};

const OptionGroup* SettingsPage::_group() const {
    for (const OptionGroup& group : option_groups())
        if (what() == group.key) return &group;
    return nullptr;
}

std::vector<Tab> SettingsPage::tabs() const {
    std::vector<Tab> tabs;
    if (_group())
        for (const OptionGroup& group : option_groups()) tabs.push_back({tr(group.title), fmt("settings/%s", group.key)});
    return tabs;
}

Control* SettingsPage::build(Control& head, Control& body) {
    add_head(head);
    const OptionGroup* const group = _group();
    if (!group) {
        _add_overview(body);
        return nullptr;
    }
    std::vector<const OptionRow*> rows;
    for (const OptionRow& option : option_rows())
        if (option.group == group->key) rows.push_back(&option);
    if (!rows.empty()) _add_rows(body, rows);
    else {
        auto& more = neon_button(body, "Every option, including key capture and the rarer ones.", Palette->NEON_CYAN);
        more.pressed.connect(this, [this, tab = group->classic] { main.screens->show_settings(tab); });
    }
    return body.find(rows.empty() ? "" : rows.front()->key);
}

void SettingsPage::_add_rows(Control& to, const std::vector<const OptionRow*>& rows) const {
    auto& grid = add_card(to, {6, 6, 6, 6}).add<Grid>(shell.shape().stacked ? 1 : 2, Vec2{18, 2});
    for (const OptionRow* row : rows)
        if (!row->there || row->there()) add_option_row(grid, main, *row);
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
    std::vector<const OptionRow*> rows;
    for (const char* key : QUICK) rows.push_back(option_row(key));
    _add_rows(rest, rows);
    add_caption(rest, "ALL SETTINGS");
    _add_groups(rest);
    _search();
}
void SettingsPage::_add_groups(Control& to) {
    auto& grid = to.add<Grid>(shell.shape().stacked ? 2 : 5, Vec2{10, 10});
    for (const OptionGroup& group : option_groups()) {
        auto& tile = grid.add<Button>();
        tile.name = group.key;
        tile.expand();
        tile.set_look(padded(small_look(), {14, 12, 14, 12}));
        tile.set_min_size({0, 118});
        auto& words = tile.add<Column>(4);
        auto& first = words.add<Row>(8);
        first.add<Label>(tr(group.title), title_ink(16)).expand();
        first.add<IconGlyph>(group.sign, legible(Palette->NEON_CYAN, Palette->BG_PANEL).alpha(0.8f)).set_min_size({24, 24});
        add_wrapped(words, tr(group.blurb), quiet_ink(13));
        words.add().expand();
        auto& now = words.add<Label>(Text(), strong_ink(13));
        now.set_overflow(Overflow::cut);
        main.options->follow(now, {}, [this, &now, key = std::string_view(group.key)](const Value&) { now.set_text(_summary(key)); });
        press_through(tile);
        tile.pressed.connect(this, [this, key = std::string(group.key)] { shell.go("settings/" + key); });
    }
}
std::string SettingsPage::_summary(std::string_view group) const {   // how it is set now
    const auto percent = [](double part) { return int(std::lround(100 * part)); };
    if (group == "appearance") return tr(Palette->current_theme);
    if (group == "gamefeel") return Settings->effects_enabled ? tr("Effects on") : tr("Effects off");
    if (group == "audio") return tr("Music %d · Effects %d", percent(Settings->music_volume), percent(Settings->sfx_volume));
    if (group == "graphics") return tr(title_case(detect_gfx_quality())) + "  ·  " + (Settings->fps_cap > 0 ? tr("%d fps", Settings->fps_cap) : tr("no frame cap"));
    if (group == "chat") return fmt("%dpx", Settings->chat_font_size);
    if (group == "system") return Settings->auto_reconnect ? tr("Auto-reconnect on") : tr("Auto-reconnect off");
    if (group == "controls") return is_phone() ? "" : tr("Keyboard and controller");
    return {};
}
void SettingsPage::_search() {
    const std::string wanted = lower(trim(_query));
    _found->clear();
    _rest->set_visible(wanted.empty());
    if (wanted.empty()) return;
    std::vector<const OptionRow*> found;
    for (const OptionRow& row : option_rows())
        if (lower(tr(row.label) + " " + tr(row.hint)).find(wanted) != std::string::npos) found.push_back(&row);
    if (!found.empty()) return _add_rows(*_found, found);
    add_note(*_found, tr("Nothing in the shell's settings matches \"%s\". The classic panel has the rest.", trim(_query)));
}

}

std::unique_ptr<Page> settings_page(Shell& shell) { return std::make_unique<SettingsPage>(shell); }
