// Buttons, toggles, check boxes. A press begins and ends on the button; its children let the pointer through.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"

namespace {
constexpr float ICON_GAP = 6;
Vec2 shrunk(const Picture& icon, float most_width) {
    const Vec2 size = icon.size();
    return most_width > 0 && size.x > most_width ? size * (most_width / size.x) : size;
}
}

Button::Button(Text text) : _text(std::move(text.shown)) {
    ControlData& d = ControlData::of(*this);
    d.own_pointer = Pointer::stop;
    d.focus_mode = Focus::all;
}
const std::string& Button::text() const { return _text; }
void Button::set_text(Text text) {
    if (text.shown == _text) return;
    _text = std::move(text.shown);
    queue_layout();
    redraw();
}
void Button::set_icon(Picture icon, float most_width) {
    if (icon == _icon && most_width == _icon_width && !_sign) return;
    const Vec2 before = _icon_size();
    _sign = nullptr;
    _icon = std::move(icon);
    _icon_width = most_width;
    if (_icon_size() != before) queue_layout();
    redraw();
}
void Button::set_sign(std::function<void(Canvas&, Rect, Color)> draw, Vec2 size) {
    const Vec2 before = _icon_size();
    _icon = {};
    _sign = std::move(draw);
    _sign_size = size;
    if (_icon_size() != before) queue_layout();
    redraw();
}
void Button::set_look(Look look) {
    if (_look && *_look == look) return;
    const Sides inner = inner_of(this->look(), this->look().normal);
    const Ink ink = this->ink();
    _look = std::make_unique<Look>(std::move(look));
    if (inner_of(*_look, _look->normal) != inner || this->ink().size != ink.size || this->ink().font != ink.font)
        queue_layout();
    redraw();
}
void Button::set_align(Align align) {
    if (std::exchange(_align, align) != align) redraw();
}
void Button::set_overflow(Overflow overflow) {
    if (std::exchange(_overflow, overflow) == overflow) return;
    queue_layout();
    redraw();
}
void Button::set_disabled(bool on) {
    ControlData& d = ControlData::of(*this);
    if (std::exchange(d.disabled, on) == on) return;
    _held_by = NOBODY;
    redraw();
}
bool Button::disabled() const { return ControlData::of(*this).disabled; }
bool Button::down() const { return _held_by != NOBODY && _inside; }
void Button::press() { pressed.emit(); }

// ---- Looks ----

const Look& Button::look_or(std::optional<Look> Skin::* kind) const { return _look ? *_look : look_of(*this, kind); }
const Look& Button::look() const { return look_or(&Skin::button); }
bool Button::lit() const { return down(); }
const Look::State& Button::state() const {
    const Look& all = look();
    return disabled() ? all.disabled : lit() ? all.pressed : hovered() ? all.hover : all.normal;
}
Ink Button::ink() const { return whole_ink(*this, look().ink); }
Color Button::text_color() const {
    const Look& all = look();
    if (shows_focus() && all.focus.text) return *all.focus.text;
    if (state().text) return *state().text;
    return all.normal.text ? *all.normal.text : *ink().color;
}
void Button::state_changed() {
    if (_held_by == KEY && scene.focus() != this) _let_go(false);
    redraw();
}
void Button::restyled() { redraw(); }

// ---- Size and drawing ----

Vec2 Button::_icon_size() const { return _sign ? _sign_size : _icon ? shrunk(_icon, _icon_width) : Vec2(); }
float Button::_whole_width() const {
    return width_of(_text, _icon, _icon_width) + (_sign ? _sign_size.x + (_text.empty() ? 0 : ICON_GAP) : 0);
}
Rect Button::_content() const {
    const Sides in = inner_of(look(), state());
    return {
        in.left, in.top, std::max(0.f, size().x - in.left - in.right), std::max(0.f, size().y - in.top - in.bottom)};
}
float Button::tail_width() const { return 0; }
float Button::width_of(const std::string& text, const Picture& icon, float icon_width) const {
    const float picture = icon ? shrunk(icon, icon_width).x : 0;
    return picture + (text.empty() ? 0 : widest_line(text, ink()) + (icon ? ICON_GAP : 0)) + tail_width();
}
float Button::measure_width() const {
    const Sides in = inner_of(look(), look().normal);
    const float own = _overflow == Overflow::grow ? _whole_width() : _icon_size().x + tail_width();
    return std::max(own, Control::measure_width()) + (in.left + in.right);
}
float Button::wanted_width() const {
    const Sides in = inner_of(look(), look().normal);
    return _whole_width() + (in.left + in.right);
}
float Button::measure_height(float width) const {
    const Sides in = inner_of(look(), look().normal);
    const float room = std::max(0.f, width - in.left - in.right), icon = _icon || _sign ? _icon_size().x + ICON_GAP : 0;
    float text = !_text.empty() || ControlData::of(*this).children.empty() ? line_height(ink()) : 0;
    if (_overflow == Overflow::wrap)
        text *= float(wrapped_lines(_text, ink(), room - icon - tail_width(), _overflow).size());
    return std::max({text, _icon_size().y, Control::measure_height(room)}) + in.top + in.bottom;
}
void Button::arrange() { arrange_inside(*this, inner_of(look(), look().normal)); }
void Button::draw(Canvas& c) {
    const Look& all = look();
    if (const Box* box = box_of(all, state())) c.box({{}, size()}, *box);
    if (shows_focus() && all.focus.box) c.box({{}, size()}, *all.focus.box);
    Rect room = _content();
    room.w -= tail_width();
    Ink ink = this->ink();
    ink.color = text_color();
    const Vec2 icon = _icon_size();
    const float icon_room = _icon || _sign ? icon.x + (_text.empty() ? 0 : ICON_GAP) : 0;
    const auto lines = _text.empty() ? std::vector<std::string>()
                                     : wrapped_lines(_text, ink, room.w - icon_room,
                                           _overflow == Overflow::wrap ? Overflow::wrap : Overflow::cut);
    float width = icon_room;
    for (const std::string& line : lines) width = std::max(width, icon_room + ink.font.width(line, ink.size));
    const float x = room.x
                  + (_align == Align::center ? (room.w - width) / 2
                      : _align == Align::end ? room.w - width
                                             : 0);
    const float faded = disabled() ? 0.4f : 1;
    const Rect icon_place{{x, room.center().y - icon.y / 2}, icon};
    if (_sign) _sign(c, icon_place, *ink.color);
    else if (_icon) c.picture(_icon, icon_place, Color().alpha(faded));
    const Align align = _align == Align::center && lines.size() > 1 ? Align::center : Align::start;
    if (!lines.empty())
        draw_lines(c, {x + icon_room, room.y, width - icon_room, room.h}, lines, ink, align, Align::center);
}

