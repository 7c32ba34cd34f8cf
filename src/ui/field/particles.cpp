#include "ui/field/particles.h"

int Particles::take(int wanted) {
    const int granted = std::clamp(wanted, 0, _budget);
    _budget -= granted;
    return granted;
}
void Particles::add(Vec2 pos, Vec2 vel, float max_life, Color color) {
    if (_count < MOST) _all[size_t(_count++)] = {pos, vel, 0, max_life, color};
}
void Particles::step(float seconds) {
    int living = 0;
    for (int i = 0; i < _count; ++i) {
        Particle& p = _all[size_t(i)];
        p.life += seconds;
        p.vel.y += GRAVITY * seconds;
        p.pos = p.pos + p.vel * seconds;
        if (p.life < p.max) _all[size_t(living++)] = p;
    }
    _count = living;
}
void Particles::draw(Canvas& c) const {
    for (int i = 0; i < _count; ++i) {
        const Particle& p = _all[size_t(i)];
        c.fill({p.pos.x - 2, p.pos.y - 2, 4, 4}, p.color.alpha(std::clamp(1 - p.life / p.max, 0.f, 1.f)));
    }
}
