#include "ui/settings/settings_ui.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/frame/input_router.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/chrome.h"
#include "ui/kit/decor.h"

// ---- The card and its places ----

namespace {
// Width of the rows; gap between the rail's buttons; their least side; width of their names
constexpr float ROWS = 480, GAP = 6, LEAST_BUTTON = 32, NAMES = 220;

class SettingsCard : public Control {   // over a dimmed screen; a tap beside it leaves
public:
    explicit SettingsCard(Action<> on_leave) : _on_leave(std::move(on_leave)) {
        set_skin(dialog_skin());
        set_pointer(Pointer::stop);
        Box box = dialog_box(Palette->NEON_CYAN);
        box.inner = 0;
        _card = &add<Panel>(box);
        _card->set_pointer(Pointer::stop);
        add_panel_glow(*_card, Palette->NEON_CYAN, 14);
        const bool classic = classic_chrome();
        _column = &(classic ? add_title_bar(*_card, "SETTINGS").rest : *_card).add<Column>(10);
        _column->set_margin(16);
        head = &_column->add<Column>(10);
        if (!classic) head->add<Label>("SETTINGS", dialog_ink(Palette->NEON_CYAN)).set_align(Align::center);
        _body = &_column->add<Row>(10);
        _body->expand();
        rail = &_body->add<Row>(GAP);
        pages = &_body->add();
        pages->expand();
    }
    Column& column() { return *_column; }
    Control *head, *rail, *pages;

protected:
    void draw(Canvas& c) override { c.fill({{}, size()}, {0, 0, 0, 0.6f}); }
    void handle(Event& e) override {
        if (e.kind == Event::press) _pressed = e.at;
        if (e.kind == Event::release && e.button == 1 && (e.at - _pressed).length() < 16) _on_leave();
    }
    void arrange() override {   // the rail stands beside the pages, or above them where the window is low or narrow
        const float count = float(rail->child_count()), gaps = GAP * (count - 1), button = phone_or(56, 46),
                    sides = phone_or(48, 16) + phone_or(90, 120);
        const float height = std::max(280.f, size().y - phone_or(100, 56));
        const bool above = button * count + gaps > height - phone_or(150, 120) || size().x < ROWS + button + 34;
        const float width = std::min(ROWS + sides + phone_or(18, 11) + (above ? 0 : button + 10), size().x - 24);
        const float side = above ? std::clamp(std::floor((width - 36 - gaps) / count), LEAST_BUTTON, button) : button;
        const bool named = !above && !is_phone() && size().x >= width + NAMES;
        for (Control* each : rail->children()) _arrange_tab(static_cast<Toggle&>(*each), side, named);
        _body->set_way(above ? Strip::down : Strip::across);
        static_cast<Strip*>(rail)->set_way(above ? Strip::across : Strip::down);
        const float all = width + (named ? rail->min_width() - side : 0);
        _card->set_rect({std::floor((size().x - all) / 2), std::floor((size().y - height) / 2), all, height});
    }

private:
    static void _arrange_tab(Toggle& tab, float side, bool named) {
        tab.set_min_size({side, side});
        tab.set_text(named ? tr(tab.name) : std::string());
        tab.set_tooltip(named ? std::string() : tr(tab.name));
        tab.set_align(named ? Align::start : Align::center);
    }

    Action<> _on_leave;
    Vec2 _pressed{-100, -100};
    Panel* _card;
    Column* _column;
    Row* _body;
};

std::string words_in(Control& row) {
    std::string all;
    row.walk([&](Control& part) {
        if (!part.visible() && &part != &row) return false;
        if (const auto* label = dynamic_cast<Label*>(&part)) all += label->text() + " ";
        if (const auto* button = dynamic_cast<Button*>(&part)) all += button->text() + " ";
        return true;
    });
    return lower(all);
}
}

// ---- Building ----

SettingsUI::SettingsUI(MainScreen& main) : frame_rate(main), _main(main) {
    scene.focus_moved.connect(this, [this](Control* focus) {
        if (!focus || !_card || !_card->contains(focus)) return;
        for (Control* each = focus; each && each != _card.get(); each = each->parent())
            if (!each->name.empty()) return void(_focused = each->name);
        _focused.clear();
    });
}
float SettingsUI::scale() const { return menu_scale(); }
bool SettingsUI::fits_window() const { return phone_is_upright() == _upright; }

