#include "base/clock.h"
#include "core/audio.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "ui/field/opponents.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color RED{1, 0.22f, 0.3f}, DANGER{1, 0.16f, 0.22f}, SHADOW{0, 0, 0};

// The yellow of bright themes is dark, and would be hard to see on dark fields
static Color target_color() { return legible(Palette->NEON_YELLOW, {0.1f, 0.08f, 0.1f}, 7); }

// ---- Events that begin a mark ----

void Opponents::_set_target(int slot) {
    if (slot && slot != _target) Audio->play_sfx("rotate");
    _target = slot;
    _marks->redraw();
}
void Opponents::_set_revenge(int slot) {
    _revenge_slot = slot;
    if (slot) _revenge_flash_t = REVENGE_FLASH;
    _marks->redraw();
}
void Opponents::_hit(int slot) {
    if (const auto seat = _seats.find(slot); seat != _seats.end() && effects().fx_opp_hit)
        seat->second.impact = IMPACT_DUR;
}
void Opponents::flash_slot(int slot) {
    _flash_slot = slot;
    _flash_t = IMPACT_DUR;
    _hit(slot);
    _marks->redraw();
}
void Opponents::play_ko(int slot, KoFinisher::State state) {
    if (const auto seat = _seats.find(slot); seat != _seats.end()) seat->second.ko = std::move(state);
    _marks->redraw();
}
void Opponents::raid_boss_hit(int amount, const std::string& kind) {
    constexpr size_t MOST = 6;
    Pop pop{fmt("−%d", amount), {1, 0.55f, 0.35f}, false};
    if (kind == "absorbed") pop = {fmt("⛨ ABSORBED −%d", amount), Palette->NEON_CYAN, false};
    if (kind == "break") pop = {"⛨ SHIELD DOWN", {1, 0.9f, 0.4f}, true};
    _boss_hit_ms = now_ms();
    _boss_flash_t = BOSS_FLASH;
    _boss_flash_col = pop.color;
    _boss_pops.push_back(std::move(pop));
    if (_boss_pops.size() > MOST) _boss_pops.erase(_boss_pops.begin());
    _marks->redraw();
}
void Opponents::raid_boss_shake(float seconds) {
    _boss_shake_until = std::max(_boss_shake_until, now_ms() + int64_t(1000 * seconds));
}

// ---- Drawing ----

void Opponents::_draw_marks(Canvas& c) {
    for (const Dying& dying : _dying) _draw_dying(c, dying);
    if (!Game->solo_mode.empty()) return;
    for (auto& [slot, seat] : _seats) {
        if (!seat.shown) continue;
        const Rect field = seat.place.field;
        if (seat.ko) KoFinisher::draw(c, seat.ko, field.at(), seat.place.cell);
        if (seat.danger > 0) _draw_danger(c, field, seat.danger);
        if (slot == _flash_slot && _flash_t > 0) c.outline(field.grown(2), {1, 1, 1, _flash_t / IMPACT_DUR}, 3);
        if (slot == _target) _draw_target(c, seat.place);
        if (slot == _revenge_slot) _draw_revenge(c, seat.title->rect());
        if (slot == BOSS && Net->raid_active) _draw_boss_hits(c, field);
    }
    _draw_reticle(c);
}

// The warning around a high stack. The higher the stack, the brighter and faster it pulses.
void Opponents::_draw_danger(Canvas& c, Rect field, float danger) const {
    const float pulse = 0.5f + 0.5f * std::sin(_danger_t * (3 + 4 * danger)),
                light = (0.55f + 0.45f * danger) * (0.6f + 0.4f * pulse);
    c.box(field.grown(3), {.edge = {1, 0.55f, 0.55f, std::min(1.f, 0.35f + light)},
                              .glow = DANGER.alpha(light),
                              .radius = 3,
                              .border = 3,
                              .glow_size = 12});
    const Vec2 corners[] = {
        field.at(), {field.right(), field.y}, {field.right(), field.bottom()}, {field.x, field.bottom()}};
    const Color top = DANGER.alpha(0.5f * light), bottom = DANGER.alpha(0.16f * light),
                colors[] = {top, top, bottom, bottom};
    c.polygon(corners, colors);
}

