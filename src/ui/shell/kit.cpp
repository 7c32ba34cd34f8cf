#include "ui/shell/kit.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/kit/picker_popup.h"
#include "ui/kit/popups.h"
#include "ui/shell/shell.h"

Label& add_caption(Control& to, Text text) {
    Ink ink = small_ink(13);
    ink.shadow = Palette->BG_DEEP.alpha(0.9f);
    ink.shadow_width = 3;
    auto& label = to.add<Label>(std::move(text), ink);
    label.set_overflow(Overflow::wrap);
    label.set_margin({2, 4, 0, -4});
    return label;
}
Panel& add_card(Control& to, Sides inner) {
    Box box = card_box();
    if (!classic_chrome()) box.fill = Palette->BG_PANEL.alpha(0.88f);   // the light theme has opaque cards
    box.edge.a = 0.22f;
    box.inner = inner;
    return to.add<Panel>(box);
}
Control& add_note(Control& to, Text text) {
    auto& lines = add_card(to).add<Column>(10);
    add_wrapped(lines, std::move(text), quiet_ink(14));
    return lines;
}
void add_way_to_servers(Control& to, Shell& shell) {
    if (is_browser()) return;
    auto& servers = row_button(to, "SERVERS");
    servers.place(Align::start, Align::center);
    servers.pressed.connect(&shell, [&shell] { shell.go("servers"); });
}
Panel& add_row(Control& to, bool own) {
    const Color cyan = Palette->NEON_CYAN;
    auto& row = to.add<Panel>(Box{.fill = own ? cyan.alpha(0.1f) : CLEAR,
        .edge = own ? cyan.alpha(0.9f) : CLEAR,
        .border = {4, 0, 0, 0},
        .inner = {12, 9, 14, 9}});
    row.set_pointer(Pointer::pass);
    for (Signal<>* signal : {&row.entered, &row.left})
        signal->connect(&row, [&row, rest = row.box()] {
            Box box = rest;
            if (row.hovered()) box.fill = Palette->TEXT_BRIGHT.alpha(0.05f + rest.fill.a);
            row.set_box(box);
        });
    return row;
}
Column& text_column(Control& row) {
    auto& column = row.add<Column>(1);
    column.expand();
    column.place(Align::fill, Align::center);
    return column;
}
void add_line(Control& to) {
    auto& line = to.add<Panel>(Box{.fill = Palette->TEXT_DIM.alpha(0.16f)});
    line.set_pointer(Pointer::ignore);
    line.set_min_size({0, 1});
}

// ---- Buttons

Look padded(Look look, Sides inner, std::optional<float> radius) {
    for (Look::State* state : {&look.normal, &look.hover, &look.pressed, &look.disabled, &look.focus}) {
        if (!state->box) continue;
        state->box->inner = inner;
        if (radius) state->box->radius = *radius;
    }
    return look;
}
Button& row_button(Control& to, Text text, bool leads_into_game) {
    auto& button = small_button(to, std::move(text), leads_into_game);
    button.set_min_size({92, press_height()});
    button.place(Align::end, Align::center);
    return button;
}
Button& add_star(Control& to, bool on, Text tooltip) {
    auto& star = flat_button(
        to, std::string(on ? "★" : "☆"), on ? Palette->NEON_YELLOW : Palette->TEXT_DIM, 20, std::move(tooltip));
    star.set_focus_mode(Focus::all);
    star.set_min_size({press_height(), press_height()});
    star.place(Align::center, Align::center);
    return star;
}
Button& add_name(Control& to, Shell& shell, const std::string& nick, const Ink& ink) {
    constexpr float WIDEST = 240;
    const std::string name = trim(plain_text(nick));
    auto& link = to.add<Button>(name);
    link.name = "who " + name;
    const Color cyan = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    const Box none, under{.edge = cyan, .border = {0, 0, 0, 2}};
    link.set_look({.normal = {none, ink.color},
        .hover = {none, cyan},
        .pressed = {none, cyan},
        .focus = {under, cyan},
        .ink = ink});
    link.set_align(Align::start);
    link.set_overflow(Overflow::cut);
    link.set_min_size({std::min(ink.font.width(name, ink.size) + 4, WIDEST), 0});
    link.place(Align::start, Align::center);
    link.set_tooltip(tr("%s's profile", name));
    link.pressed.connect(&shell, [&shell, name] { shell.go("who/" + name); });
    return link;
}
void press_through(Button& button) {
    button.walk([&button](Control& part) { return &part == &button || (part.set_pointer(Pointer::ignore), true); });
}
void press_twice(Button& button, Text sure, Fn act) {
    constexpr int SURE_MS = 3000;
    Wait& asked = button.attach<Wait>();
    button.pressed.connect(
        &button, [&button, &asked, sure = std::move(sure), act = std::move(act), text = button.text()] {
            if (asked.running()) {
                asked.stop();
                button.set_text(text);
                return act();
            }
            button.set_text(sure);
            asked = after_ms(&button, SURE_MS, [&button, text] { button.set_text(text); });
        });
}

