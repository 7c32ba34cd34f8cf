#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/kit/kit.h"
#include "ui/kit/layers.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/chat_text.h"
#include "ui/lobby/chat_view.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"

static constexpr int SLIDE_MS = 160;

void IngameChat::build(Control& game_panel) {
    _open = false;
    if (is_phone()) _build_phone_panel(game_panel);
    else _build_dock(game_panel);
    for (const Markup& line : _lines) _log->append(on_theme(line));
    _refresh_watching();

    auto& wheel = game_panel.add<QuickChat>();
    _wheel = wheel;
    wheel.picked.connect(this, [this](int, const QuickItem& item) { _on_picked(item); });
    later(&wheel, [&wheel] { wheel.prewarm(qc_items()); });
    _apply(false);
}

// The log, and the field for typing. On phones the field is on top, above the keyboard on the screen.
Control& IngameChat::_build_chat(Control& to) {
    auto& page = to.add<Column>(6);
    page.expand();
    if (!is_phone())
        page.add<Label>(tr("GAME CHAT   —   press [T] to type"),
            Ink{.size = 12, .color = legible(Palette->NEON_CYAN, Palette->BG_PANEL)});
    const auto add_input = [&] {
        auto& row = page.add<Row>(6);
        Button& emoji = flat_button(row, std::string("☺"), Palette->NEON_CYAN, phone_or(24, 18), "Emoji");
        emoji.set_min_size({phone_or(48, 32), phone_or(38, 0)});
        auto& input = row.add<TextField>();
        input.expand();
        emoji.pressed.connect(this, [this, &emoji, &input] { _main.chat->open_emoji_insert(emoji, input); });
        input.set_hint(is_phone() ? Text("Tap to type — Enter sends") : Text("Enter to send, Esc to cancel"));
        input.set_max_length(400);
        input.submitted.connect(this, [this](const std::string& text) { submit(text); });
        _input = input;
    };
    if (is_phone()) add_input();
    auto& box = classic_scroll_box(page);
    box.expand();
    auto& scroll = box.add<ScrollArea>();
    style_scrollbar(scroll);
    scroll.keep_end(true);
    Ink ink = log_ink();
    ink.size = float(chat_font_size());
    auto& log = scroll.add<RichText>(Markup(), ink);
    log.set_overflow(Overflow::wrap);
    log.set_selectable(true);
    select_by_long_press(log);
    _log = log;
    if (!is_phone()) add_input();
    return page;
}

// ---- Desktops: the dock ----

static Box dock_box() {
    if (classic_chrome()) {
        Box box = panel_box();
        box.inner = 0;
        return box;
    }
    return {.fill = Palette->BG_PANEL.alpha(0.97f),
        .edge = Palette->NEON_MAGENTA,
        .radius = {10, 0, 0, 10},
        .border = {2, 0, 0, 0}};
}

