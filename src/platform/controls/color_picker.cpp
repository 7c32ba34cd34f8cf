// A field for saturation and value, and a bar for the hue beneath it.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"

namespace { constexpr float BAR = 22, GAP = 10; }
ColorPicker::ColorPicker(Color color) : _hsv(color.hsv()) {
    ControlData& d = ControlData::of(*this);
    d.own_pointer = Pointer::stop;
    d.focus_mode = Focus::all;
}
Color ColorPicker::color() const { return from_hsv(_hsv); }
void ColorPicker::set_color(Color color) {
    Hsv hsv = color.hsv();
    if (from_hsv(_hsv) == color) return;
    if (hsv.saturation == 0 || hsv.value == 0) hsv.hue = _hsv.hue;   // grey has no hue of its own
    _hsv = hsv;
    redraw();
}
void ColorPicker::pick(Color color) {
    const Color before = this->color();
    set_color(color);
    if (this->color() != before) picked.emit(this->color());
}
float ColorPicker::measure_width() const { return 200; }
float ColorPicker::measure_height(float) const { return 150 + GAP + BAR; }
Rect ColorPicker::_field() const { return {0, 0, size().x, std::max(1.f, size().y - BAR - GAP)}; }
Rect ColorPicker::_bar() const { return {0, size().y - BAR, size().x, BAR}; }
void ColorPicker::state_changed() { redraw(); }

void ColorPicker::draw(Canvas& c) {
    const Rect field = _field(), bar = _bar();
    const Color white, black{0, 0, 0}, hue = from_hsv({_hsv.hue, 1, 1});
    const auto shade = [&](Rect r, Color a, Color b, Color e, Color d) {   // clockwise from the top left
        const Vec2 corners[] = {r.at(), {r.right(), r.y}, {r.right(), r.bottom()}, {r.x, r.bottom()}};
        const Color colors[] = {a, b, e, d};
        c.polygon(corners, colors);
    };
    shade(field, white, hue, hue, white);
    shade(field, black.alpha(0), black.alpha(0), black, black);
    for (int i = 0; i < 6; ++i) {
        const Color from = from_hsv({float(i) / 6, 1, 1}), to = from_hsv({float(i + 1) / 6, 1, 1});
        shade({bar.x + bar.w * float(i) / 6, bar.y, bar.w / 6, bar.h}, from, to, to, from);
    }
    const Vec2 at{field.x + _hsv.saturation * field.w, field.y + (1 - _hsv.value) * field.h};
    c.disc(at, 8, black.alpha(0.6f));
    c.disc(at, 7, white);
    c.disc(at, 5, color().alpha(1));
    const float x = bar.x + _hsv.hue * bar.w;
    c.outline({x - 4, bar.y - 2, 8, bar.h + 4}, black.alpha(0.6f), 4);
    c.outline({x - 4, bar.y - 2, 8, bar.h + 4}, white, 2);
    if (shows_focus()) c.outline(Rect({}, size()).grown(3), *whole_ink(*this, {}).color, 2);
}
void ColorPicker::_follow(Vec2 at) {
    const Rect area = _on_bar ? _bar() : _field();
    const float x = std::clamp((at.x - area.x) / std::max(1.f, area.w), 0.f, 1.f),
                y = std::clamp((at.y - area.y) / std::max(1.f, area.h), 0.f, 1.f);
    if (_on_bar) _hsv.hue = std::min(x, 0.9999f);   // at 1 it would jump back to the start
    else {
        _hsv.saturation = x;
        _hsv.value = 1 - y;
    }
    redraw();
    picked.emit(color());
}
void ColorPicker::handle(Event& e) {
    if (e.kind == Event::press && e.button == 1) {
        e.used = _held = true;
        _on_bar = e.at.y > _field().bottom() + GAP / 2;
        return _follow(e.at);
    }
    if (e.kind == Event::move && _held) {
        e.used = true;
        return _follow(e.at);
    }
    if (e.kind == Event::release || e.kind == Event::cancel) _held = false;
    const int way = e.presses("ui_right") || e.repeats("ui_right") ? 1
                  : e.presses("ui_left") || e.repeats("ui_left")   ? -1
                                                                   : 0;
    if (!way) return;   // keys to the left and right change the hue, others leave the control
    e.used = true;
    _hsv.hue = wrap(_hsv.hue + float(way) / 36, 1);
    if (_hsv.saturation == 0) _hsv.saturation = _hsv.value = 1;
    redraw();
    picked.emit(color());
}
