#include "ui/kit/dialog.h"
#include "base/clock.h"
#include "core/effects.h"
#include "core/palette.h"
#include "platform/system/system.h"

// ---- Popup ----

// The second press of a double click doesn't close the dialog that the first one opened
static constexpr int DOUBLE_CLICK_MS = 350;

Popup::Popup(Action<> on_close, bool modal) : _on_close(std::move(on_close)), _modal(modal), _opened_ms(now_ms()) {
    set_skin(dialog_skin());
    set_modal(modal);
    set_pointer(modal ? Pointer::stop : Pointer::ignore);
}
void Popup::dismiss() {
    if (!dismissable || !alive() || (may_close && !may_close())) return;
    later(_on_close);
    remove();
}
void Popup::draw(Canvas& c) {
    if (_modal) c.fill({{}, size()}, {0, 0, 0, dark});
}
void Popup::handle(Event& e) {
    if (!_modal) return;
    if (e.presses("ui_cancel")) {
        e.used = true;   // nothing beneath may hear this key, even if the dialog stays open
        // Back first closes the phone's keyboard
        if (scene.typing() && scene.keyboard_height() > 0) scene.focus()->drop_focus();
        else dismiss();
    } else if (e.kind == Event::press && e.button == 1 && e.ms - _opened_ms > DOUBLE_CLICK_MS) _pressed = e.at;
    else if (e.kind == Event::cancel) _pressed.reset();
    else if (e.kind == Event::release && e.button == 1 && _pressed
             && (e.at - *std::exchange(_pressed, {})).length() < 16)
        dismiss();
}

// ---- Dialog ----

// SIDE: from the card's edge to its content. ROUNDING: spare width and height, for rounding to whole pixels
static constexpr float SIDE = 30, ROUNDING = 10;
static constexpr float CLOSE_SIGN = 36;   // free space at both ends of the title, for the large "✕" on phones