void IngameChat::_build_dock(Control& game_panel) {
    auto& rail = game_panel.add<Button>();
    _rail = rail;
    rail.place(Align::end, Align::fill);
    rail.set_min_size({RAIL, 0});
    rail.set_focus_mode(Focus::none);
    rail.set_tooltip("Chat & spectators");
    const Box box = dock_box();
    Box lit = box;
    lit.fill = Palette->BG_PANEL.lighter(0.08f).alpha(0.97f);
    rail.set_look({.normal = {box, {}}, .hover = {lit, {}}, .pressed = {lit, {}}});
    rail.pressed.connect(this, [this] { set_open(true); });
    auto& signs = rail.add<Drawing>([](Canvas& c) {
        const Color ink = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
        c.text({0, 30}, "‹", {.size = 20, .color = ink}, Align::center, RAIL);
        float y = c.size().y / 2 - 26;
        for (const char* letter : {"C", "H", "A", "T"})
            c.text(
                {0, y += 19}, letter, {.size = 13, .color = ink, .font = I18n->title_font(700)}, Align::center, RAIL);
    });
    signs.set_pointer(Pointer::ignore);
    auto& pip = rail.add<Panel>(badge_box(Palette->NEON_MAGENTA));
    pip.place(Align::center, Align::end);
    pip.set_margin({0, 0, 0, 20});
    pip.set_pointer(Pointer::ignore);
    _pip = pip;
    _pip_count =
        pip.add<Label>("", Ink{.size = 12, .color = badge_ink(Palette->NEON_MAGENTA), .font = I18n->title_font(700)});

    auto& drawer = game_panel.add<Panel>(dock_box());
    _drawer = drawer;
    drawer.place(Align::end, Align::fill);
    drawer.set_min_size({DOCK, 0});
    drawer.set_pointer(Pointer::stop);
    auto& lines = drawer.add<Column>(8);
    lines.set_margin({12, 8, 8, 8});
    auto& head = lines.add<Row>(6);
    for (int i = 0; i < 2; ++i) {
        auto& tab = head.add<Toggle>(i == 0 ? Text("CHAT") : Text("WATCHING"));
        tab.set_look(tab_look());
        tab.set_focus_mode(Focus::none);
        tab.set_group(&head);
        tab.toggled.connect(this, [this, i](bool on) {
            if (on) set_tab(i);
        });
        _tabs[i] = tab;
    }
    head.add().expand();
    flat_button(head, "›", Palette->NEON_CYAN, 20, "Collapse the panel").pressed.connect(this, [this] {
        set_open(false);
    });
    _chat_page = _build_chat(lines);
    const ScrollColumn watching = scroll_column(lines, 4, 0);
    watching.area.expand();
    _watching_page = watching.area;
    _watching = watching.column;
    set_tab(std::clamp(Settings->ingame_dock_tab, 0, 1));
}

void IngameChat::set_tab(int tab) {
    _tab = Settings->ingame_dock_tab = tab;
    for (int i = 0; i < 2; ++i)
        if (_tabs[i]) _tabs[i]->set_on(i == tab);
    if (_chat_page) _chat_page->set_visible(tab == 0);
    if (_watching_page) _watching_page->set_visible(tab == 1);
    _update_unread();
}

void IngameChat::_refresh_watching() {
    if (!_watching) return;
    _watching->clear();
    const bool none = Net->spectators.empty();
    _watching->add<Label>(none ? tr("No spectators yet") : tr("Watching · %d", int(Net->spectators.size())),
        none ? quiet_ink() : Ink{.size = 14, .color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL)});
    for (const std::string& name : Net->spectators)
        _watching->add<Label>("•  " + plain_text(name)).set_overflow(Overflow::cut);
}

void IngameChat::_update_unread() {
    if (chat_log_readable() || is_phone()) _unread = 0;
    if (_pip) _pip->set_visible(_unread > 0);
    if (_pip_count) _pip_count->set_text(fmt("%d", _unread));
    if (_tabs[0]) _tabs[0]->set_text(_unread > 0 && _tab == 1 ? tr("CHAT (%d)", _unread) : tr("CHAT"));
}

// ---- Phones: a strip at the foot, or a panel that slides in when the chat is hidden ----

static constexpr float SIDE_TOP = 58, SIDE_GAP = 6;

void IngameChat::_build_phone_panel(Control& game_panel) {
    Box box = panel_box(10);
    box.inner = {8, 5, 8, 5};
    auto& panel = game_panel.add<Panel>(box);
    panel.set_pointer(Pointer::stop);
    _drawer = panel;
    keep_over_keyboard(panel);
    _chat_page = _build_chat(panel);
    auto& toggle = neon_button(game_panel, std::string("‹"), Palette->NEON_CYAN);
    solidify_overlay_button(toggle, Palette->NEON_CYAN);
    toggle.place(Align::end, Align::start);
    toggle.set_min_size({46, 46});
    toggle.set_margin({0, 6, 6, 0});
    toggle.set_focus_mode(Focus::none);
    toggle.pressed.connect(this, [this] { set_open(!_open); });
    _toggle = toggle;
}

// ---- Open and folded ----

// On phones the chat is always open, in a strip below the wells. Without other players the wells get that room
static bool is_strip() { return is_phone() && !Settings->hide_game_chat && !Game->local_game; }
bool IngameChat::chat_log_readable() const {
    if (!_drawer || !_main.game_view->showing() || !Net->is_connected_to_server()) return false;
    return is_strip() || (_open && _tab == 0);
}
float IngameChat::foot_height() const { return is_strip() && Net->is_connected_to_server() ? FOOT : 0; }

