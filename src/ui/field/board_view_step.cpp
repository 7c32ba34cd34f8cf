// All that changes with time. While an effect moves, the well is drawn again in the next frame.
#include "base/clock.h"
#include "base/counters.h"
#include "core/cosmetics.h"
#include "core/device.h"
#include "core/effects.h"
#include "ui/field/board_view.h"

static Counter bv_proc("bv_proc");

static bool run_down(float& timer, float by) {   // true: the timer was still running
    if (timer <= 0) return false;
    timer = std::max(0.f, timer - by);
    return true;
}
template <class Effects> static bool run_on(Effects& list, float seconds) {
    if (list.empty()) return false;
    for (auto& effect : list) effect.t += seconds;
    std::erase_if(list, [](const auto& effect) { return effect.t >= effect.dur; });
    return true;
}

void BoardView::_step(float seconds) {
    const Timed timed(bv_proc);
    _particles.refill();
    _look_at_pointer();
    _update_slide(seconds);
    _step_effects(seconds);
    _step_wobbles(seconds);
    _step_ball(seconds);
    _step_danger(seconds);

    if (std::exchange(_paused, Game->paused) != Game->paused) redraw();
    const bool falls = effects().smooth_fall && _has_piece() && Game->fall_progress() > 0;
    const bool moves = Game->playing && !_paused && (falls || (effects().special_glow && _field_has_special()));
    const bool backdrop = shown() && (Cosmetics->well_style() != "none" || _has_brand_fx());
    if (moves || backdrop || Game->lasting.blackout() || Game->lasting.shield() || _assist_on()) redraw();
}

void BoardView::_step_effects(float seconds) {
    bool moves = false;
    const auto also = [&moves](bool moved) { moves = moves || moved; };
    if (_death_t >= 0) {
        moves = _death_t < LOST.length();
        _death_t += seconds;
    }
    if (_ko) {
        if (!KoFinisher::step(_ko, seconds)) _ko = {};
        moves = true;
    }
    if (run_down(_shake, seconds)) {
        const float reach = 14 * _shake;
        _shake_vec = {fx_random.real(-reach, reach) * _shake_axis.x, fx_random.real(-reach, reach) * _shake_axis.y};
        moves = true;
    }
    for (auto& [row, left] : _flash) also(run_down(left, seconds));
    std::erase_if(_flash, [](const auto& flash) { return flash.second <= 0; });
    for (float* timer : {&_hit_flash, &_levelup_t, &_vines_t, &_starburst_t, &_spawn_t, &_garbage_warn, &_bump_l.t,
             &_bump_r.t, &_bump_d.t})
        also(run_down(*timer, seconds));
    if (_particles.count() > 0) {
        _particles.step(seconds);
        moves = true;
    }
    for (ClearFx& fx : _clear_fx) fx.step(seconds);
    std::erase_if(_clear_fx, [&moves](const ClearFx& fx) { return moves = true, fx.t >= fx.dur; });
    also(run_on(_waves, seconds));
    also(run_on(_grav_ripple, seconds));
    also(run_on(_drop_fx, seconds));
    also(run_on(_settle, seconds));
    also(_words.step(seconds));
    if (_cascade) {
        _cascade->t += seconds;
        if (_cascade->t >= _cascade->dur) _cascade.reset();
        moves = true;
    }
    if (_warning.col > 0) {
        if (Game->clock_ms() >= _warning.until) _warning = {};
        moves = true;
    }
    if (_wanted.on) {
        _wanted.t += seconds;
        moves = true;
    }
    if (_special) {
        _special_t += seconds;
        if (_special_t >= SPECIAL_DUR) _special = 0;
        moves = true;
    }
    if (moves) redraw();
}

// A wobble ends early when one of its cells has changed, because its row was cleared or a special hit the field.
void BoardView::_step_wobbles(float seconds) {
    if (_wobbles.empty()) return;
    std::erase_if(_wobbles, [&](Wobble& wobble) {
        wobble.t += seconds;
        const auto changed = [](const FieldCell& cell) {
            return Game->field[size_t(Protocol::idx(cell.col, cell.row))] != cell.v;
        };
        if (wobble.t < wobble.dur && std::none_of(wobble.cells.begin(), wobble.cells.end(), changed)) return false;
        for (const FieldCell& cell : wobble.cells) _wobbling.reset(size_t(Protocol::idx(cell.col, cell.row)));
        return true;
    });
    redraw();
}

void BoardView::_step_ball(float seconds) {
    const bool plays = Game->orbit.on && Game->playing;
    bool moves = plays || !_ball_trail.empty();
    for (const auto& [timer, dur] :
        {std::pair(&_cap_full_t, 1.f), {&_grace_pop_t, 0.9f}, {&_laser_t, LASER_DUR}, {&_pierce_glow, PIERCE_FADE}})
        moves = run_down(*timer, seconds / dur) || moves;   // these timers run on after the end of the round
    for (Trace& trace : _ball_trail) trace.t -= 3.2f * seconds;
    std::erase_if(_ball_trail, [](const Trace& trace) { return trace.t <= 0; });
    if (plays && Game->orbit.pierce_left() > 0) _pierce_glow = 1;
    if (plays && _pierce_glow > 0)
        for (const Ball& ball : Game->orbit.balls) _ball_trail.push_back({{ball.x, ball.y}});
    if (moves) redraw();
}

void BoardView::_step_danger(float seconds) {
    const bool glows = Game->playing && _death_t < 0 && effects().lively();
    const float height = glows ? float(Game->field_height()) : 0, before = _danger;
    const float target = std::clamp((height - DANGER_START) / (H - DANGER_START), 0.f, 1.f);
    _danger = before < target ? std::min(target, before + 2 * seconds) : std::max(target, before - 3 * seconds);
    if (before > 0 || _danger > 0) redraw();
}

// Opens the player's card when the mouse moves onto the title bar. Not when a shake moves the title bar under a resting
// mouse: the card would cover the well.
void BoardView::_look_at_pointer() {
    const Vec2 now = scene.root().pointer_at();
    const bool moved = std::exchange(_pointer, now) != now;
    if (!shown() || Device::mobile()) return;
    const bool over = hovered() && _title_bar.w > 0 && _title_bar.has(pointer_at());
    if (over && moved && !_bar_hover) _emit_own_profile();
    _bar_hover = over && (moved || _bar_hover);
}
bool BoardView::press_title_at_global(Vec2 at) {
    if (!shown() || !rect_in(scene.root(), _title_bar).has(at)) return false;
    _emit_own_profile();
    return true;
}
int BoardView::_own_slot() const { return std::max(1, Net->our_slot); }
void BoardView::_emit_own_profile() { profile_requested.emit(_own_slot(), rect_in(scene.root(), _title_bar)); }

Map BoardView::prof() const {
    return {{"total", _draw_us}, {"field", _field_us}, {"fx", std::max<int64_t>(0, _draw_us - _field_us)},
        {"fmode", std::string(_way)}, {"particles", _particles.count()}, {"clearfx", int(_clear_fx.size())},
        {"settle", int(_settle.size())}, {"drop", int(_drop_fx.size())}, {"grav", int(_grav_ripple.size())},
        {"cells", _plain_cells}, {"specials", _single_cells}};
}