Dialog::Dialog(Text title, Color accent, Action<> on_close, bool modal) : Popup(std::move(on_close), modal) {
    Box box = dialog_box(accent);
    box.inner = box.border;   // no inner margin: the column has its own, which leaves space for glows and the title bar
    _card = &add<Panel>(box);
    _card->set_pointer(Pointer::stop);
    _parts = &_card->add<Column>();
    _scroll = &_parts->add<ScrollArea>();
    _scroll->expand();
    style_scrollbar(*_scroll);
    attach_scroll_hint(*_scroll);
    _column = _content = &_scroll->add<Column>(12);
    _add_title(std::move(title), accent);
    set_width(0);
    _close = &flat_button(
        *this, std::string("✕"), (classic_chrome() ? Color() : accent).alpha(0.85f), phone_or(26, 18), "Close");
    _close->set_min_size({phone_or(48, 32), phone_or(48, 32)});
    _close->pressed.connect(this, &Dialog::dismiss);
    _close->set_visible(modal);
    if (effects().ambience > 0) {
        if (!classic_chrome()) _drop_cells(accent);
        _appear();
    }
    later(this, [this] {   // by then the caller has filled the dialog
        focus_first(*_parts);
        _scroll->set_offset({});   // the dialog opens at its top, even if the focused button lies further down
    });
    scene.resized.connect(this, &Dialog::_follow_window);
    if (!is_phone()) return;
    keep_over_keyboard(*_card);
    each_frame(this, [this](float) { _close->set_shift(_card->shift()); });
}
float Dialog::most_width() { return scene.size().x - 24 - 2 * SIDE; }
void Dialog::set_width(float wanted) {
    _width = std::max(wanted, phone_or(360, 340));
    _content->set_min_size({std::min(_width, most_width()), 0});
}
void Dialog::_follow_window() {
    set_width(_width);
    if (is_phone())   // after a turn of the phone, the content may be too wide for the window
        later(this, [this] {
            if (_column->min_width() > scene.size().x) dismiss();
        });
}
void Dialog::_add_title(Text title, Color accent) {
    if (!classic_chrome()) {
        _column->set_margin({SIDE - 2, 18, SIDE - 2, 18});
        const Ink ink = dialog_ink(accent);
        const float line = ink.font.width(title.shown, ink.size) + ROUNDING;
        auto& label = add_wrapped(*_column, std::move(title), ink);
        label.set_align(Align::center);
        if (!is_phone()) return;
        label.set_margin({CLOSE_SIGN, 0, CLOSE_SIGN, 0});   // the title stays in one line if the window is wide enough
        return fit_to_window(
            label, [&label, line] { label.set_min_size({std::min(line, most_width() - 2 * CLOSE_SIGN), 0}); });
    }
    auto& bar = _column->add<Panel>(title_bar_box());
    add_wrapped(bar, std::move(title), {.size = phone_or(24, 18), .color = Color{1, 1, 1}});
    _content = &_column->add<Column>(12);
    _content->set_margin({18, 0, 18, 14});
    _card->set_clip(true);   // the bar has square corners
}
Column& Dialog::foot() {
    if (_foot) return *_foot;
    const bool classic = classic_chrome();
    const float side = classic ? 18 : SIDE - 2;
    _foot = &_parts->add<Column>(12);
    _foot->set_margin({side, 0, side, classic ? 14.f : 18.f});
    _content->set_margin({side, classic ? 0.f : 18.f, side, 12});
    return *_foot;
}
Button& Dialog::button(Text text, Color c) {
    const bool first = !_buttons;
    if (first) _buttons = &foot().add<ButtonRow>();
    return _buttons->button(std::move(text), c, first);
}
void Dialog::_appear() {
    fade_to(0, 0);
    fade_to(1, 120);
    _card->set_shift({0, 12});
    _card->shift_to({}, 120, Ease::cubic_out);
}
// Four cells in the accent land on the card's upper edge.
void Dialog::_drop_cells(Color accent) {
    for (int i = 0; i < 4; ++i) {
        auto& cell = _card->add<Panel>(Box{.fill = accent, .radius = 1, .cut = 2});
        const float x = float(i) * 14 - 21;
        cell.set_pointer(Pointer::ignore);
        cell.set_min_size({13, 13});
        cell.place(Align::center, Align::start);
        cell.set_shift({x, -60});
        after_ms(&cell, 40 * i, [&cell, x] { cell.shift_to({x, -9}, 160, Ease::cubic_out); });
    }
}
void Dialog::arrange() {   // the card is as high as its content, but never higher than the window
    const Vec2 room = size();
    const Sides in = _card->box().inner;
    const float sides = in.left + in.right,
                least = std::max(_column->min_width(), _foot ? _foot->min_width() : 0) + sides;
    const float width = std::max(std::min(phone_or(0, 560), room.x - 24), least);
    const float wanted = _column->min_height(width - sides - ROUNDING) + (_foot ? _foot->min_height(width - sides) : 0)
                       + in.top + in.bottom + ROUNDING,
                height = std::min(wanted, room.y - phone_or(40, 28));
    const Rect card{std::floor((room.x - width) / 2), std::floor((room.y - height) / 2), width, height};
    _card->set_rect(card);
    if (modal()) _close->set_visible(dismissable);
    const Vec2 s{_close->min_width(), _close->min_height(_close->min_width())};
    const float gap = wanted > height ? 6 + phone_or(18, 11) : 4;   // a scrolling card has a scroll bar there
    _close->set_rect({card.right() - gap - s.x, card.y + 4, s.x, s.y});
}
Choice& dialog_option(Control& to, Text label, const std::vector<std::string>& items, int picked) {
    add_wrapped(to, std::move(label), label_ink());
    std::vector<Item> list;
    for (const std::string& item : items) list.push_back({.text = tr(item)});
    auto& choice = to.add<Choice>(std::move(list));
    choice.set_picked(std::clamp(picked, 0, int(items.size()) - 1));
    choice.set_min_size({0, phone_or(48, 0)});
    return choice;
}