void IngameChat::set_strip_corner(Vec2 at) {
    if (std::exchange(_strip_corner, at) != at) later(this, [this] { _apply(false); });
}

void IngameChat::opened() {
    _open = false;
    _apply(false);
}
void IngameChat::set_open(bool on) {
    if (_open == on || !_drawer) return;
    _open = on;
    if (!is_phone()) {
        Settings->ingame_dock_open = on;
        Settings->save_settings_soon();
    }
    if (!on && scene.focus() && _drawer->contains(scene.focus())) scene.focus()->drop_focus();
    _apply(true);
    if (chat_log_readable()) _main.toasts->hide_gmsg();   // the toast shows the same message
}

void IngameChat::_apply(bool animate) {
    if (!_drawer) return;
    const bool online = Net->is_connected_to_server(), hidden = Settings->hide_game_chat, strip = is_strip();
    if (!online) _open = false;
    if (_rail) _rail->set_visible(online && !_open && !hidden);
    if (_toggle) {
        _toggle->set_visible(online && hidden);
        _toggle->set_text(std::string(_open ? "›" : "‹"));
    }
    if (is_phone()) {
        _drawer->place(strip ? Align::fill : Align::end, strip ? Align::end : Align::fill);
        _drawer->set_min_size(strip ? Vec2{0, FOOT - 6} : Vec2{std::clamp(0.82f * scene.size().x, 240.f, 380.f), 0});
        _drawer->set_margin(strip ? Sides{6 + _strip_corner.x, 0, 6, _strip_corner.y}
                                  : Sides{0, SIDE_TOP, 6, _strip_corner.y + SIDE_GAP});
    }
    const bool shown = online && (_open || strip);
    const Vec2 aside{_drawer->size().x + 10, 0};
    if (!animate || strip || _drawer->size().x <= 0) {
        _drawer->set_visible(shown);
        _drawer->shift_to({}, 0);
    } else if (shown) {
        _drawer->set_visible(true);
        _drawer->shift_to(aside, 0);
        _drawer->shift_to({}, SLIDE_MS, Ease::quad_out);
    } else {
        _drawer->shift_to(aside, SLIDE_MS, Ease::quad_out);
        after_ms(_drawer.get(), SLIDE_MS, [this] {
            if (!_open && _drawer) _drawer->set_visible(false);
        });
    }
    _update_unread();
}

bool IngameChat::fold_at(const Control* pressed) {
    if (!_open || !_drawer || _drawer->contains(pressed) || (_toggle && _toggle->contains(pressed))) return false;
    set_open(false);
    return true;
}

// ---- Typing ----

void IngameChat::start_typing() {
    const bool strip = is_strip();
    if (_drawer && Net->is_connected_to_server() && (!is_phone() || strip)) {
        set_tab(0);
        if (!strip) set_open(true);
        later(this, [this] {   // the key that opened the chat isn't typed into it
            if (_input) _input->take_focus();
        });
        return;
    }
    close_type_bar();
    auto& bar = _main.add<Panel>(
        Box{.fill = Palette->BG_PANEL.alpha(0.95f), .edge = Palette->NEON_CYAN, .radius = 8, .border = 1, .inner = 4});
    bar.set_level(Layer::PRIVATE_MESSAGES);
    bar.place(Align::fill, Align::end);
    bar.set_margin({8, 0, 8, 8});
    bar.set_pointer(Pointer::stop);
    _type_bar = bar;
    if (is_phone()) keep_over_keyboard(bar);
    auto& field = bar.add<TextField>();
    field.set_hint(is_phone() ? Text("Message — send") : Text("Message — Enter sends · Esc cancels"));
    field.submitted.connect(this, [this](const std::string& text) {
        close_type_bar();
        submit(text);
    });
    field.unfocused.connect(this, &IngameChat::close_type_bar);
    later(&field, [&field] { field.take_focus(); });
}
void IngameChat::close_type_bar() {
    if (Control* const bar = _type_bar.get()) {
        _type_bar = nullptr;   // first, because remove() takes the focus, and that calls this function again
        bar->remove();
    }
}
