#include "ui/kit/scenes/crest_evolve.h"
#include "core/audio.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "ui/kit/fx_shapes.h"
#include "ui/kit/layers.h"
#include "ui/kit/rank_crest.h"

static constexpr float LETTER = 64;
static float part(float value) { return std::clamp(value, 0.f, 1.f); }

CrestEvolve::CrestEvolve(int old_tier, int new_tier, int rating) : _old(old_tier), _new(new_tier), _rating(rating) {
    set_pointer(Pointer::stop);
    set_level(Layer::RANK_CEREMONY);
    fallback.connect(this, [this](Event& event) {
        if (event.kind == Event::key_down && !event.used) _hurry(event);
    });
    _impact = {CW * _random.real(0.38f, 0.62f), CH * _random.real(0.3f, 0.48f)};
    for (size_t i = 0; i < _cracks.size(); ++i) {
        float angle = TAU * float(i) / float(_cracks.size()) + _random.real(-0.25f, 0.25f);
        _cracks[i][0] = _impact;
        for (size_t k = 1; k < _cracks[i].size(); ++k) {
            angle += _random.real(-0.45f, 0.45f);
            _cracks[i][k] = _cracks[i][k - 1] + at_angle(angle, CW * _random.real(0.08f, 0.15f));
        }
    }
}
void CrestEvolve::handle(Event& event) {
    if (event.kind == Event::press) _hurry(event);
}
void CrestEvolve::_hurry(Event& event) {   // a press counts only after the old crest has burst
    if (!_broken) return;
    _t = std::max(_t, T_END);
    event.used = true;
}

void CrestEvolve::step(float seconds) {
    _t += seconds;
    if (!_broken && _t >= T_BREAK) _break();
    const float k = part(_t / T_CRACK), shake = 5 * k * k;
    _shake = {_random.real(-shake, shake), _random.real(-shake, shake)};
    for (Shard& s : _shards) {
        s.vel.y += GRAV * seconds;
        s.pos = s.pos + s.vel * seconds;
        s.rot += s.spin * seconds;
    }
    for (Spark& s : _sparks) {
        s.age += seconds;
        s.vel = s.vel * (1 - 1.8f * seconds) + Vec2{0, 0.35f * GRAV * seconds};
        s.pos = s.pos + s.vel * seconds;
    }
    std::erase_if(_sparks, [](const Spark& s) { return s.age >= s.life; });
    set_tint(Color().alpha(1 - part((_t - T_END) / T_FADE)));
    redraw();
    if (_t < T_END + T_FADE) return;
    rest();
    finished.emit();
    remove();
}

void CrestEvolve::_break() {
    _broken = true;
    std::vector<Vec2> rim;
    const auto corners = RankCrest::shield({}, CW);
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vec2 side = corners[(i + 1) % corners.size()] - corners[i];
        const int pieces = std::max(2, int(side.length() / (CW * 0.16f)));
        for (int j = 0; j < pieces; ++j)
            rim.push_back(corners[i] + side * ((float(j) + _random.real(-0.2f, 0.2f)) / float(pieces)));
    }
    for (size_t i = 0; i < rim.size(); ++i) {
        const Vec2 a = rim[i], b = rim[(i + 1) % rim.size()], middle = (_impact + a + b) * (1 / 3.f),
                   out = middle - _impact;
        const Vec2 way = out.length() > 0 ? out * (1 / out.length()) : Vec2{0, -1};
        const Vec2 speed = way * _random.real(260, 520) + Vec2{_random.real(-60, 60), -_random.real(120, 280)};
        _shards.push_back({{_impact - middle, a - middle, b - middle}, middle, speed, 0, _random.real(-9, 9)});
    }
    const Color from = RankCrest::badge_of(_old).color, to = RankCrest::badge_of(_new).color;
    for (int i = 0; i < 70; ++i)
        _sparks.push_back({_impact, at_angle(_random.real(0, TAU), _random.real(120, 620)), 0, _random.real(0.5f, 1.3f),
            from.mix(to, _random.real()).lighter(0.3f)});
    Audio->play_sfx("win");
}

// ---- Drawing ----

Vec2 CrestEvolve::_corner() const { return size() * 0.5f - Vec2{CW / 2, CH / 2 + 24}; }

