#include "ui/play/touch_next_chip.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "game/game.h"
#include "ui/field/special_icons.h"
#include "ui/play/hud.h"
#include <algorithm>

static constexpr float POP_S = 0.35f, NEAR_FULL = 0.8f;

static int next_special() { return Game->inventory.empty() ? -1 : Game->inventory.front(); }

NextSpecialChip::NextSpecialChip() : _code(next_special()) {
    set_pointer(Pointer::ignore);
    set_min_size({50, 50});
    Game->inventory_changed.connect(this, &NextSpecialChip::_on_inventory);
}
NextSpecialChip::Urgency NextSpecialChip::urgency() {
    const float cap = float(Game->inventory_cap), held = float(Game->inventory.size());
    if (cap <= 0 || held == 0) return Urgency::calm;
    return held >= cap ? Urgency::full : held >= NEAR_FULL * cap ? Urgency::nearly_full : Urgency::calm;
}
void NextSpecialChip::_on_inventory() {
    const int code = next_special();
    if (std::exchange(_code, code) != code && code != -1 && effects().effects_enabled) _pop = 1;
    redraw();
    if (!awake()) wake();
}
void NextSpecialChip::step(float seconds) {
    if (_pop <= 0 && urgency() == Urgency::calm) return rest();
    _pop = std::max(0.f, _pop - seconds / POP_S);
    _t += seconds;
    redraw();
}

// ---- Drawing ----

void NextSpecialChip::draw(Canvas& c) {
    const Rect pill(1, 3, size().x - 2, size().y - 6);
    const bool any = _code != -1;
    if (any && urgency() != Urgency::calm) _draw_glow(c, pill);
    const Color fill =
        any ? Palette->BG_PANEL.mix(Hud::front_color(), 0.12f).alpha(0.94f) : Palette->BG_PANEL.alpha(0.8f);
    c.box(pill, Box{.fill = fill,
                    .edge = any ? Hud::front_color() : Palette->TEXT_DIM.alpha(0.35f),
                    .radius = pill.h / 2,
                    .border = any ? 2.f : 1.f});

    const Vec2 middle{pill.x + pill.h / 2, pill.y + pill.h / 2};
    const float radius = 0.36f * pill.h * (1 + 0.18f * _pop);
    if (any) {
        const Color color = Palette->block_color(_code);
        c.disc(middle, radius, color.darker(0.75f).mix(color, 0.22f).alpha(1));
        const float side = 1.56f * radius;
        SpecialIcons::draw_icon(c, {middle - Vec2{side, side} * 0.5f, {side, side}}, _code, color.lighter(0.45f));
    } else c.line(arc(middle, radius, 0, TAU), Palette->TEXT_DIM.alpha(0.4f), 1, Edge::smooth);
    if (size().x > 2 * size().y) _draw_words(c, pill);
    if (any && urgency() != Urgency::calm) _draw_glint(c, pill);
}
void NextSpecialChip::_draw_words(Canvas& c, Rect pill) const {
    const float k = pill.h / 44;   // 1 in the usual height
    const float left = pill.x + pill.h + 2, width = pill.right() - 0.3f * pill.h - left;
    const auto write = [&](float height, const std::string& text, float size, Color color) {
        c.text({left, pill.y + height * pill.h}, text, Ink{.size = k * size, .color = color}, Align::start, width);
    };
    if (_code == -1) return write(0.62f, tr("No special"), 16, Palette->TEXT_DIM.alpha(0.7f));
    write(0.4f, tr("NEXT"), 14, Palette->TEXT_DIM);
    const std::string name = tr(SpecialIcons::short_name(_code));
    const float fits = 17 * width / std::max(1.f, k * I18n->ui_font().width(name, 17));
    write(
        0.82f, name, std::clamp(fits, 12.f, 17.f), classic_chrome() ? Color{0.6f, 0.05f, 0.05f} : Palette->NEON_YELLOW);
}
void NextSpecialChip::_draw_glow(Canvas& c, Rect pill) const {
    const bool full = urgency() == Urgency::full;
    const Color color = full ? Color{1, 0.2f, 0.15f} : Color{1, 0.6f, 0.1f};
    const float pulse = 0.5f + 0.5f * std::sin(_t * (full ? 5.5f : 3.2f));
    for (int i = 0; i < 4; ++i) {
        const Rect ring = pill.grown(2 + 2.5f * float(i) + 2 * pulse);
        c.box(ring, Box{.edge = color.alpha((0.55f - 0.12f * float(i)) * (0.45f + 0.55f * pulse)),
                        .radius = ring.h / 2,
                        .border = 2});
    }
}
void NextSpecialChip::_draw_glint(Canvas& c, Rect pill) const {   // a band of light crosses the chip
    constexpr float SWEEP_S = 0.55f;
    const float part = std::fmod(_t, urgency() == Urgency::full ? 1.1f : 2.2f) / SWEEP_S;
    if (part >= 1) return;
    const float band = 0.55f * pill.h, top = pill.y + 2, bottom = pill.bottom() - 2, lean = 0.45f * (bottom - top);
    const float foot = pill.x - 2 * band + part * (pill.w + 3 * band);
    const auto corner = [&](float x, float y) {
        return Vec2{std::clamp(x, pill.x + pill.h / 4, pill.right() - pill.h / 4), y};
    };
    const Vec2 corners[] = {
        corner(foot, bottom), corner(foot + lean, top), corner(foot + lean + band, top), corner(foot + band, bottom)};
    c.polygon(corners, Color{1, 1, 1, 0.3f * std::sin(TAU / 2 * part)}, Edge::smooth);
}
