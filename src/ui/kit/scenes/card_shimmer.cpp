#include "ui/kit/scenes/card_shimmer.h"
#include "base/clock.h"
#include "core/effects.h"
#include "core/palette.h"

CardShimmer::CardShimmer() : Moving(each_beat) {
    set_pointer(Pointer::ignore);
    set_blend(Blend::add);
}

CardShimmer& light_across(Control& card) {
    if (Control* const own = card.find("light")) return static_cast<CardShimmer&>(*own);
    auto& light = card.add<CardShimmer>();
    light.name = "light";
    light.col = Palette->NEON_CYAN.alpha(0.26f);
    light.band = 0.15f;
    const Sides& in = CARD_INNER;
    light.set_margin({1 - in.left, 1 - in.top, 1 - in.right, 1 - in.bottom});   // up to the card's edge
    return light;
}

void CardShimmer::set_active(bool on) {
    if (on == _active) return;
    _active = on;
    if (on) _seconds = 0;
    wake();
    redraw();
}
void CardShimmer::sweep_global(const Sweep& sweep) {
    _sweep = sweep;
    _sweep.seconds = std::max(0.1f, sweep.seconds);
    wake();
    redraw();
}

bool CardShimmer::_passing() const { return _active || _seconds <= 1 / speed; }
void CardShimmer::step(float seconds) {
    _seconds += seconds;
    if (_sweep.start_ms >= 0 && float(now_ms() - _sweep.start_ms) > _sweep.seconds * 1000) _sweep.start_ms = -1;
    if (effects().ambience == 0 || (!_passing() && _sweep.start_ms < 0)) rest();
    redraw();
}

// ---- Drawing ----

namespace {
// The part of a convex shape that lies within the card.
struct Clipped {
    std::array<Vec2, 8> points;   // each of the card's four sides adds at most one point
    size_t count = 0;

    Clipped(const std::array<Vec2, 4>& shape, Vec2 size) : count(shape.size()) {
        std::copy(shape.begin(), shape.end(), points.begin());
        _cut([](Vec2 p) { return p.x; });
        _cut([size](Vec2 p) { return size.x - p.x; });
        _cut([](Vec2 p) { return p.y; });
        _cut([size](Vec2 p) { return size.y - p.y; });
    }
    std::span<const Vec2> shape() const { return {points.data(), count}; }

private:
    // `inside` tells how far a point lies inside the card's edge; below 0: outside
    template <class F> void _cut(F inside) {
        std::array<Vec2, 8> left;
        size_t n = 0;
        for (size_t i = 0; i < count; ++i) {
            const Vec2 a = points[i], b = points[(i + 1) % count];
            const float from = inside(a), to = inside(b);
            if (from >= 0) left[n++] = a;
            if ((from >= 0) != (to >= 0)) left[n++] = a + (b - a) * (from / (from - to));
        }
        points = left;
        count = n;
    }
};
}   // namespace

void CardShimmer::draw(Canvas& canvas) {
    if (effects().ambience == 0 || size().x <= 4 || size().y <= 4) return;
    if (_sweep.start_ms >= 0) _draw_shared(canvas);
    if (_passing()) _draw_own(canvas);
}
void CardShimmer::_draw_own(Canvas& canvas) const {
    constexpr int SLICES = 7;
    const float phase = (_active ? std::fmod(_seconds, std::max(period, 1 / speed)) : _seconds) * speed;
    if (phase > 1) return;   // the pause between two passes
    const auto [w, h] = size();
    const float wide = w * band, middle = (w + h * std::fabs(lean) + 2 * wide) * phase - 2 * wide,
                slice = wide / SLICES + 1;
    for (int j = 0; j < SLICES; ++j) {
        const float f = float(j) / (SLICES - 1), weight = 1 - std::fabs(2 * f - 1), x = middle + wide * (f - 0.5f);
        const Clipped shape({{{x + h * lean, 0}, {x + h * lean + slice, 0}, {x + slice, h}, {x, h}}}, size());
        canvas.polygon(shape.shape(), col.alpha(col.a * weight * weight));
    }
}
void CardShimmer::_draw_shared(Canvas& canvas) const {
    constexpr int SLICES = 8;
    const float done = float(now_ms() - _sweep.start_ms) / 1000 / _sweep.seconds;
    if (done < 0 || done > 1) return;
    const Rect card = rect_in(scene.root(), {{}, size()});
    const float middle = _sweep.from + (_sweep.to - _sweep.from) * done, half = _sweep.width / 2, lean = _sweep.lean;
    if (middle + half < card.x + card.y * lean || middle - half > card.right() + card.bottom() * lean) return;
    const float scale = card.w / size().x;
    for (int i = 0; i < SLICES; ++i) {
        const float from = middle - half + _sweep.width * float(i) / SLICES, to = from + _sweep.width / SLICES;
        const auto at = [&](float u, float y) { return Vec2{u - y * lean - card.x, y - card.y} * (1 / scale); };
        const Clipped shape({at(from, card.y), at(to, card.y), at(to, card.bottom()), at(from, card.bottom())}, size());
        std::array<Color, 8> colors;
        for (size_t k = 0; k < shape.count; ++k) {
            const Vec2 p = shape.points[k] * scale + card.at();
            const float light = 1 - std::min(std::fabs(p.x + p.y * lean - middle) / half, 1.f);
            colors[k] = _sweep.color.alpha(_sweep.color.a * light * light * (3 - 2 * light));
        }
        canvas.polygon(shape.shape(), {colors.data(), shape.count});
    }
}
