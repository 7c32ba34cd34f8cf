#include "ui/field/win_confetti.h"
#include "ui/kit/fx_shapes.h"

WinConfetti::WinConfetti() {
    set_pointer(Pointer::ignore);
    later(this, [this] { _throw(); });   // by then the panel has its size
}
void WinConfetti::_throw() {
    const Vec2 area = size().x < 4 ? Vec2{240, 360} : size();
    Random random;
    for (int i = 0; i < 96; ++i) {
        const Vec2 at{area.x * random.real(0.1f, 0.9f), area.y * random.real(0.6f, 0.98f)};
        const float angle = -TAU / 4 + random.real(-0.9f, 0.9f), speed = random.real(160, 470),
                    life = random.real(0.9f, 1.8f);
        _particles.add(at, at_angle(angle, speed), life, from_hsv({random.real(), 0.7f, 1}));
    }
    _frames = each_frame(this, [this](float seconds) { _step(seconds); });
    redraw();
}
void WinConfetti::_step(float seconds) {
    if (_particles.count() == 0) return remove();
    _particles.step(seconds);
    redraw();
}
void WinConfetti::draw(Canvas& canvas) { _particles.draw(canvas); }