void CrestEvolve::draw(Canvas& canvas) {
    canvas.fill({{}, size()}, {0, 0, 0.02f, 0.72f * part(_t / 0.25f)});
    _draw_new(canvas);
    if (_broken) _draw_pieces(canvas);
    else _draw_old(canvas);
    _draw_words(canvas);
}
void CrestEvolve::_draw_new(Canvas& canvas) const {
    const float rise = part((_t - T_BREAK + 0.15f) / 0.55f);
    if (rise <= 0) return;
    const RankCrest::Badge badge = RankCrest::badge_of(_new);
    const Vec2 at = _corner(), center = at + Vec2{CW / 2, CH / 2};
    const float halo = 1 - std::pow(1 - rise, 2.5f), grown = 1 - std::pow(1 - rise, 1 / 0.35f),
                pulse = 0.5f + 0.5f * std::sin(4 * _t);
    for (int i = 0; i < 5; ++i) {
        const float radius = CW * (0.62f + 0.18f * float(i) + 0.45f * halo) + 4 * pulse;
        ring(canvas, center + Vec2{0, 0.02f * CH}, radius, badge.color.alpha((0.22f - 0.04f * float(i)) * rise), 3);
    }

    const float scale = 0.55f + 0.45f * grown + 0.05f * std::sin(rise * TAU / 2);
    const Transform outer = canvas.set_transform({.scale = {scale, scale}, .pivot = center});
    canvas.polygon(RankCrest::shield(center - Vec2{CW, CH} * (1.18f / 2), 1.18f * CW), badge.color.alpha(0.25f * rise),
        Edge::smooth);
    RankCrest::draw(canvas, at, CW, badge, LETTER);
    canvas.set_transform(outer);
}
void CrestEvolve::_draw_old(Canvas& canvas) const {
    const RankCrest::Badge badge = RankCrest::badge_of(_old);
    const Vec2 at = _corner() + _shake;
    RankCrest::draw(canvas, at, CW, badge, LETTER);
    const size_t segments = size_t(std::ceil(5 * part(_t / T_CRACK)));
    for (auto crack : _cracks) {
        for (Vec2& p : crack) p = p + at;
        canvas.line(std::span(crack).first(segments + 1), badge.color.lighter(0.6f).alpha(0.9f), 2, Edge::smooth);
    }
    if (_t > 0.68f)
        canvas.polygon(RankCrest::shield(at, CW), Color().alpha((_t - 0.68f) / 0.12f * 0.85f), Edge::smooth);
}
void CrestEvolve::_draw_pieces(Canvas& canvas) const {
    const Color color = RankCrest::badge_of(_old).color, dark{color.r * 0.32f, color.g * 0.32f, color.b * 0.32f};
    const float seen = part(1 - (_t - T_BREAK) / 1.6f), flash = part(1 - (_t - T_BREAK) / 0.35f);
    const Vec2 at = _corner();
    if (seen > 0)
        for (const Shard& s : _shards) {
            const Transform outer = canvas.set_transform({.shift = at + s.pos, .turn = s.rot});
            canvas.polygon(s.corners, dark.alpha(seen), Edge::smooth);
            canvas.line(std::array{s.corners[0], s.corners[1], s.corners[2], s.corners[0]}, color.alpha(seen), 1.5f,
                Edge::smooth);
            canvas.set_transform(outer);
        }
    if (flash > 0) canvas.disc(at + _impact, CW * (0.6f + (1 - flash) * 1.6f), Color().alpha(0.55f * flash));
    for (const Spark& s : _sparks)
        canvas.line(at + s.pos - s.vel * 0.025f, at + s.pos, s.color.alpha(1 - s.age / s.life), 2, Edge::smooth);
}
void CrestEvolve::_draw_words(Canvas& canvas) const {
    const float seen = part((_t - T_BREAK - 0.25f) / 0.4f);
    if (seen <= 0) return;
    const RankCrest::Badge badge = RankCrest::badge_of(_new);
    const float middle = size().x / 2, top = _corner().y, line = top + CH + 58;
    const Font font = I18n->title_font(700);
    canvas.text({middle, top - 34}, tr("RANK UP"),
        {.size = 20, .color = Palette->TEXT_BRIGHT.alpha(seen), .font = font}, Align::center);
    const std::string name = tr(badge.label) + (_rating > 0 ? "  " + std::to_string(_rating) : "");
    const Ink large{.size = 34,
        .color = badge.color.alpha(seen),
        .font = font,
        .shadow = {0, 0, 0, 0.7f * seen},
        .shadow_shift = {2, 2}};
    canvas.text({middle, line}, name, large, Align::center);
    const std::string from = tr("from %s", title_case(tr(RankCrest::badge_of(_old).label)));
    canvas.text(
        {middle, line + 28}, from, {.size = 14, .color = Palette->TEXT_DIM.alpha(seen), .font = font}, Align::center);
}
