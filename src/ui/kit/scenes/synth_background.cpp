#include "ui/kit/scenes/synth_background.h"
#include "base/clock.h"
#include "core/effects.h"
#include "core/palette.h"
#include "core/themes.h"
#include "game/game.h"
#include "platform/controls/controls.h"
#include "ui/kit/scenes/scene_brush.h"

SynthBackground::SynthBackground(Ground ground) : Moving(each_beat), _ground(ground) { set_pointer(Pointer::ignore); }

void SynthBackground::step(float seconds) {
    if (effects().ambience == 0 && _time > 0) return;
    const float wanted = Game->in_game ? std::clamp(float(Game->level - 1) / 9, 0.f, 1.f) : 0;
    _energy += std::clamp(wanted - _energy, -0.5f * seconds, 0.5f * seconds);
    const float gain = ENERGY_GAIN * _energy * effects().ambience_mul();
    _scrolled += double(seconds * 0.35f * (1 + gain + 2 * flare));
    _time += double(seconds * (1 + 0.7f * gain + 1.5f * flare));
    redraw();
    _move_ball();
}

void SynthBackground::draw(Canvas& canvas) {
    const Timed timed(backdrop_time);
    const SceneBrush brush{canvas, size().x, size().y, _time, _scrolled, flare, _energy};
    if (_ground == Ground::own) {
        if (draw_demo_scene(brush, Palette->current_theme)) return;
        canvas.fill({{}, size()}, Palette->BG_DEEP);
    }
    const float strength = (_ground == Ground::own ? 0.7f : 0.35f) * (1 + 0.7f * _energy * effects().ambience_mul());
    draw_theme_overlay(brush, Palette->current_theme, strength);
}

// The bouncing ball is a control of its own, above everything else here. It spins by the real time, not by `_time`.
void SynthBackground::_move_ball() {
    const bool wanted = live_theme().bouncing_ball;
    if (wanted && !_ball) {
        _ball = &add<Drawing>([](Canvas& canvas) { canvas.fill({{}, canvas.size()}, {}); });
        _ball->set_pointer(Pointer::ignore);
    }
    if (!_ball) return;
    _ball->set_visible(wanted);
    if (!wanted) return;
    const BallPlace ball = ball_place(size(), _time);
    _ball->set_rect({ball.at, {ball.side, ball.side}});
    constexpr double ROUND = double(TAU) / 2.2;   // seconds for one turn
    _ball->set_effect({"ball", {float(std::fmod(double(now_ms()) / 1000, ROUND))}});
}
