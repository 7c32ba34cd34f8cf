// Sliders and progress bars.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"
#include "platform/system/system.h"

namespace { constexpr float TRACK = 6, GRIP = 18; }

Slider::Slider(float low, float high, float step, float value)
    : _low(low), _high(std::max(low, high)), _step(std::max(0.f, step)), _value(_fit(value)) {
    ControlData& d = ControlData::of(*this);
    d.own_pointer = Pointer::stop;
    d.focus_mode = Focus::all;
}
float Slider::value() const { return _value; }
float Slider::_fit(float value) const {
    if (_step > 0) value = _low + std::round((value - _low) / _step) * _step;
    return std::clamp(value, _low, _high);
}
float Slider::_part() const { return _high > _low ? (_value - _low) / (_high - _low) : 0; }
void Slider::set_value(float value) {
    value = _fit(value);
    if (std::exchange(_value, value) != value) redraw();
}
void Slider::set_disabled(bool on) {
    ControlData& d = ControlData::of(*this);
    if (std::exchange(d.disabled, on) == on) return;
    _held = false;
    redraw();
}
void Slider::slide(float to) {
    const float before = _value;
    set_value(to);
    if (_value != before) changed.emit(_value);
}

float Slider::measure_width() const { return 4 * GRIP; }
float Slider::measure_height(float) const { return is_phone() ? 40 : 22; }
void Slider::state_changed() { redraw(); }
void Slider::draw(Canvas& c) {
    const BarLook& look = bar_of(*this, &Skin::slider);
    const bool disabled = ControlData::of(*this).disabled;
    const float middle = size().y / 2, x = GRIP / 2 + _part() * (size().x - GRIP);
    const auto faded = [&](Box box) {
        if (disabled) box.fill.a *= 0.4f;
        return box;
    };
    const float hidden = disabled ? GRIP / 2 : 0;   // a faded grip would show the track beneath it
    const float from = x + hidden, to = x - hidden;
    if (from < size().x) c.box({from, middle - TRACK / 2, size().x - from, TRACK}, faded(look.track));
    if (to > 0) c.box({0, middle - TRACK / 2, to, TRACK}, faded(look.fill));
    Box grip = faded(look.grip);
    if (shows_focus() || _held || (hovered() && !disabled)) {
        grip.glow = grip.fill.alpha(0.5f);
        grip.glow_size = 6;
    }
    if (shows_focus()) {
        grip.edge = *whole_ink(*this, {}).color;
        grip.border = 2;
    }
    c.box({x - GRIP / 2, middle - GRIP / 2, GRIP, GRIP}, grip);
}
void Slider::_follow(Vec2 at) {
    const float room = std::max(1.f, size().x - GRIP);
    slide(_low + std::clamp((at.x - GRIP / 2) / room, 0.f, 1.f) * (_high - _low));
}
static Vec2 way_of(int finger) {   // how far the finger has moved since its press
    for (const Press& press : scene_data().presses)
        if (press.finger == finger) return scene_data().pointer - press.from;
    return {};
}
// A finger on the slider may want to scroll the page. So the slider follows only a finger that goes sideways or taps.
void Slider::handle(Event& e) {
    constexpr float SIDEWAYS_FROM = 4;
    if (ControlData::of(*this).disabled) return;
    if (e.touch() && !_held && e.kind == Event::press) return void(e.used = true);
    if (e.touch() && !_held && e.kind == Event::move) {
        const Vec2 way = way_of(e.finger);
        if (std::abs(way.x) < SIDEWAYS_FROM || std::abs(way.x) < std::abs(way.y)) return;
        _held = true;
        redraw();
    }
    if (e.touch() && !_held && e.kind == Event::release) {
        _follow(e.at);
        return settled.emit(_value);
    }
    if (e.kind == Event::press && e.button == 1) {
        e.used = _held = true;
        redraw();
        return _follow(e.at);
    }
    if (e.kind == Event::move && _held) {
        e.used = true;
        return _follow(e.at);
    }
    if ((e.kind == Event::release || e.kind == Event::cancel) && _held) {
        _held = false;
        redraw();
        return settled.emit(_value);
    }
    const bool less = e.presses("ui_left") || e.repeats("ui_left"),
               more = e.presses("ui_right") || e.repeats("ui_right");
    if (!less && !more) return;
    e.used = true;
    const float step = _step > 0 ? _step : (_high - _low) / 100, before = _value;
    const Weak<Slider> self = this;
    slide(_value + (more ? step : -step));
    if (self && _value != before) settled.emit(_value);
}

// ---- Progress ----

Progress::Progress(float part) : _part(std::clamp(part, 0.f, 1.f)) {}
float Progress::part() const { return _part; }
void Progress::set_part(float part) {
    part = std::clamp(part, 0.f, 1.f);
    if (std::exchange(_part, part) != part) redraw();
}
void Progress::set_look(BarLook look) {
    if (_look && *_look == look) return;
    _look = std::make_unique<BarLook>(std::move(look));
    redraw();
}
float Progress::measure_height(float) const { return 8; }
void Progress::draw(Canvas& c) {
    const BarLook& look = _look ? *_look : bar_of(*this, &Skin::progress);
    c.box({{}, size()}, look.track);
    if (_part > 0) c.box({0, 0, std::max(std::min(size().y, size().x), size().x * _part), size().y}, look.fill);
}
