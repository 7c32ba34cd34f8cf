#include "ui/fight/versus_overflow.h"
#include "core/effects.h"
#include "core/palette.h"
#include "game/game.h"
#include "ui/field/board_view.h"
#include "ui/field/particles.h"
#include "ui/fight/lightning.h"
#include "ui/fight/versus_hud.h"
#include "ui/kit/fx_shapes.h"

static constexpr size_t MOST_ARCS = 8, MOST_SPARKS = 40;
static constexpr float REACHES_OVER = 0.35f;   // part of all arcs that jump from the meter to the frame of the well
static constexpr float GLOW_SECONDS = 0.35f;

VersusOverflow::VersusOverflow(BoardView& own, VersusHud& hud) : _own(own), _hud(hud) {
    set_pointer(Pointer::ignore);
    set_blend(Blend::add);
    Game->tricks.meter_changed.connect(this, [this] { wake(); });
    Net->vs_state.connect(this, [this] { wake(); });   // a new round may begin with a full meter
}

void VersusOverflow::step(float seconds) {
    const Rect meter = _hud.own_meter();
    _meter = meter.w > 2 && effects().lively() ? _hud.rect_in(*this, meter) : Rect();
    _t += seconds;
    for (Arc& arc : _arcs) arc.t += seconds;
    for (Glow& glow : _glows) glow.t += seconds;
    for (Spark& spark : _sparks) {
        spark.t += seconds;
        spark.speed.y += 260 * seconds;
        spark.at = spark.at + spark.speed * seconds;
    }
    std::erase_if(_arcs, [](const Arc& arc) { return arc.t >= arc.lasts; });
    std::erase_if(_glows, [](const Glow& glow) { return glow.t >= GLOW_SECONDS; });
    std::erase_if(_sparks, [](const Spark& spark) { return spark.t >= spark.lasts; });
    _next -= seconds;
    if (_meter.w > 0 && _next <= 0) {
        _next = fx_random.real(0.035f, 0.11f);
        _strike(_meter);
    }
    if (_meter.w <= 0 && _arcs.empty() && _sparks.empty() && _glows.empty()) rest();
    redraw();
}

// Where an arc meets the frame of the well, which lies beside the meter or below it. Moves the arc's start to that side.
Vec2 VersusOverflow::_land_on(Rect frame, Vec2& from, Rect meter) {
    const bool right = meter.x >= frame.right() - 2, left = meter.right() <= frame.x + 2;
    if (!right && !left) return {std::clamp(from.x, frame.x + 8, frame.right() - 8), frame.y};
    const float x = right ? frame.right() : frame.x;
    from = {x <= meter.x ? meter.x : meter.right(), meter.center().y};
    return {x, std::clamp(from.y + fx_random.real(-40, 160), frame.y + 8, frame.bottom() - 8)};
}
void VersusOverflow::_strike(Rect meter) {
    if (_arcs.size() >= MOST_ARCS) return;
    const bool up = fx_random.range(0, 1) == 1;
    const Rect frame = _own.shown() ? _own.rect_in(*this, _own.field_outer_rect_local()) : Rect();
    Vec2 from{meter.x + fx_random.real() * meter.w, up ? meter.y : meter.bottom()},
        to = from + Vec2{fx_random.real(-40, 40), fx_random.real(16, 44) * (up ? -1.f : 1.f)};
    const bool over = frame.w > 4 && fx_random.real() < REACHES_OVER;
    if (over) {
        to = _land_on(frame, from, meter);
        _glows.push_back({to, to.y > frame.y + 1});
    }
    _arcs.push_back({lightning_way(from, to, over ? 4 : 3, 0.28f),
        0.2f * fx_random.real(0.7f, 1.4f) * (over ? 1.6f : 1), fx_random.real(1.6f, 2.6f) + (over ? 0.6f : 0)});
    for (int i = fx_random.range(2, 5); i > 0 && _sparks.size() < MOST_SPARKS; --i)
        _sparks.push_back({from, at_angle(fx_random.real(0, TAU / 2) * (up ? -1.f : 1.f), fx_random.real(60, 190)),
            fx_random.real(0.22f, 0.5f)});
}

void VersusOverflow::draw(Canvas& canvas) {
    const Color color = on_stage(Palette->NEON_MAGENTA);
    if (_meter.w > 0) {
        const float flicker = 0.55f + 0.45f * std::sin(31 * _t) * std::sin(17 * _t);
        canvas.outline(_meter.grown(3), color.alpha(0.75f * flicker), 2.5f);
        canvas.outline(_meter.grown(6), Color().alpha(0.3f * flicker), 1.5f);
        canvas.outline(_meter.grown(9), color.alpha(0.12f + 0.1f * flicker), 4);
    }
    for (const auto& [at, upright, t] : _glows) {
        const float k = t / GLOW_SECONDS, half = 26 + 20 * k;
        const Vec2 way = upright ? Vec2{0, half} : Vec2{half, 0};
        canvas.line(at - way, at + way, color.alpha(0.35f * (1 - k)), 9);
        canvas.line(at - way * 0.6f, at + way * 0.6f, color.alpha(0.8f * (1 - k)), 3);
        canvas.line(at - way * 0.3f, at + way * 0.3f, Color().alpha(0.9f * (1 - k)), 1.5f);
    }
    for (const Arc& arc : _arcs)
        draw_lightning(canvas, arc.way, color.alpha(lightning_light(arc.t / arc.lasts)), arc.width);
    for (const Spark& spark : _sparks)
        soft_light(canvas, spark.at, 5, Color{1, 0.75f, 0.95f}.alpha(1 - spark.t / spark.lasts));
}