void Opponents::_draw_target(Canvas& c, const FieldPlace& place) const {
    const Rect field = place.field, edge = field.grown(3);
    const Color yellow = target_color();
    const float pulse = 0.55f + 0.45f * std::sin(5 * _pulse), arm = std::max(10.f, 1.4f * place.cell);
    // No fill, which would change the colours of the blocks
    c.box(edge, {.glow = yellow.alpha(0.25f + 0.25f * pulse), .glow_size = 14});
    c.outline(edge, yellow.alpha(pulse), 4);
    corner_marks(c, edge, arm, yellow, 4);
    c.text({field.center().x, field.y + 20}, tr("▼ TARGET"),
        {.size = std::clamp(0.17f * field.w, 10.f, 16.f),
            .color = yellow,
            .font = I18n->title_font(700),
            .shadow = SHADOW.alpha(0.8f)},
        Align::center);
}

void Opponents::_draw_reticle(Canvas& c) const {
    if (!_reticle || !_target) return;
    const Vec2 at = *_reticle;
    const Color yellow = target_color(), white;
    const float pulse = 0.6f + 0.4f * std::sin(6 * _pulse);
    ring(c, at, 14, yellow.alpha(0.9f * pulse), 2);
    ring(c, at, 7, white.alpha(0.6f * pulse), 1.5f);
    for (const Vec2 way : {Vec2{1, 0}, Vec2{-1, 0}, Vec2{0, 1}, Vec2{0, -1}})
        c.line(at + way * 10, at + way * 20, yellow.alpha(0.95f), 2);
    c.disc(at, 2, white.alpha(pulse));
}

void Opponents::_draw_revenge(Canvas& c, Rect title) const {
    const float pulse = 0.5f + 0.5f * std::sin(6 * _revenge_pulse),
                boost = std::clamp(_revenge_flash_t / REVENGE_FLASH, 0.f, 1.f);
    for (int i = 0; i < 4; ++i) {
        const float out = float(i);
        c.box(title.grown(1 + 2 * out), {.edge = RED.alpha((0.55f * pulse + 0.45f * boost) * (1 - 0.22f * out)),
                                            .radius = 6 + 2 * out,
                                            .border = std::ceil(2 + 1.5f * out)});
    }
}

void Opponents::_draw_boss_hits(Canvas& c, Rect field) const {
    if (const float flash = _boss_flash_t / BOSS_FLASH; flash > 0) {
        c.fill(field, _boss_flash_col.alpha(0.26f * flash));
        c.outline(field.grown(3), _boss_flash_col.alpha(0.85f * flash), 3);
    }
    float free_to = field.bottom();   // the newest number stands lowest and pushes the others up
    for (size_t i = _boss_pops.size(); i-- > 0;) {
        const Pop& pop = _boss_pops[i];
        const float age = std::clamp(pop.t / POP_DUR, 0.f, 1.f), alpha = 1 - age * age, size = pop.big ? 26 : 20;
        const float y = std::min(free_to, field.y + 0.34f * field.h - 46 * age);
        c.text({field.center().x, y}, pop.text,
            {.size = size,
                .color = pop.color.alpha(alpha),
                .font = I18n->title_font(700),
                .shadow = SHADOW.alpha(0.85f * alpha),
                .shadow_shift = {1.5f, 1.5f}},
            Align::center);
        free_to = y - size;
    }
}

void Opponents::_draw_dying(Canvas& c, const Dying& dying) {
    const Rect r = dying.rect;
    const float age = std::clamp(dying.t / DYING_DUR, 0.f, 1.f), collapse = age / 0.18f, flash = 1 - age / 0.22f,
                rest = 1 - age;
    const Color bright = dying.color.mix({1, 1, 1}, 0.55f);
    if (collapse < 1)
        c.fill(Rect(r.center() - r.size() * ((1 - collapse) / 2), r.size() * (1 - collapse)),
            bright.alpha(0.55f * (1 - collapse)));
    if (flash > 0) c.fill(r, {1, 1, 1, 0.6f * flash});
    ring(c, r.center(), (1 - rest * rest) * r.size().length() / 2 * 1.35f, bright.alpha(0.85f * rest),
        std::max(2.f, 7 * rest));
    for (const auto& part : dying.parts) {
        const float left = 1 - std::clamp(part.life / part.max, 0.f, 1.f);
        if (left > 0) loose_block(c, part.pos, part.size * (0.5f + 0.5f * left) / 2, 0, bright.alpha(left));
    }
}