// ---- Input ----

void Button::_hold(int by) {
    _held_by = by;
    _inside = true;
    redraw();
    went_down.emit();
}
void Button::_let_go(bool press_it) {
    const bool presses = press_it && _inside;
    _held_by = NOBODY;
    redraw();
    const Weak<Button> self = this;
    went_up.emit();
    if (presses && self && !disabled()) press();
}
void Button::handle(Event& e) {
    if (disabled()) return;
    switch (e.kind) {
        case Event::press:
            if (e.button != 1 || _held_by != NOBODY) return;
            e.used = true;
            return _hold(e.finger);
        case Event::move:
            if (_held_by != e.finger) return;
            _inside = Rect({}, size()).has(e.at);
            return redraw();
        case Event::release:
            if (_held_by != e.finger || e.button > 1) return;
            _inside = Rect({}, size()).has(e.at);
            return _let_go(true);
        case Event::cancel:
            if (_held_by == e.finger) _let_go(false);
            return;
        default: break;
    }
    if (e.presses("ui_accept") && _held_by == NOBODY) {
        e.used = true;
        _hold(KEY);
    } else if (e.releases("ui_accept") && _held_by == KEY) {
        e.used = true;
        _let_go(true);
    } else e.used |= e.repeats("ui_accept");
}

// ---- Toggles ----

namespace {
std::vector<Toggle*>& members(const Control* group) {
    static std::map<const Control*, std::vector<Toggle*>> all;
    return all[group];
}
}
Toggle::Toggle(Text text) : Button(std::move(text)) {}
Toggle::~Toggle() { set_group(nullptr); }
bool Toggle::on() const { return _on; }
bool Toggle::lit() const { return _on || down(); }
void Toggle::set_group(const Control* group) {
    if (_group) std::erase(members(_group), this);
    _group = group;
    if (_group) members(_group).push_back(this);
}
void Toggle::set_on(bool on) { _turn(on, false); }
void Toggle::press() {
    const Weak<Toggle> self = this;
    if (!_on || !_group) _turn(!_on, true);   // a press doesn't turn off the toggle that is on in its group
    if (self) pressed.emit();
}
void Toggle::_turn(bool on, bool tell) {
    if (std::exchange(_on, on) == on) return;
    redraw();
    const Weak<Toggle> self = this;
    if (on && _group)
        for (Toggle* other : std::vector(members(_group)))
            if (other != this && other->alive() && other->_on) other->_turn(false, tell);
    if (tell && self && _on == on) toggled.emit(on);
}

// ---- Check boxes ----

namespace {
constexpr Vec2 SWITCH{40, 22};
constexpr float KNOB = 8, SWITCH_GAP = 8;
}
CheckBox::CheckBox(Text text) : Toggle(std::move(text)) { set_align(Align::start); }
const Look& CheckBox::look() const { return look_or(&Skin::check); }
float CheckBox::measure_width() const {
    return SWITCH.x + (text().empty() || overflow() != Overflow::grow ? 0 : SWITCH_GAP + widest_line(text(), ink()));
}
float CheckBox::measure_height(float width) const {
    return std::max(SWITCH.y,
        text().empty() ? 0
                       : line_height(ink())
                             * float(wrapped_lines(text(), ink(), width - SWITCH.x - SWITCH_GAP, overflow()).size()));
}
void CheckBox::draw(Canvas& c) {
    const Rect track{{0, (size().y - SWITCH.y) / 2}, SWITCH};
    if (const Box* box = box_of(look(), state())) c.box(track, *box);
    if (shows_focus() && look().focus.box) c.box(track, *look().focus.box);
    c.disc({on() ? track.right() - 11 : track.x + 11, track.center().y}, KNOB, text_color());
    if (text().empty()) return;
    Ink ink = this->ink();
    if (disabled()) ink.color = text_color();
    const float x = SWITCH.x + SWITCH_GAP;
    draw_lines(c, {x, 0, size().x - x, size().y},
        wrapped_lines(text(), ink, size().x - x, overflow() == Overflow::wrap ? Overflow::wrap : Overflow::cut), ink,
        Align::start, Align::center);
}
