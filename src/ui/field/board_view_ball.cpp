// Ball mode: balls, capsules, shots and the aiming line. Their places are counted in cells from the field's top left
// corner.
#include "core/palette.h"
#include "game/special_codes.h"
#include "ui/field/board_view.h"
#include "ui/field/special_icons.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color GOLD{1, 0.85f, 0.27f}, HOT{1, 0.86f, 0.2f}, COOL{1, 0.13f, 0.62f}, RUBBER{0.62f, 0.72f, 0.82f};

static void dashes(Canvas& c, Vec2 from, float to_y, float dash, float gap, Color color, float width) {
    for (float y = from.y; y < to_y; y += dash + gap)
        c.line({from.x, y}, {from.x, std::min(y + dash, to_y)}, color, width);
}

void BoardView::_draw_seam(Canvas& c) const {
    const Rect field = grid.field();
    const float cell = grid.cell, wave = swing(0.009);
    const bool hot = Game->piece_straddles_seam();
    const Color cyan = Palette->NEON_CYAN;
    const float width = hot ? std::max(2.f, 0.09f * cell) : std::max(1.f, 0.05f * cell);
    for (const float x : {field.x, field.right()})
        dashes(c, {x, field.y}, field.bottom(), 0.42f * cell, 0.34f * cell,
            cyan.alpha(hot ? 0.725f + 0.175f * wave : 0.2f), width);
    if (!hot) return;
    for (const float x : {field.x, field.right() - cell / 2})
        c.fill({x, field.y, cell / 2, field.h}, cyan.alpha(0.1f + 0.06f * wave));
}

void BoardView::_draw_ball_mode(Canvas& c) {
    for (const Capsule& capsule : Game->orbit.caps)
        SpecialIcons::draw_capsule(c, _cell_point({capsule.x, capsule.y}), grid.cell, capsule.code);
    _draw_shots(c);
    if (Game->playing && !Game->dead && _has_piece()) _draw_aim(c);
    const bool rubber = Game->orbit.rubber_active();
    const Color ball = rubber ? RUBBER : COOL.mix(HOT, _pierce_glow);
    _draw_balls(c, ball, rubber ? 1.12f : 1 + 0.45f * _pierce_glow);
    _draw_grace(c, ball);
    if (_laser_t > 0 && _laser_col >= 1 && _laser_col <= W) _draw_laser(c);
    if (_cap_full_t > 0) _draw_full_notice(c, tr("INVENTORY FULL"), tr("discard one to make room"));
    _draw_pips(c, ball);
}

void BoardView::_draw_shots(Canvas& c) const {
    for (const Vec2 shot : Game->orbit.bullets) {
        const Vec2 tip = _cell_point(shot);
        c.line(tip - Vec2{0, 0.42f * grid.cell}, tip, GOLD.alpha(0.35f), std::max(4.f, 0.2f * grid.cell));
        c.line(tip - Vec2{0, 0.34f * grid.cell}, tip, {1, 0.95f, 0.65f, 0.95f}, std::max(2.f, 0.1f * grid.cell));
    }
}

void BoardView::_draw_aim(Canvas& c) const {
    const int col = Game->middle_col();
    int muzzle = 0;   // the piece's lowest row in the gun's column
    for (const Cell& cell : Game->active_cells())
        if (Game->wrap_col(Game->active.col + cell.x) == col) muzzle = std::max(muzzle, Game->active.row + cell.y);
    if (col < 1 || col > W || muzzle <= 0) return;
    const float cell = grid.cell, x = _cell_point({float(col) - 0.5f, 0}).x,
                y = grid.origin.y + (float(muzzle) + 0.06f) * cell;
    const bool armed = Game->orbit.shots > 0;
    c.polygon(std::array{Vec2{x - 0.26f * cell, y}, Vec2{x + 0.26f * cell, y}, Vec2{x, y + 0.34f * cell}},
        GOLD.alpha(armed ? 0.85f : 0.22f), Edge::smooth);
    if (!armed) return;
    const int target = Game->orbit.fire_target_row();
    const float wave = swing(0.006), end = grid.origin.y + float(target > 0 ? target - 1 : H) * cell;
    dashes(c, {x, y + 0.42f * cell}, end, 0.22f * cell, 0.2f * cell, GOLD.alpha(0.3f * (0.45f + 0.35f * wave)),
        std::max(1.f, 0.05f * cell));
    if (target <= 0) return;
    corner_marks(c, grid.rect(col, target), 0.3f * cell, GOLD.alpha(0.55f + 0.35f * (0.45f + 0.35f * wave)),
        std::max(1.5f, 0.07f * cell));
}