// ---- Small windows

Skin panel_skin() {
    Skin skin = ui_skin();
    if (classic_chrome()) return skin;
    const float density = scene.density();
    // The font for whole pixels is thin, so small texts are one size larger
    const bool crisp = !is_phone() && density > 0.99f && std::abs(density - std::round(density)) < 0.01f;
    skin.ink.font = crisp ? I18n->shell_font_crisp() : I18n->shell_font();
    skin.small_text_bump = crisp ? 1 : 0;
    return skin;
}
namespace {
class Sheet : public ScrollArea {   // as high as its content, but never higher than the screen
public:
    Column& content = add<Column>(4);

protected:
    float measure_height(float width) const override {
        return std::min(content.min_height(std::max(width, content.min_width())), scene.size().y - 44);
    }
};
}
SmallWindow open_beside(Control& opener, MainScreen& main) {
    Box box = card_box();
    if (!classic_chrome()) box.fill = Palette->BG_PANEL.alpha(0.97f);
    box.edge = Palette->NEON_CYAN.alpha(0.5f);
    box.glow = {0, 0, 0, classic_chrome() ? 0.2f : 0.5f};
    box.glow_size = 14;
    if (!classic_chrome()) box.radius = 12;
    box.inner = 14;
    auto& popup = main.popups->open<PickerPopup>(0, opener, box);
    popup.card.set_skin(panel_skin());
    auto& sheet = popup.card.add<Sheet>();
    sheet.bar().set_visible(false);
    attach_scroll_hint(sheet);
    later(&popup, [&popup] { focus_first(popup.card); });
    return {popup, sheet.content};
}
Button& add_menu_row(const SmallWindow& window, MenuRow menu) {
    auto& row = window.content.add<Button>(std::move(menu.text));
    Look look = row_look();
    look.ink = strong_ink(14);
    if (menu.warns) look.normal.text = legible(Palette->NEON_MAGENTA, Palette->BG_PANEL);
    row.set_look(look);
    row.set_align(Align::start);
    row.set_min_size({0, phone_or(42, 36)});
    Ink value = quiet_ink(13);
    if (menu.lit) value.color = good_color();
    row.add<Label>(menu.value, value).place(Align::end, Align::center);
    press_through(row);
    if (menu.act)
        row.pressed.connect(&row, [&popup = window.popup, act = std::move(menu.act)] {
            popup.remove();
            act();
        });
    return row;
}

// ---- Seats

static constexpr float STEP = 12, RADIUS = 4.2f;

SeatDots::SeatDots(int taken, int seats) {
    set_pointer(Pointer::ignore);
    const bool known = seats >= 1 && seats <= 8;
    _taken = std::clamp(taken, 0, known ? seats : 6);
    _drawn = known ? seats : std::max(1, _taken);
    _more = known ? 0 : std::max(0, taken - _taken);
    _color = taken > 0 ? Palette->TEXT_BRIGHT : quiet_color();
    set_min_size({0, 14});
}
float SeatDots::measure_width() const { return float(_drawn) * STEP + (_more > 0 ? 26 : 0); }
void SeatDots::draw(Canvas& c) {
    const float y = size().y / 2;
    for (int i = 0; i < _drawn; ++i) {
        const Vec2 at{STEP * (float(i) + 0.5f), y};
        if (i < _taken) c.disc(at, RADIUS, _color);
        else c.line(arc(at, RADIUS - 0.7f, 0, TAU), _color.alpha(0.6f * _color.a), 1.4f, Edge::smooth);
    }
    if (_more > 0) c.text({float(_drawn) * STEP + 3, y + 4.5f}, fmt("+%d", _more), strong_ink(13));
}
