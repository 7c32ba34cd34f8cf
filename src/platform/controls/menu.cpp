// Open lists: of a drop-down, or a menu. They are children of their opener, so they take its skin and go with it.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"
#include "platform/system/system.h"

namespace {
constexpr float FROM_OPENER = 4, FROM_EDGE = 4, TICK = 20;
constexpr float ROUNDING = 1;   // room for rounding to whole pixels: without it, every list would scroll a little

class MenuRow : public Button {
public:
    MenuRow(const Item& item, bool ticked, bool ticks) : Button(item.text), _ticked(ticked), _ticks(ticks) {
        set_align(Align::start);
        set_icon(item.icon, item.icon_width);
        set_disabled(item.disabled);
        set_tooltip(item.tooltip);
        set_min_size({0, is_phone() ? 44.f : 0.f});
    }

protected:
    const Look& look() const override {   // of a menu, `normal` is the list itself: its rows at rest have no box
        const Look& menu = look_of(*this, &Skin::menu);
        if (_copy != menu) {
            _copy = _row = menu;
            const Box* lit = box_of(menu, menu.hover);
            _row.normal.box = Box{.radius = lit ? lit->radius : Corners(), .inner = lit ? lit->inner : Sides()};
        }
        return _row;
    }
    float tail_width() const override { return _ticks ? TICK : 0; }
    void draw(Canvas& c) override {
        Button::draw(c);
        if (_ticked)
            c.text(
                {size().x - TICK, size().y / 2 + 0.35f * ink().size}, "✓", {.size = ink().size, .color = text_color()});
    }

private:
    bool _ticked, _ticks;
    mutable Look _copy, _row;
};

// Over the whole screen: a press beside the list closes it and does nothing else.
class Menu : public Control {
public:
    Menu(std::vector<Item> items, Action<int> chosen, int ticked)
        : _card(add<Panel>()), _scroll(_card.add<ScrollArea>()), _chosen(std::move(chosen)) {
        ControlData& d = ControlData::of(*this);
        d.popup = true;
        d.own_pointer = Pointer::stop;
        d.draws = false;
        set_level(1);
        set_modal(true);
        Column& rows = _scroll.add<Column>();
        for (size_t i = 0; i < items.size(); ++i) {
            MenuRow& row = rows.add<MenuRow>(items[i], int(i) == ticked, ticked >= 0);
            row.pressed.connect(this, [this, i] { _choose(int(i)); });
            if (int(i) == ticked || !_first) _first = row;
        }
        scene.resized.connect(this, [this] { remove(); });
    }
    void open() {
        _place();
        if (!_first) return;
        _first->take_focus();
        later(this, [this] {
            if (_first) _scroll.reveal(*_first);
        });
    }

protected:
    void restyled() override {
        _card.set_box(*box_of(look_of(*this, &Skin::menu), look_of(*this, &Skin::menu).normal));
    }
    void arrange() override { _place(); }
    void handle(Event& e) override {
        if (e.kind == Event::press || e.presses("ui_cancel")) {
            e.used = true;
            remove();
        }
    }

private:
    void _choose(int item) {
        const Action<int> chosen = _chosen;   // a copy, since this menu is removed before the handler runs
        remove();
        chosen(item);
    }
    void _place() {   // below the opener; above it when there is no room
        const Control& opener = *parent();
        const Rect all = scene.root().rect_in(opener);
        if (rect() != all) set_rect(all);
        const Vec2 from = all.at() * -1, room = all.size();
        const Sides& in = _card.box().inner;
        const float width = std::min(
            std::max(opener.size().x, _scroll.min_width() + in.left + in.right + ROUNDING), room.x - 2 * FROM_EDGE);
        const float wanted = _scroll.child(0).min_height(width - in.left - in.right) + in.top + in.bottom + ROUNDING;
        const float below = room.y - from.y - opener.size().y - FROM_OPENER - FROM_EDGE,
                    above = from.y - FROM_OPENER - FROM_EDGE;
        const bool down = wanted <= below || below >= above;
        const float height = std::min(wanted, down ? below : above);
        const float x = std::clamp(from.x, FROM_EDGE, std::max(FROM_EDGE, room.x - width - FROM_EDGE));
        _card.set_rect(
            {x, down ? from.y + opener.size().y + FROM_OPENER : from.y - FROM_OPENER - height, width, height});
    }
    Panel& _card;
    ScrollArea& _scroll;
    Action<int> _chosen;
    Weak<MenuRow> _first;
};
}

void open_menu(Control& opener, std::vector<Item> items, Action<int> chosen, int ticked) {
    if (!items.empty()) opener.add<Menu>(std::move(items), std::move(chosen), ticked).open();
}

// ---- Drop-down lists ----

Choice::Choice(std::vector<Item> items) {
    set_align(Align::start);
    set_items(std::move(items));
}
const std::vector<Item>& Choice::items() const { return _items; }
void Choice::set_items(std::vector<Item> items) {
    const auto same = [](const Item& a, const Item& b) {
        return a.text.shown == b.text.shown && a.icon == b.icon && a.tooltip.shown == b.tooltip.shown
            && a.disabled == b.disabled && a.icon_width == b.icon_width;
    };
    if (std::equal(items.begin(), items.end(), _items.begin(), _items.end(), same)) return;
    _items = std::move(items);
    _picked = _items.empty() ? -1 : std::clamp(_picked, 0, int(_items.size()) - 1);
    _show_picked();
    queue_layout();
}
void Choice::set_picked(int item) {
    _picked = item >= 0 && item < int(_items.size()) ? item : -1;
    _show_picked();
}
void Choice::_show_picked() {
    const Item none, &item = _picked < 0 ? none : _items[size_t(_picked)];
    set_text(item.text.shown);
    set_icon(item.icon, item.icon_width);
}
int Choice::picked() const { return _picked; }
void Choice::choose(int item) {
    if (item < 0 || item >= int(_items.size())) return;
    set_picked(item);
    chosen.emit(item);
}
void Choice::open() { open_menu(*this, _items, {this, &Choice::choose}, _picked); }
void Choice::press() {
    const Weak<Choice> self = this;
    pressed.emit();
    if (self) open();
}

float Choice::measure_width() const {
    float widest = Button::measure_width();
    const Sides in = inner_of(look(), look().normal);
    const float sides = in.left + in.right;
    if (overflow() != Overflow::grow) return widest;
    for (const Item& item : _items)
        widest = std::max(widest, sides + width_of(item.text.shown, item.icon, item.icon_width));
    return widest;
}
const Look& Choice::look() const { return look_or(&Skin::choice); }
float Choice::tail_width() const { return 18; }
void Choice::draw(Canvas& c) {
    Button::draw(c);
    const Vec2 at{size().x - inner_of(look(), look().normal).right - 5, size().y / 2 + 1};
    const Vec2 arrow[] = {at + Vec2{-5, -3}, at + Vec2{0, 2}, at + Vec2{5, -3}};
    c.line(arrow, text_color(), 2, Edge::smooth);
}