void SettingsUI::build(Control&) {
    _tabs.clear();
    if (!showing()) return;
    _fill();
    _go_where_it_was();
}
void SettingsUI::_fill() {
    _upright = phone_is_upright();
    auto& card = panel()->add<SettingsCard>(Action<>(this, [this] { back(); }));
    _card = card;
    _add_head(*card.head);
    SettingsRows::Placed placed;
    for (const SettingsPage& page : SETTINGS_PAGES) _add_tab(page, *card.rail, *card.pages, placed);
    for (const Tab& tab : _tabs)
        for (const std::string_view group : tab.page->groups) SettingsRows(_main, *tab.rows, placed).rest(group);
    auto& leave = neon_button(card.column(), "SAVE & BACK", Palette->NEON_CYAN, true);
    leave.set_min_size({0, 40});
    leave.pressed.connect(this, [this] { back(); });
}
void SettingsUI::_add_head(Control& to) {
    _search = &to.add<TextField>();
    _search->set_hint(LanguageStore::split_lead_emoji(tr("🔍  Search settings…")).second);
    _search->set_clearable(true);
    _search->set_min_size({0, phone_or(44, 0)});
    _search->edited.connect(this, &SettingsUI::search);
    _nothing = &add_wrapped(to, {}, quiet_ink());
    _nothing->set_visible(false);
}
void SettingsUI::_add_tab(const SettingsPage& page, Control& rail, Control& pages, SettingsRows::Placed& placed) {
    auto& button = rail.add<Toggle>();
    button.name = page.title;
    Look look = tab_look();
    const bool narrow = scene.size().x < ROWS + 90;   // nine tabs share the width
    if (narrow) look.normal.box->inner = 4;
    button.set_look(look);
    button.set_group(&rail);
    set_sign(button, std::string(page.sign), narrow ? 24 : phone_or(30, 24));
    button.pressed.connect(this, [this, title = std::string(page.title)] { open_tab(title); });
    const auto [area, rows] = scroll_column(pages, 8);
    rows.set_margin({phone_or(24, 16), 0, phone_or(24, 16), 12});
    attach_scroll_hint(area);
    area.moved.connect(this, [this, &area = area] {
        if (area.visible()) _scrolled = area.offset().y;
    });
    SettingsRows fill(_main, rows, placed);
    page.fill(fill);
    _tabs.push_back({&page, &area, &rows, &button});
    const bool open = _tabs.size() - 1 == _open;
    area.set_visible(open);
    button.set_on(open);
}
void SettingsUI::_go_where_it_was() {
    if (!_query.empty()) {
        const size_t open = _open;
        _search->set_text(_query);
        search(_query);
        open_tab(std::string(_tabs[open].page->title));
    }
    later(_card.get(), [this, scrolled = _scrolled, focused = _focused] {
        Control* const row = focused.empty() ? nullptr : _card->find(focused);
        if (Control* const stop = row && !takes_focus(*row) ? first_stop(*row) : row) stop->take_focus();
        _tabs[_open].area->set_offset({0, scrolled});
    });
}

// ---- Coming and going ----

void SettingsUI::opened() {
    _query.clear();
    _fill();
    focus_first(*_tabs[_open].rows);
}
void SettingsUI::closed() {
    // The button that waits for a key is out of sight now
    if (_main.input_router->capturing()) _main.input_router->capture_key({}, {});
    _card->remove();
    _tabs.clear();
}
bool SettingsUI::back() {
    _main.screens->leave_settings();
    return true;
}

void SettingsUI::open_tab(const std::string& title) {
    const bool in_rows = !_tabs.empty() && _tabs[_open].rows->contains(scene.focus());
    for (size_t i = 0; i < _tabs.size(); ++i)
        if (lower(_tabs[i].page->title) == lower(title)) _open = i;
    for (size_t i = 0; i < _tabs.size(); ++i) {
        _tabs[i].area->set_visible(i == _open);
        _tabs[i].button->set_on(i == _open);
    }
    if (_tabs.empty()) return;
    _scrolled = _tabs[_open].area->offset().y;
    if (in_rows) focus_first(*_tabs[_open].rows);
}

void SettingsUI::search(const std::string& query) {
    _query = trim(query);
    const std::string wanted = lower(_query);
    const Tab* first = nullptr;
    for (const Tab& tab : _tabs) {
        bool found = false;
        for (Control* row : tab.rows->children()) {
            const bool fits = wanted.empty() || words_in(*row).find(wanted) != std::string::npos;
            row->set_visible(fits);
            found |= fits;
        }
        tab.button->set_tint(Color().alpha(found ? 1 : 0.35f));
        if (found && !first) first = &tab;
    }
    _nothing->set_visible(!first);
    _nothing->set_text(tr("No settings match “%s”.", _query));
    if (first && !wanted.empty()) open_tab(std::string(first->page->title));
}
