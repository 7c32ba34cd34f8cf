#include "ui/kit/scenes/floating_pieces.h"
#include "core/effects.h"
#include "core/looks.h"
#include "core/palette.h"
#include "ui/kit/fx_shapes.h"

static constexpr float SPARK_LIFE = 0.95f, MARGIN = 70;

static float between(float from, float to, float part) { return from + (to - from) * part; }
static Color color_at(float way) {   // the colours of the theme's blocks, one after the other; `way`: 0 to 1
    const auto block = [](float at) { return Palette->block_color(int(at) % 5 + 1); };
    const Color color = block(5 * way).mix(block(5 * way + 1), 5 * way - std::floor(5 * way));
    return classic_chrome() ? color.darker(0.3f) : color;   // light pieces would look like smudges on the light ground
}

FloatingPieces::FloatingPieces() : Moving(each_beat) { set_pointer(Pointer::pass); }

// ---- Pieces ----

FloatingPieces::Piece FloatingPieces::_make_piece(bool from_below) {
    const auto any = [this](float low, float high) { return _random.real(low, high); };
    const float depth = any(0, 1), speed = between(0.5f, 1.15f, depth);
    Piece p;
    p.type = _random.range(1, Pieces::TYPE_COUNT);
    p.pos = {any(0, std::max(size().x, 1.f)), from_below ? size().y + 60 : any(0, size().y)};
    p.vel = Vec2{any(-14, 14), any(-34, -12)} * speed;
    p.rot = any(0, TAU);
    p.rotspeed = any(-0.9f, 0.9f) * between(0.55f, 1, depth);
    p.hue = any(0, 1);
    p.huespeed = any(0.03f, 0.12f);
    p.cell = any(15, 28) * between(0.6f, 1.12f, depth);
    p.depth = depth;
    return p;
}
void FloatingPieces::_sort() {
    std::sort(_pieces.begin(), _pieces.end(), [](const Piece& a, const Piece& b) { return a.depth < b.depth; });
}

void FloatingPieces::step(float seconds) {
    const bool bursts =
        !_sparks.empty() || std::any_of(_pieces.begin(), _pieces.end(), [](const Piece& p) { return p.burst > 0; });
    if (effects().ambience == 0 && !_pieces.empty() && !bursts) return;
    if (_pieces.empty()) {
        for (int i = 0; i < COUNT; ++i) _pieces.push_back(_make_piece(false));
        _sort();
    }
    _move_pieces(seconds);
    _move_sparks(seconds);
    _move_fireflies(seconds);
    redraw();
}
void FloatingPieces::_move_pieces(float seconds) {
    bool sort = false;
    for (Piece& p : _pieces) {
        p.burst = std::max(0.f, p.burst - seconds);
        p.pos = p.pos + p.vel * seconds;
        p.rot += p.rotspeed * seconds;
        p.hue = wrap(p.hue + p.huespeed * seconds, 1);
        if (p.pos.y < -MARGIN) p = _make_piece(true), sort = true;
        else if (p.pos.x < -MARGIN) p.pos.x = size().x + MARGIN;
        else if (p.pos.x > size().x + MARGIN) p.pos.x = -MARGIN;
    }
    if (sort) _sort();
}

// Calls `visit` with the top left corner of each cell, in cells from the piece's middle.
template <class F> static void each_cell(int type, F visit) {
    const Cells& cells = Pieces::cells(type, 0);
    const auto [left, right] =
        std::minmax_element(cells.begin(), cells.end(), [](const Cell& a, const Cell& b) { return a.x < b.x; });
    const auto [top, bottom] =
        std::minmax_element(cells.begin(), cells.end(), [](const Cell& a, const Cell& b) { return a.y < b.y; });
    const Vec2 middle{float(left->x + right->x + 1) / 2, float(top->y + bottom->y + 1) / 2};
    for (const Cell& cell : cells) visit(Vec2{float(cell.x), float(cell.y)} - middle);
}

bool FloatingPieces::try_pop(Vec2 at) {
    const auto hit = std::find_if(_pieces.rbegin(), _pieces.rend(), [at](const Piece& p) {
        const Vec2 d = at - p.pos, turned = at_angle(-p.rot, d.x) + at_angle(TAU / 4 - p.rot, d.y);
        bool inside = false;
        each_cell(p.type, [&](Vec2 cell) {
            inside = inside || Rect(cell * p.cell - Vec2{2, 2}, {p.cell + 2, p.cell + 2}).has(turned);
        });
        return inside;
    });
    if (hit == _pieces.rend()) return false;
    _burst(*hit);
    return true;
}
void FloatingPieces::_burst(Piece& p) {
    constexpr int SPARKS = 18;
    p.burst = BURST_TIME;
    const Color color = color_at(p.hue);
    for (int i = 0; i < SPARKS; ++i) {
        const float angle = TAU * float(i) / SPARKS + _random.real(-0.18f, 0.18f);
        _sparks.push_back(
            {p.pos, at_angle(angle, _random.real(90, 240)), _random.real(0.55f, SPARK_LIFE), i % 4 ? color : Color()});
    }
}
void FloatingPieces::handle(Event& event) {
    if (event.kind == Event::press && event.button == 1 && try_pop(event.at)) event.used = true;
}

