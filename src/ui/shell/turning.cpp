#include "ui/shell/turning.h"
#include "base/clock.h"
#include "core/palette.h"
#include "platform/controls/unseen.h"

void Turning::begin(Control& at_face) {
    face = at_face;
    at = std::min(at, std::max<size_t>(1, count()) - 1);
    _turned_ms = 0;   // `_before` may be the index of another item now
}
bool Turning::go_on() {
    if (!face || !face->shown() || count() < 2) return false;
    if (face->hovered() || (scene.steering() && face->contains(scene.focus()))) return false;
    _before = std::exchange(at, (at + 1) % count());
    _turned_ms = now_ms();
    show(1);
    turned.emit();
    return true;
}
size_t Turning::meant() const { return _turned_ms && now_ms() - _turned_ms < UNSEEN_MS ? _before : at; }
void Turning::pick(size_t to) {
    _turned_ms = 0;
    const int way = to < at ? -1 : 1;
    if (std::exchange(at, to) != to) show(way);
    turned.emit();
    picked.emit();
}

// Each dot takes presses in a square of 40 units, and these squares overlap. Keys skip the dots, as the rail leads to
// the same pages.
Dots::Dots(Turning& turning) : Row(-14) {
    name = "dots";
    set_level(1);
    for (size_t i = 0; i < turning.count(); ++i) {
        auto& dot = add<Button>();
        dot.set_look({.normal = {Box(), {}}});
        dot.set_min_size({40, 40});
        dot.set_focus_mode(Focus::none);
        dot.pressed.connect(&dot, [&turning, i] { turning.pick(i); });
        auto& pip = dot.add<Drawing>([&turning, i](Canvas& c) {
            const Vec2 middle = c.size() * 0.5f;
            const bool on = turning.at == i;
            c.disc(middle, on ? 6.f : 5.f, Color{0, 0, 0, 0.55f});
            c.disc(middle, on ? 4.5f : 3.5f, on ? Palette->NEON_CYAN : Palette->TEXT_BRIGHT.alpha(0.65f));
        });
        pip.set_pointer(Pointer::ignore);
        turning.turned.connect(&pip, &Control::redraw);
    }
}
