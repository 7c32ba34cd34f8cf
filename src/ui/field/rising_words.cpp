#include "ui/field/rising_words.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color WHITE{1, 1, 1};

void RisingWords::add(std::string text, Color color, float seconds) {
    _all.push_back({std::move(text), color, seconds});
}

float RisingWords::add_streak(std::string text, Color base, int length, Particles& sparks, const FieldGrid& grid) {
    const float heat = std::clamp(float(length - 2) / 6, 0.f, 1.f);
    const Color color = base.mix({1, 0.55f, 0.2f}, 0.7f * heat).mix(WHITE, 0.35f * heat * heat);
    _all.push_back({std::move(text), color, 1.1f + 0.5f * heat, heat});
    if (heat <= 0.3f || !effects().effects_enabled) return heat;
    const Rect field = grid.field();
    for (int i = sparks.take(int(std::round(16 * heat * effects().ambience_mul()))); i > 0; --i) {
        const Vec2 off{fx_random.real(-1, 1), fx_random.real(-0.5f, 0.5f)},
            speed = at_angle(fx_random.real(0, TAU), fx_random.real(70, 90 + 260 * heat)) - Vec2{0, 40};
        sparks.add(Vec2{field.center().x, field.y + 0.4f * field.h} + off * grid.cell, speed,
            fx_random.real(0.4f, 0.5f + 0.5f * heat), color);
    }
    return heat;
}

bool RisingWords::step(float seconds) {
    if (_all.empty()) return false;
    std::erase_if(_all, [seconds](Words& words) { return (words.t += seconds) >= words.dur; });
    return true;
}

// True for emoji and similar signs, which look small beside letters
static bool has_picture_sign(std::string_view text) {
    for (size_t i = 0; i < text.size(); ++i) {
        const auto lead = uint8_t(text[i]), next = uint8_t(i + 1 < text.size() ? text[i + 1] : 0);
        // Signs above U+FFFF, and from U+2100 to U+2BFF
        if (lead >= 0xf0 || (lead == 0xe2 && next >= 0x84 && next < 0xb0)) return true;
    }
    return false;
}
// A brighter colour: dark accents of light themes would be hard to see in a dark well
static Color readable(Color color) {
    const float light = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
    return light < 0.65f ? color.mix(WHITE, (0.65f - light) / (1 - light)) : color;
}
// Paints the words once, in one size. Words grow while they are shown, so their picture is scaled: letters in many
// sizes would fill the memory for glyphs.
static constexpr float RIM = 12;
void RisingWords::_paint(Words& words, const FieldGrid& grid) {
    const Font font = I18n->title_font(700);
    const float wanted =
        std::max(18.f, 0.85f * grid.cell) * (1 + 0.9f * words.heat) * (has_picture_sign(words.text) ? 1.9f : 1);
    const float size =
        std::floor(wanted * std::min(1.f, 0.92f * grid.field().w / (font.width(words.text, wanted) + 1)));
    const Vec2 room{std::ceil(font.width(words.text, size)) + 2 * RIM, std::ceil(font.height(size)) + 2 * RIM};
    words.baseline = std::round(RIM + font.ascent(size));
    words.picture.paint(room, [&](Canvas& c) {
        const Vec2 at{room.x / 2, words.baseline};
        const Color color = readable(words.color);
        if (words.heat > 0.01f)
            for (const float reach : {8.f, 4.f})
                c.text(at, words.text,
                    {.size = size,
                        .color = CLEAR,
                        .font = font,
                        .outline = reach,
                        .outline_color = color.alpha(0.2f * words.heat)},
                    Align::center);
        c.text(at, words.text,
            {.size = size, .color = color, .font = font, .shadow = {0, 0, 0, 0.8f}, .shadow_shift = {2, 2}},
            Align::center);
    });
}
void RisingWords::draw(Canvas& c, const FieldGrid& grid) {
    const Rect field = grid.field();
    float highest = field.bottom();   // upper edge of the newer words, above which older words stand
    for (size_t i = _all.size(); i-- > 0;) {
        Words& words = _all[i];
        if (words.baseline <= 0) _paint(words, grid);
        const float part = std::clamp(words.t / words.dur, 0.f, 1.f),
                    pop = 1 + 0.25f * words.heat * (1 - std::clamp(5 * part, 0.f, 1.f));
        const Vec2 size = words.picture.size() * pop,
                   at{field.center().x, std::min(highest, field.y + 0.4f * field.h - part * 2.5f * grid.cell)};
        c.picture(words.picture.picture(), {grid.snap(at - Vec2{size.x / 2, words.baseline * pop}), size},
            Color().alpha(std::clamp(1.6f * (1 - part), 0.f, 1.f)));
        highest = at.y - std::max({18.f, 0.85f * grid.cell, words.baseline * pop - RIM}) - 6;
    }
}
