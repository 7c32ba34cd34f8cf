#include "ui/kit/decor.h"
#include "base/random.h"
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/looks.h"
#include "core/palette.h"

// ---- MarqueeLabel ----

static constexpr float SPEED = 16, PAUSE = 1.1f, SLACK = 6;

MarqueeLabel::MarqueeLabel(Text text, Ink ink) : Moving(each_beat), _label(&add<Label>()) {
    set_clip(true);
    setup(std::move(text), std::move(ink));
}
void MarqueeLabel::setup(Text text, Ink ink) {
    _ink = std::move(ink);
    _label->set_text(std::move(text));
    _label->set_ink(_ink);
    _offset = 0;
    _way = 1;
    _pause = PAUSE;
    _label->set_shift({});
}
void MarqueeLabel::set_special(bool on, Color accent) {
    _accent = accent;
    if (std::exchange(_special, on) && !on) _label->set_ink(_ink);
}
float MarqueeLabel::measure_height(float) const { return _label->min_height(_label->min_width()); }
void MarqueeLabel::arrange() {
    const float width = _label->min_width(), height = _label->min_height(width);
    _label->set_rect({0, std::max(0.f, (size().y - height) / 2), width, height});
}
void MarqueeLabel::_shimmer(float seconds) {
    _shimmered += seconds;
    const float k = 0.5f + 0.5f * std::sin(3.2f * _shimmered);
    Ink ink = _ink;
    ink.color = (_ink.color ? *_ink.color : Palette->TEXT_BRIGHT).mix(_accent, 0.4f + 0.55f * k);
    ink.outline = 1 + 1.5f * k;
    ink.outline_color = _accent.alpha(0.4f * k);
    _label->set_ink(ink);
}
void MarqueeLabel::step(float seconds) {
    if (_special) _shimmer(seconds);
    const float far = _label->size().x - size().x;
    if (far <= SLACK) {
        _offset = 0;
    } else if (_pause > 0) {
        _pause -= seconds;
        return;
    } else {
        _offset = std::clamp(_offset + _way * SPEED * seconds, 0.f, far);
        if (_offset == 0 || _offset == far) {
            _way = _offset == 0 ? 1.f : -1.f;
            _pause = PAUSE;
        }
    }
    _label->set_shift({-_offset, 0});
}

// ---- Name flip ----

static void flip(Letter& letter, const Map& values) {
    constexpr float PERIOD = 3.4f, FLIP = 0.55f, STAGGER = 0.075f;
    const Color first = from_hex(values["c1"].text("ff219e"), {}), second = from_hex(values["c2"].text("2ef2ff"), {});
    const float height = float(std::clamp(values["h"].real(14), 1., 200.)), i = float(letter.index),
                alpha = letter.color.a;
    Color color = first.mix(second, 0.5f + 0.5f * std::sin(1.7f * letter.seconds - 0.42f * i));
    const float u = wrap(letter.seconds - STAGGER * i, PERIOD);
    if (u < FLIP) {
        const float scale = std::cos(TAU * u / FLIP);
        color = color.lighter(0.45f * (1 - std::abs(scale)));
        letter.transform.scale.y *= scale;
        letter.transform.pivot.y = -0.36f * height;
    }
    letter.color = color.alpha(alpha);
}
Markup flip_name(const std::string& nick, Color c, float size) {
    [[maybe_unused]] static const bool known = (add_letter_effect("flipname", flip), true);
    const Hsv hsv = c.hsv();
    const Color other = from_hsv(
        {wrap(hsv.hue + 0.33f, 1), std::clamp(hsv.saturation * 0.9f, 0.35f, 1.f), std::min(1.f, hsv.value + 0.1f)});
    return {fmt("[flipname c1=%s c2=%s h=%d]%s[/flipname]", c.hex(), other.hex(), size, escaped(nick))};
}

// ---- PanelGlow ----

PanelGlow::PanelGlow(Color color, float corner) : _color(color), _corner(corner) {
    set_pointer(Pointer::ignore);
    shown_changed.connect(this, [this] {
        if (shown()) _wait(1, 3.5f);
        else _next.stop();
    });
}
void PanelGlow::_wait(float least, float most) {
    _next = after_ms(this, int(1000 * Random().real(least, most)), [this] { _breathe(); });
}
void PanelGlow::_breathe() {
    if (effects().ambience == 0) return _wait(2.5f, 6);
    const auto breath = [this](float phase) {
        _phase = phase;
        redraw();
    };
    _next = animate(this, {{1800, breath}, {[this] { _wait(2.5f, 6); }}});
}
void PanelGlow::draw(Canvas& c) {
    const float a = std::sin(TAU / 2 * _phase);
    const auto* panel = dynamic_cast<const Panel*>(parent());
    const Sides in = panel ? panel->box().inner : Sides();
    const Rect base{-in.left, -in.top, size().x + in.left + in.right, size().y + in.top + in.bottom};
    if (a > 0.001f)
        c.box(base, {.edge = _color.lighter(0.45f).alpha(0.95f * a),
                        .glow = _color.alpha(0.45f * a),
                        .radius = _corner,
                        .border = 3,
                        .glow_size = 16});
}
void add_panel_glow(Control& panel, Color color, float corner) {
    if (!classic_chrome()) panel.add<PanelGlow>(color, corner);
}

// ---- GradientBorder ----

GradientBorder::GradientBorder(Color color, float corner, float outside)
    : Moving(each_beat), _color(color), _corner(corner), _outside(outside) {
    set_pointer(Pointer::ignore);
}
void GradientBorder::step(float seconds) {
    _seconds += seconds;
    if (effects().ambience == 0) rest();
    redraw();
}
// The point after this way along the edge: clockwise, from the left end of the upper side
static Vec2 along(Rect track, float r, float way) {
    const float across = track.w - 2 * r, down = track.h - 2 * r, turn = TAU / 4 * r;
    const Vec2 corners[] = {{track.right() - r, track.y + r}, {track.right() - r, track.bottom() - r},
        {track.x + r, track.bottom() - r}, {track.x + r, track.y + r}};
    const Vec2 starts[] = {{track.x + r, track.y}, {track.right(), track.y + r}, {track.right() - r, track.bottom()},
        {track.x, track.bottom() - r}};
    const Vec2 ways[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    for (size_t side = 0; side < 4; ++side) {
        const float edge = side % 2 ? down : across;
        if (way < edge) return starts[side] + ways[side] * way;
        way -= edge;
        if (way < turn || side == 3) {
            const float angle = (float(side) - 1) * TAU / 4 + way / r;
            return corners[side] + Vec2{std::cos(angle), std::sin(angle)} * r;
        }
        way -= turn;
    }
    return {};
}
void GradientBorder::draw(Canvas& c) {
    constexpr float SPEED = 300, TAIL = 100;
    constexpr int DOTS = 26;
    const Rect track = Rect({}, size()).grown(_outside);
    const float strength = effects().ambience_mul();
    if (track.w < 8 || track.h < 8 || strength == 0) return;
    const float r = std::clamp(_corner, 1.f, std::min(track.w, track.h) / 2),
                length = 2 * (track.w + track.h) - 8 * r + TAU * r, head = _seconds * SPEED;
    for (int i = 0; i < DOTS; ++i) {
        const float part = float(i) / DOTS;
        c.disc(along(track, r, wrap(head - TAIL * part, length)), 2.4f * (1 - 0.55f * part),
            _color.alpha(0.9f * (1 - part) * strength));
    }
    c.disc(along(track, r, wrap(head, length)), 2.7f, Color().alpha(0.9f * strength));
}
