#include "ui/field/win_confetti.h"
#include "base/random.h"
#include "ui/field/fx_shapes.h"
#include <algorithm>

static constexpr float GRAV = 520;                 // units/s², downward

WinConfetti::WinConfetti() {
    set_pointer(Pointer::ignore);
    later(this, [this] { _throw(); });             // its size is known then
}
void WinConfetti::_throw() {
    const Vec2 area = size().x < 4 ? Vec2{240, 360} : size();
    Random random;
    for (int i = 0; i < 96; ++i) {
        const Vec2 at{area.x * random.real(0.1f, 0.9f), area.y * random.real(0.6f, 0.98f)};
        const float angle = -TAU / 4 + random.real(-0.9f, 0.9f), speed = random.real(160, 470), life = random.real(0.9f, 1.8f);
        _p.push_back({at, at_angle(angle, speed), 0, life, from_hsv({random.real(), 0.7f, 1})});
    }
    _frames = each_frame(this, [this](float seconds) { _step(seconds); });
    redraw();
}
void WinConfetti::_step(float seconds) {
    if (_p.empty()) return remove();
    for (Piece& p : _p) {
        p.life += seconds;
        p.speed.y += GRAV * seconds;
        p.at = p.at + p.speed * seconds;
    }
    std::erase_if(_p, [](const Piece& p) { return p.life >= p.max; });
    redraw();
}
void WinConfetti::draw(Canvas& canvas) {
    for (const Piece& p : _p) canvas.fill({p.at.x - 2, p.at.y - 2, 4, 4}, p.color.alpha(std::clamp(1 - p.life / p.max, 0.f, 1.f)));
}