void FloatingPieces::draw(Canvas& canvas) {
    for (const Piece& p : _pieces) _draw_piece(canvas, p);
    _draw_sparks(canvas);
    _draw_fireflies(canvas);
}
void FloatingPieces::_draw_piece(Canvas& canvas, const Piece& p) const {
    const float glow = p.burst / BURST_TIME, done = 1 - glow;
    const float flip = glow > 0 ? std::cos(done * TAU) : 1, swell = glow > 0 ? 1 + 0.3f * std::sin(done * TAU / 2) : 1;
    const Color color = color_at(p.hue);
    const float light = (1 + 4.5f * glow) * between(0.5f, 1, p.depth), halo = 3 + 5 * (1 - p.depth), c = p.cell;
    if (glow > 0) canvas.disc(p.pos, c * (2.2f + 1.4f * done), color.alpha(0.16f * glow));

    const Transform outer = canvas.set_transform({.shift = p.pos, .turn = p.rot, .scale = {swell, swell * flip}});
    each_cell(p.type, [&](Vec2 cell) {
        const Rect square(cell * c, {c - 2, c - 2});
        canvas.fill({square.at() - Vec2{halo, halo}, Vec2{c + 2 * halo, c + 2 * halo}},
            color.alpha(std::min(0.07f * light, 0.6f)));
        canvas.fill(square, color.alpha(std::min(0.14f * light, 0.85f)));
        const Vec2 edge[] = {square.at(), {square.right(), square.y}, {square.right(), square.bottom()},
            {square.x, square.bottom()}, square.at()};
        canvas.line(edge, color.alpha(std::min(0.5f * light * between(0.55f, 1, p.depth), 1.f)),
            between(0.9f, 2, p.depth), Edge::smooth);
    });
    canvas.set_transform(outer);
}

// ---- Sparks and fireflies ----

void FloatingPieces::_move_sparks(float seconds) {
    std::erase_if(_sparks, [seconds](Spark& s) { return (s.life -= seconds) <= 0; });
    for (Spark& s : _sparks) {
        s.vel = (s.vel + Vec2{0, 150 * seconds}) * std::max(0.f, 1 - 1.8f * seconds);
        s.pos = s.pos + s.vel * seconds;
    }
}
void FloatingPieces::_draw_sparks(Canvas& canvas) const {
    for (const Spark& s : _sparks) {
        const float left = s.life / SPARK_LIFE;
        canvas.line(s.pos - s.vel * 0.03f, s.pos, s.color.alpha(0.5f * left), 2, Edge::smooth);
        canvas.disc(s.pos, 1 + 2.5f * left, s.color.alpha(left));
        canvas.disc(s.pos, 1.5f * left, Color().alpha(0.85f * left));
    }
}

void FloatingPieces::_move_fireflies(float seconds) {
    if (effects().ambience == 0) {
        _fireflies_light = 0;
        return;
    }
    _still += seconds;
    if ((pointer_at() - _pointer).length() > 3) _still = 0, _pointer = pointer_at();
    _fireflies_light = std::clamp(_fireflies_light + (_still > 5 ? 0.6f : -0.6f) * seconds, 0.f, 1.f);
    if (_fireflies.empty() && _fireflies_light > 0)
        for (int i = 0; i < 6; ++i) {
            const Vec2 at{_random.real(0, size().x), _random.real(0, size().y)},
                vel{_random.real(-12, 12), _random.real(-12, 12)};
            _fireflies.push_back({at, vel, _random.real(0, TAU)});
        }
    for (Firefly& f : _fireflies) {
        f.phase += 2 * seconds;
        const Vec2 to = f.pos + f.vel * seconds + Vec2{std::cos(f.phase), std::sin(0.8f * f.phase)} * (6 * seconds);
        f.pos = {wrap(to.x + 10, size().x + 20) - 10, wrap(to.y + 10, size().y + 20) - 10};
    }
}
void FloatingPieces::_draw_fireflies(Canvas& canvas) const {
    if (_fireflies_light <= 0.001f) return;
    constexpr Color color{0.85f, 1, 0.7f};
    for (const Firefly& f : _fireflies) {
        const float a = _fireflies_light * (0.6f + 0.3f * std::sin(1.7f * f.phase));
        canvas.disc(f.pos, 3.6f, color.alpha(0.22f * a));
        canvas.disc(f.pos, 1.4f, color.alpha(a));
    }
}
