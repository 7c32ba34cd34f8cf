#include "ui/solo/journey_curtain.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/themes.h"
#include "game/game.h"
#include "ui/kit/layers.h"
#include <algorithm>

namespace {
// When each part begins or ends, in seconds
constexpr float CLOSED = 0.95f, WAY_SHOWN = 1.4f, TRAVELLED = 2.3f, CARD_GOES = 2.8f, OPENS = 3.3f, OPEN = 3.9f;
constexpr float FIRST_CARD = 1.46f;

float part(float t, float from, float to) { return std::clamp((t - from) / (to - from), 0.f, 1.f); }
float soft(float t) { return 0.5f - 0.5f * std::cos(TAU / 2 * t); }
float settling(float t) { return 1 - (1 - t) * (1 - t) * (1 - t); }

Color accent_of(const std::string& theme) {
    const Theme* const known = find_theme(theme);
    return known ? known->cyan : Palette->NEON_CYAN;
}
}

JourneyCurtain::JourneyCurtain(Stage stage, Fn arrive)
    : _stage(std::move(stage)), _from(Game->clock_ms()), _accent(accent_of(_stage.theme)), _cloth(Palette->BG_DEEP),
      _ink(Palette->TEXT_BRIGHT), _arrive(std::move(arrive)), _way(_stage.number) {
    set_pointer(Pointer::ignore);
    set_level(Layer::JOURNEY);
    if (_stage.number == 1) std::exchange(_arrive, {})();
    each_frame(this, [this](float) { _step(); });
}
float JourneyCurtain::_time() const { return float(Game->clock_ms() - _from) / 1000; }

void JourneyCurtain::_step() {
    const float t = _time();
    if (_arrive && t >= CLOSED) std::exchange(_arrive, {})();
    if (t >= (_stage.number == 1 ? FIRST_CARD : OPEN)) return remove();
    redraw();
}

void JourneyCurtain::draw(Canvas& c) {
    const Vec2 view = c.size();
    const float t = _time();
    if (_stage.number == 1) {
        const float left = 1 - part(t, 0.96f, FIRST_CARD);
        c.fill({{}, view}, _accent.alpha(0.35f * part(t, 0, 0.14f) * left));
        return _draw_card(c, part(t, 0, 0.16f) * left, 1, 0);
    }
    const float half = std::ceil(view.y / 2) + 2, opened = part(t, OPENS, OPEN),
                shut = soft(part(t, 0, CLOSED)) * (1 - opened * opened * opened);
    for (const bool low : {false, true}) {
        const float top = low ? view.y - shut * (view.y - half + 2) : (shut - 1) * half;
        const float edge = low ? top : top + half;
        c.fill({0, top, view.x, half}, _cloth);
        c.fill({0, low ? edge : edge - 16, view.x, 16}, _accent.alpha(0.28f));
        c.fill({0, low ? edge : edge - 4, view.x, 4}, _accent);
    }
    const float travel = part(t, WAY_SHOWN, TRAVELLED),
                shown = part(t, CLOSED, WAY_SHOWN) * (1 - part(t, CARD_GOES, OPENS));
    draw_journey_rush(c, _accent, t, settling(part(t, 0, 0.9f)) * (1 - travel));
    _way.draw(c, _accent, t, shown, settling(travel));
    const float grown = part(t, 0, 0.7f) - 1, leaving = part(t, CARD_GOES, OPENS);
    // The card grows a little too large, then settles
    const float scale = 0.86f + 0.14f * (1 + 2.7f * grown * grown * grown + 1.7f * grown * grown);
    _draw_card(c, part(t, 0, 0.6f) * (1 - part(t, CARD_GOES, CARD_GOES + 0.35f)), scale, 26 * leaving * leaving);
}

void JourneyCurtain::_draw_card(Canvas& c, float alpha, float scale, float risen) const {
    if (alpha <= 0) return;
    constexpr float GAP = 8;
    const bool first = _stage.number == 1;
    const Font font = I18n->ui_font();
    struct Line {
        std::string text;
        float size;
        Color color;
        float outline;
    } lines[] = {{first ? tr("◈  T H E   J O U R N E Y   B E G I N S  ◈")
                        : tr("◈  T H E   J O U R N E Y   C O N T I N U E S  ◈"),
                     phone_or(17, 20), legible(_accent, _cloth), 0},
        {tr("STAGE %d", _stage.number), phone_or(52, 64), _ink, 10},
        {tr("%s   ·   survive %ds", _stage.map, _stage.seconds), phone_or(22, 26), _ink, 0}};
    float width = 0, height = -GAP;
    for (Line& line : lines) {
        line.size *= std::min(1.f, (c.size().x - 40) / font.width(line.text, line.size));
        width = std::max(width, font.width(line.text, line.size));
        height += font.height(line.size) + GAP;
    }
    const float top = first ? (c.size().y - height) / 2 : 0.24f * c.size().y;
    const Rect card{(c.size().x - width) / 2, top - risen, width, height};
    const Transform before = c.set_transform({.scale = {scale, scale}, .pivot = card.center()});
    c.box({card.x - 60, card.y - 26, card.w + 120, card.h + 52},
        {.fill = _cloth.alpha(0.85f * alpha), .edge = _accent.alpha(0.45f * alpha), .radius = 16, .border = 1});
    float y = card.y;
    for (const Line& line : lines) {
        const Ink ink{.size = line.size,
            .color = line.color.alpha(alpha),
            .font = font,
            .outline = line.outline,
            .outline_color = _accent.alpha(0.95f * alpha)};
        c.text({c.size().x / 2, y + font.ascent(line.size)}, line.text, ink, Align::center);
        y += font.height(line.size) + GAP;
    }
    c.set_transform(before);
}