void BoardView::_draw_balls(Canvas& c, Color color, float boost) const {
    const float radius = Orbit::BALL_R * grid.cell * boost, glow = _pierce_glow, flicker = 0.55f + 0.45f * swing(0.035);
    for (const Trace& trace : _ball_trail)
        c.disc(_cell_point(trace.p), radius * (0.3f + 0.55f * trace.t), HOT.alpha(0.3f * trace.t * trace.t));
    for (const Ball& ball : Game->orbit.balls) {
        const Vec2 at = _cell_point({ball.x, ball.y});
        if (glow > 0) {
            c.disc(at, 3.4f * radius, HOT.alpha(0.14f * glow * flicker));
            c.disc(at, 2.6f * radius, {1, 1, 1, 0.1f * glow * flicker});
        }
        c.disc(at, 2.1f * radius, color.alpha(0.13f + 0.1f * glow));
        c.disc(at, 1.4f * radius, color.alpha(0.22f + 0.14f * glow));
        if (Game->orbit.rubber_active()) {
            c.disc(at, radius, color.alpha(0.26f));
            c.line(arc(at, radius, 0, TAU, 23), color.alpha(0.95f), std::max(1.5f, 0.26f * radius), Edge::smooth);
            c.line(arc(at, 0.55f * radius, 0.525f * TAU, 0.825f * TAU, 10), {1, 1, 1, 0.55f},
                std::max(1.f, 0.16f * radius), Edge::smooth);
            continue;
        }
        c.disc(at, radius, color.lighter(0.55f * glow));
        if (glow > 0) c.disc(at, 0.55f * radius, {1, 1, 1, 0.95f * glow});
        c.disc(at - Vec2{0.28f, 0.3f} * radius, 0.34f * radius, {1, 1, 1, 0.75f});
    }
}

// Shows the wait for a new ball: the first one waits for a few pieces, later ones for some seconds.
void BoardView::_draw_grace(Canvas& c, Color color) {
    const int locks = Game->orbit.grace_locks_left();
    if (locks < std::exchange(_grace_locks_seen, locks)) _grace_pop_t = 1;
    if (locks <= 0 && Game->orbit.grace_left() <= 0) return;
    const float cell = grid.cell, pulse = 0.55f + 0.45f * swing(0.008), radius = Orbit::BALL_R * cell;
    const Vec2 mark = _cell_point({W / 2.f, 1.4f});
    c.disc(mark, 1.5f * radius, color.alpha(0.16f * pulse));
    c.disc(mark, radius, color.alpha(0.35f + 0.35f * pulse));
    const float bright = 0.45f + 0.4f * _grace_pop_t + 0.15f * pulse, size = std::floor(std::max(11.f, 0.62f * cell));
    const std::string text = locks == 1 ? tr("%d PIECE", locks)
                           : locks > 1  ? tr("%d PIECES", locks)
                                        : fmt("%d", int(std::ceil(Game->orbit.grace_left())));
    const Vec2 at = mark + Vec2{0, 1.5f * cell};
    c.text(at, text, {.size = size, .color = Color{1, 1, 1, std::min(1.f, bright)}, .shadow = {0, 0, 0, 0.6f * bright}},
        Align::center);
    if (locks > 0)
        c.text(at + Vec2{0, 0.95f * size}, tr("until the ball drops"),
            {.size = std::floor(std::max(9.f, 0.34f * cell)), .color = color.alpha(0.55f * std::min(1.f, bright))},
            Align::center);
}

void BoardView::_draw_laser(Canvas& c) const {
    const float cell = grid.cell, left = std::clamp(_laser_t, 0.f, 1.f), flicker = 0.75f + 0.25f * swing(0.05);
    const Color color = SpecialIcons::capsule_color(Special::LASER);
    const Rect column = grid.cells(_laser_col, 1, 1, H);
    const float middle = column.center().x, half = std::max(2.f, 0.2f * cell) * (0.4f + 0.6f * left);
    c.fill(column, color.alpha(0.3f * left));
    c.fill({middle - half, column.y, 2 * half, column.h}, color.alpha(0.55f * left * flicker));
    c.fill({middle - 0.35f * half, column.y, 0.7f * half, column.h}, {1, 1, 1, 0.85f * left * flicker});
    const float head = std::min(1.f, 3 * (1 - left));
    if (head < 1) {
        const Vec2 at{middle, column.y + head * column.h};
        c.disc(at, 0.42f * cell, {1, 1, 1, 0.5f});
        c.disc(at, 0.24f * cell, {1, 1, 1, 0.95f});
    } else c.disc({middle, column.bottom()}, 0.9f * cell, color.alpha(0.22f * 2.2f * left));
}

void BoardView::_draw_pips(Canvas& c, Color ball) const {
    const Vec2 corner{grid.field().right() - 6, grid.field().y};
    const float life = std::max(2.5f, 0.13f * grid.cell), hit = std::max(2.f, 0.1f * grid.cell),
                shot = std::max(2.f, 0.09f * grid.cell);
    for (int i = 0; i < Game->orbit.balls_left; ++i)
        c.disc(corner + Vec2{-3 * life * float(i), 7}, life, ball.alpha(0.85f));
    if (Game->orbit.pierce_left() > 0)
        for (int i = 0; i < Game->orbit.pierce_left(); ++i)
            c.disc(corner + Vec2{-2.8f * hit * float(i), 7 + 3.2f * hit}, hit, HOT.alpha(0.95f));
    for (int i = 0; i < Game->orbit.shots; ++i) {
        const Vec2 top = corner + Vec2{-2.4f * shot * float(i), 14};
        c.line(top, top + Vec2{0, 0.32f * grid.cell}, GOLD.alpha(0.85f), shot);
    }
}
