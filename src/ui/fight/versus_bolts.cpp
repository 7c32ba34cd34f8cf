#include "ui/fight/versus_bolts.h"
#include "core/effects.h"
#include "ui/field/particles.h"
#include "ui/fight/lightning.h"

VersusBolts::VersusBolts(Color left, Color right) : _colors{left, right} {
    set_pointer(Pointer::ignore);
    set_blend(Blend::add);
}

void VersusBolts::strike(bool right) {
    const Vec2 size = this->size();
    if (size.x < 5 || _bolts.size() >= MOST || !effects().lively()) return;
    const float x = fx_random.real(0.06f, 0.3f), band = right ? 1 - x : x;
    Bolt bolt{.way = lightning_way({band * size.x, -20},
                  {(band + fx_random.real(-0.06f, 0.06f)) * size.x, fx_random.real(0.55f, 1.05f) * size.y}, 5, 0.24f),
        .fork = {},
        .color = _colors[right],
        .width = fx_random.real(2, 3.6f),
        .lasts = 0.34f * fx_random.real(0.7f, 1.25f)};
    if (fx_random.real() < 0.55f)
        bolt.fork = lightning_way(bolt.way[14],
            {(band + fx_random.real(-0.22f, 0.22f)) * size.x, fx_random.real(0.5f, 0.9f) * size.y}, 3, 0.24f);
    _bolts.push_back(std::move(bolt));
    redraw();
}
void VersusBolts::step(float seconds) {
    _next -= seconds;
    if (_next <= 0) {
        _next = fx_random.real(0.3f, 0.95f);
        strike(fx_random.range(0, 1) == 1);
    }
    if (_bolts.empty()) return;
    for (Bolt& bolt : _bolts) bolt.t += seconds;
    std::erase_if(_bolts, [](const Bolt& bolt) { return bolt.t >= bolt.lasts; });
    redraw();
}

void VersusBolts::draw(Canvas& canvas) {
    for (const Bolt& bolt : _bolts) {
        if (bolt.t < 0.09f) canvas.fill({{}, size()}, bolt.color.alpha(0.07f * (1 - bolt.t / 0.09f)));
        const Color color = bolt.color.alpha(lightning_light(bolt.t / bolt.lasts));
        draw_lightning(canvas, bolt.way, color, bolt.width);
        if (!bolt.fork.empty()) draw_lightning(canvas, bolt.fork, color, 0.7f * bolt.width);
    }
}
