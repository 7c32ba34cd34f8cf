#include "base/clock.h"
#include "core/effects.h"
#include "core/palette.h"
#include "game/game.h"
#include "ui/field/cell_painter.h"
#include "ui/kit/fx_shapes.h"
#include "ui/play/hud.h"

static double seconds_now() { return double(now_ms()) / 1000; }

void Hud::_hear() {
    for (Signal<>* changed : {&Game->preview_changed, &Game->inventory_changed, &Game->stats_changed, &Game->hold_used,
             &Palette->theme_changed})
        changed->connect(this, &Hud::redraw);
    Game->score_changed.connect(this, &Hud::redraw);
    Game->game_started.connect(this, [this] {
        _level_seen = Game->level;
        redraw();
    });
    Game->level_changed.connect(this, [this](int level) {
        if (effects().effects_enabled && Game->playing && level > _level_seen) _bump_at = seconds_now();
        _level_seen = level;
        redraw();
    });
    Game->inventory_changed.connect(this, [this] {
        const int front = Game->inventory.empty() ? -1 : Game->inventory[0];
        if (std::exchange(_front, front) != front && front >= 0 && _big_next && effects().effects_enabled)
            _front_pop = 1;
    });
}

// ---- Figures ----

bool Hud::Figure::count(int to, float seconds) {
    const float target = float(to);
    if (shown < 0 || std::abs(target - shown) < 0.5f || !effects().fx_odometer)
        return std::exchange(shown, target) != target;
    shown += (target - shown) * (1 - std::pow(0.0015f, seconds));
    return true;
}
std::string Hud::Figure::text(int value) const {
    return fmt("%d", shown < 0 || !effects().fx_odometer ? double(value) : std::round(double(shown)));
}

// ---- The held piece ----

float Hud::_hold_swap_progress() const {
    const double t = (seconds_now() - _swap_at) / HOLD_SWAP_DUR;
    return t >= 1 ? 1 : 1 - std::pow(1 - std::max(0.f, float(t)), 3.f);
}
void Hud::_burst() {
    if (_held_rect.w <= 0) return;
    const Color color = Palette->block_color(Pieces::cells(Game->held_type, Game->held_rot, Game->srs).front().v);
    const int count = _sparks.take(HOLD_BURST_N);
    for (int i = 0; i < count; ++i) {
        const float angle = TAU * (float(i) + 0.6f * fx_random.real()) / float(HOLD_BURST_N),
                    speed = 120 * (0.6f + 0.55f * fx_random.real());
        _sparks.add(_held_rect.center(), at_angle(angle, speed) - Vec2{0, 40},
            0.42f * (0.75f + 0.35f * fx_random.real()), color.lighter(0.35f * fx_random.real()));
    }
}
// A band of light crosses a piece that is held for long: after 5 s, then every 4 s.
float Hud::_glint() const {
    if (!effects().fx_hold_idle || !Game->enhanced_features() || Game->held_type <= 0) return -1;
    const double idle = seconds_now() - _held_at - 5, phase = std::fmod(idle, 4.0) / 0.7;
    return idle < 0 || phase > 1 ? -1 : float(phase);
}
void Hud::_draw_glint(Canvas& c) const {
    const float phase = _glint();
    if (phase < 0) return;
    const Cells& cells = Pieces::cells(Game->held_type, Game->held_rot, Game->srs);
    const Rect box = extent(cells);
    const float side = _held_rect.w / box.w, band = std::max(6.f, 0.35f * _held_rect.w);
    const float sweep = _held_rect.x - band + (_held_rect.w + 2 * band) * phase, fade = std::sin(TAU / 2 * phase);
    for (const Cell& at : cells) {
        const Rect cell{_held_rect.x + (float(at.x) - box.x) * side, _held_rect.y + (float(at.y) - box.y) * side,
            side - 1, side - 1};
        const float near = std::clamp(1 - std::abs(cell.center().x - sweep) / band, 0.f, 1.f),
                    strength = near * near * fade;
        if (strength <= 0.01f) continue;
        c.fill(cell, {1, 1, 1, 0.6f * strength});
        c.outline(cell, {1, 1, 1, 0.9f * strength}, 1.5f);
    }
}

// ---- Level and front special ----

float Hud::_level_bump() const {
    const double t = (seconds_now() - _bump_at) / LEVEL_BUMP_DUR;
    return t >= 0 && t < 1 ? LEVEL_BUMP_PX * std::sin(TAU / 2 * float(t)) : 0;
}
void Hud::_draw_ring(Canvas& c) const {
    const float pulse = 0.5f + 0.5f * float(std::sin(3.2 * seconds_now()));
    c.outline(_front_rect.grown(5), front_color().alpha(0.1f + 0.22f * pulse), 2);
}

// ---- Once a frame ----

void Hud::step(float seconds) {
    const double now = seconds_now();
    bool moves = _score.count(Game->score, seconds);
    moves |= _level.count(Game->level, seconds);
    moves |= _lines.count(Game->total_lines, seconds);
    if (std::exchange(_held, Game->held_type) != Game->held_type) {
        _held_at = now;
        if (effects().effects_enabled) _swap_at = now, _burst_due = Game->held_type > 0;
        moves = true;
    }
    moves |= _glint() >= 0 || now < _swap_at + HOLD_SWAP_DUR + 0.05 || now < _bump_at + LEVEL_BUMP_DUR + 0.05;
    _sparks.refill();
    if (_burst_due && now >= _swap_at + HOLD_SWAP_DUR) {
        _burst_due = false;
        _burst();
    }
    if (_front_pop > 0) {
        _front_pop = std::max(0.f, _front_pop - seconds / FRONT_POP_DUR);
        moves = true;
    }
    const bool sparks = _sparks.count() > 0, ring = _big_next && !_is_strip() && !Game->inventory.empty()
                                                 && effects().effects_enabled && _front_rect.w > 0;
    _sparks.step(seconds);
    if (sparks || ring || _ring_shown) _over->redraw();
    _ring_shown = ring;
    if ((_ppm_wait += seconds) >= 0.2f) {   // pieces a minute change with time alone
        _ppm_wait = 0;
        moves |= Game->playing && fmt("%.1f", Game->ppm()) != _ppm_shown;
    }
    if (moves) redraw();
}
