// What can be read on the stage: faces, health, super meters, damage, combos and announcements.
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/steering.h"
#include "game/fighters.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/system.h"
#include "ui/fight/versus_cutin.h"
#include "ui/fight/versus_hud.h"
#include "ui/play/attack_log.h"
#include "ui/play/key_card.h"
#include "ui/records/seat_crest.h"

namespace {

constexpr int FULL = 100, DANGER = 25, ROUNDS = 2;
constexpr float DRAIN = 55, POP_SECONDS = 0.9f;   // drain: health a second
constexpr float EDGE = 10, FACE = 48, BAR = 15, METER = 7;
constexpr Color GHOST{1, 0.85f, 0.3f}, TRACK{0.05f, 0.04f, 0.1f, 0.9f}, DAMAGE{1, 0.5f, 0.45f}, HEALED{0.36f, 1, 0.62f};

// Part of a bar, from its outer end. way: 1 for the left bar, -1 for the right one. The inner end is slanted.
void slanted(Canvas& canvas, Rect bar, float part, int way, Color top, Color low) {
    if (part <= 0) return;
    const float outer = way > 0 ? bar.x : bar.right(), slant = 0.5f * bar.h,
                inner = outer + float(way) * std::max(0.f, (bar.w - slant) * part);
    const Vec2 points[] = {
        {outer, bar.y}, {inner + float(way) * slant, bar.y}, {inner, bar.bottom()}, {outer, bar.bottom()}};
    const Color colors[] = {top, top, low, low};
    canvas.polygon(points, colors);
}
Color health_color(float health) {
    return on_stage(health > 55 ? Palette->NEON_CYAN : health > DANGER ? Palette->NEON_YELLOW : Palette->NEON_MAGENTA);
}

}

Color on_stage(Color color) {
    Hsv strong = color.hsv();
    strong.value = std::max(strong.value, 0.95f);
    return legible(from_hsv(strong, color.a), {0.06f, 0.04f, 0.12f}, 6);
}

float VersusHud::_k() const { return std::clamp(size().x / 440, 0.72f, 1.45f); }
float VersusHud::_bars_height() const { return (EDGE + FACE) * _k() + 6; }

float VersusHud::_health(int side) const {
    const auto known = Net->vs_hp.find(_sides[side].seat);
    int health = known == Net->vs_hp.end() ? FULL : known->second;
    for (const Blow& blow : _now.blows)
        if (blow.to == side) health += blow.damage;
    return float(std::clamp(health, 0, FULL));
}
bool VersusHud::_near_end(int side) const {
    const bool fights = Net->vs_round > 0 && _now.break_left <= 0 && !_now.outcome && !_over;
    return fights && _health(side) > 0 && _health(side) <= DANGER;
}
int VersusHud::_wins(int side) const {
    const auto known = Net->vs_wins.find(_sides[side].seat);
    return known == Net->vs_wins.end() ? 0 : known->second;
}
float VersusHud::_meter(int side) const {
    if (_sides[side].seat == Net->our_slot && !Net->is_spectating) return Game->tricks.meter;
    const auto known = Net->vs_meters.find(_sides[side].seat);
    return known == Net->vs_meters.end() ? 0 : known->second;
}

Rect VersusHud::_meter_rect(int side) const {
    const float k = _k(), from = (EDGE + FACE + 6) * k,
                round = I18n->title_font(700).width(tr("ROUND %d", 1), std::max(12.f, 12 * k)) + 6,
                length = std::min(0.66f * (size().x / 2 - from - 7 * k), (size().x - round) / 2 - from);
    return {side ? size().x - from - length : from, (EDGE + FACE - METER) * k, length, METER * k};
}
Rect VersusHud::own_meter() const {
    return _live() && _seated() && Game->playing && _meter(0) >= 1 ? _meter_rect(0) : Rect();
}

bool VersusHud::_step_bars(float seconds) {
    _beat += seconds;
    bool moved = !_now.pops.empty() || _now.break_left > 0;
    for (const int i : {0, 1}) {
        Side& side = _sides[i];
        const float health = _health(i);
        moved |= side.ghost != health || side.flash > 0 || _meter(i) >= 1 || health <= DANGER;
        const bool last = _near_end(i);
        side.fighter->glow(Palette->NEON_MAGENTA, last ? 0.5f + 0.5f * std::sin(9 * _beat) : 0);
        side.fighter->burn(last ? 0.45f + 0.55f * (1 - (health - 1) / (DANGER - 1)) : 0);
        side.flash = std::max(0.f, side.flash - seconds);
        side.ghost_waits = std::max(0.f, side.ghost_waits - seconds);
        if (side.ghost < health) side.ghost = health;
        else if (side.ghost_waits <= 0) side.ghost = std::max(health, side.ghost - DRAIN * seconds);
    }
    for (Pop& pop : _now.pops) pop.t += seconds;
    std::erase_if(_now.pops, [](const Pop& pop) { return pop.t >= POP_SECONDS; });
    _now.break_left = std::max(0.f, _now.break_left - seconds);
    return moved;
}

// ---- Drawing

void VersusHud::_draw_front(Canvas& canvas) {
    if (!Net->versus_mode || size().x < 80) return;
    for (const int i : {0, 1})
        if (_sides[i].seat) _draw_side(canvas, i);
    const float k = _k(), middle = size().x / 2;
    const Font font = I18n->title_font(700);
    if (Net->vs_round > 0) {
        const std::string words = _now.break_left > 0 ? tr(_now.break_until) : tr("ROUND %d", Net->vs_round);
        canvas.text({middle, (EDGE + FACE) * k}, words,
            {.size = std::max(12.f, 12 * k),
                .color = on_stage(Palette->NEON_CYAN),
                .font = font,
                .shadow = Color{0, 0, 0}},
            Align::center);
    }
    if (_now.break_left > 0 && !_word && !_now.outcome) {
        const Ink ink{.size = std::round(64 * k),
            .color = on_stage(Palette->NEON_YELLOW),
            .font = I18n->display_font(),
            .outline = 8,
            .outline_color = {0, 0, 0, 0.85f}};
        canvas.text({middle, _bars_height() + 84 * k}, fmt("%d", int(std::ceil(_now.break_left))), ink, Align::center);
    }
    for (const auto& [side, damage, t] : _now.pops) {
        const float part = t / POP_SECONDS, rise = 1 - (1 - part) * (1 - part);
        const Rect fighter = _sides[side].fighter->rect();
        const float size = std::round((damage < 0 ? 24 : 26 + std::min(22.f, 0.6f * float(damage))) * k),
                    alpha = std::min(1.f, 3 * (1 - part));
        const float free =
            _cutin->showing() && _cutin->rect().bottom() < _floor ? _cutin->rect().bottom() : _bars_height();
        const Vec2 at{_low ? middle : _body(side).x + _pan + (side ? 26 : -26) * k,
            std::max(free + size, fighter.y + 0.16f * fighter.h - 46 * k * rise)};
        canvas.text(at, damage < 0 ? fmt("+%d", -damage) : fmt("-%d", damage),
            {.size = size,
                .color = (damage < 0 ? HEALED : DAMAGE).alpha(alpha),
                .font = I18n->title_font(700),
                .outline = 6,
                .outline_color = Color{0.05f, 0, 0.08f}.alpha(0.9f * alpha)},
            Align::center);
    }
    canvas.box(Rect({}, size()).grown(-1), {.edge = Palette->NEON_MAGENTA.alpha(0.85f), .border = 2});
}

void VersusHud::_draw_side(Canvas& canvas, int i) {
    const Side& side = _sides[i];
    // The bar jumps a little when its fighter is hit
    const float k = _k(), width = size().x, low = side.flash > 0 ? 2 * k : 0;
    const auto place = [&](Rect left) { return i ? Rect{width - left.right(), left.y, left.w, left.h} : left; };
    const Color color = on_stage(i ? Palette->NEON_MAGENTA : Palette->NEON_CYAN);

    const Rect face = place({EDGE * k, EDGE * k, FACE * k, FACE * k});
    canvas.box(face.grown(2), {.fill = color, .radius = 7 * k});
    if (const Picture picture = load_soon(Fighters::face(side.skin))) {
        if (i) canvas.set_transform({.scale = {-1, 1}, .pivot = face.center()});
        const float light = _health(i) <= 0 ? 0.45f : 1;
        canvas.picture(picture, face, {light, light, light}, 6 * k);
        canvas.set_transform({});
    }
    if (const auto badge = side.seat ? SeatCrest::badge(side.seat) : std::nullopt) {
        const float wide = 18 * k;   // the crest covers a corner of the face
        RankCrest::draw(canvas,
            {i ? face.x - 0.35f * wide : face.right() - 0.65f * wide,
                face.bottom() - 0.72f * RankCrest::height_of(wide)},
            wide, *badge, 11 * k);
    }
    const float from = (EDGE + FACE + 6) * k, length = width / 2 - from - 7 * k;
    const Rect bar = place({from, EDGE * k + low, length, BAR * k});
    _draw_bar(canvas, bar, i);

    const float line = EDGE * k + (BAR + 14) * k;
    for (int round = 0; round < ROUNDS; ++round) {
        const Rect pip = place({from + length - (12 + 13 * float(round)) * k, line - 9 * k, 9 * k, 9 * k});
        const Vec2 at = pip.center(), reach{0.62f * pip.w, 0.62f * pip.h};
        const Vec2 diamond[] = {
            {at.x, at.y - reach.y}, {at.x + reach.x, at.y}, {at.x, at.y + reach.y}, {at.x - reach.x, at.y}};
        canvas.polygon(
            diamond, _wins(i) > round ? on_stage(Palette->NEON_YELLOW) : Color{1, 1, 1, 0.22f}, Edge::smooth);
    }
    const Ink ink{
        .size = std::max(12.f, 12.5f * k), .color = Color(), .font = I18n->title_font(600), .shadow = Color{0, 0, 0}};
    const float room = length - 32 * k;
    // Without room the name is left out: the wells have titles
    if (room > 80)
        canvas.text({i ? width - from - room : from, line}, _name(side), ink, i ? Align::end : Align::start, room);
    _draw_meter(canvas, _meter_rect(i), i);
}

void VersusHud::_draw_bar(Canvas& canvas, Rect bar, int i) {
    const Side& side = _sides[i];
    const int way = i ? -1 : 1;
    const float health = _health(i);
    const Color color = health_color(health),
                beat = color.lighter(health <= DANGER ? 0.3f + 0.3f * std::sin(9 * _beat) : 0);
    slanted(canvas, bar.grown(2), 1, way, {0.75f, 0.72f, 0.9f, 0.9f}, {0.35f, 0.32f, 0.5f, 0.9f});
    slanted(canvas, bar, 1, way, TRACK, TRACK);
    slanted(canvas, bar, side.ghost / FULL, way, GHOST, GHOST.darker(0.35f));
    if (side.flash > 0) slanted(canvas, bar, health / FULL, way, {1, 1, 1}, {1, 1, 1});
    else slanted(canvas, bar, health / FULL, way, beat.lighter(0.35f), beat.darker(0.3f));
}
void VersusHud::_draw_meter(Canvas& canvas, Rect bar, int i) {
    const int way = i ? -1 : 1;
    const float part = std::clamp(_meter(i), 0.f, 1.f), pulse = 0.5f + 0.5f * std::sin(_beat * 1000 / 300);
    const bool full = part >= 1;
    const Color color =
        full ? on_stage(Palette->NEON_MAGENTA).lighter(0.18f + 0.42f * pulse) : on_stage(Palette->NEON_PURPLE);
    if (full) slanted(canvas, bar.grown(2 + 2 * pulse), 1, way, color.alpha(0.45f), color.alpha(0.45f));
    slanted(canvas, bar.grown(1), 1, way, {0.6f, 0.58f, 0.75f, 0.7f}, {0.3f, 0.28f, 0.45f, 0.7f});
    slanted(canvas, bar, 1, way, TRACK, TRACK);
    slanted(canvas, bar, part, way, color.lighter(0.3f), color);
    if (!full) return;
    const float k = _k();
    const std::string key = i || !_seated()  ? ""
                          : pads.count() > 0 ? steering().pad_name(steering().pad_input_for("vs_super"))
                          : is_phone()       ? ""
                                             : key_sign("vs_super");
    const Ink ink{
        .size = std::max(12.f, 12 * k), .color = color, .font = I18n->title_font(700), .shadow = Color{0, 0, 0}};
    canvas.text({i ? bar.right() : bar.x, bar.bottom() + ink.size + 3 * k},
        tr("SUPER READY") + (key.empty() ? "" : ": " + key), ink, i ? Align::end : Align::start);
}

// ---- Words

void VersusHud::_on_combo(int seat, int hits, int bonus) {
    const int i = _side_of(seat);
    if (i < 0) return;
    Side& side = _sides[i];
    const int before = std::exchange(side.combo, hits);
    const bool broken = hits <= 0;
    if (broken ? before < 2 : hits < 2) return;
    if (side.combo_sign) side.combo_sign->remove();
    if (!_live()) return;
    const float k = _k();
    auto& sign = add<Column>();
    side.combo_sign = sign;
    sign.set_pointer(Pointer::ignore);
    sign.place(i ? Align::end : Align::start, _low ? Align::end : Align::start);
    sign.set_margin({14 * k, _bars_height() + 20 * k, 14 * k, 8 * k});
    const Ink ink{.size = std::round((broken ? 20.f : 25.f) * k),
        .color = on_stage(broken ? Palette->NEON_MAGENTA : Palette->NEON_YELLOW),
        .font = I18n->display_font(),
        .outline = 5,
        .outline_color = {0, 0, 0, 0.8f}};
    sign.add<Label>(broken ? tr("BROKEN") : tr("%d HITS", hits), ink).set_align(i ? Align::end : Align::start);
    Ink small = ink;
    small.size = std::round(16 * k);
    small.color = on_stage(Palette->NEON_ORANGE);
    if (!broken) sign.add<Label>(fmt("+%d", bonus), small).set_align(i ? Align::end : Align::start);
    sign.set_scale({1.45f, 1.45f});
    sign.scale_to({1, 1}, 160, Ease::back_out);
    const int stays = broken ? 300 : 2600;
    after_ms(&sign, stays, [&sign] { sign.fade_to(0, 500); });
    after_ms(&sign, stays + 500, [&sign] { sign.remove(); });
}

void VersusHud::_say(const std::string& text, Color color, const std::string& below, int ms, float size) {
    if (!_live()) return;
    if (_word) _word->remove();
    for (Side& side : _sides)
        if (side.combo_sign) side.combo_sign->remove();
    const float k = _k(), room = this->size().x - 20 * k;
    const Font font = I18n->display_font();
    // Above the fighters' heads
    const float free = _low ? this->size().y : _floor - FIGURE * _tall - _bars_height();
    const float wanted = std::min({size * k, 0.3f * this->size().y, free}), width = font.width(text, wanted),
                big = std::floor(std::min(wanted, wanted * room / std::max(1.f, width + 14)));
    auto& word = add<Column>(4);
    _word = word;
    word.set_level(2);
    word.set_pointer(Pointer::ignore);
    word.place(Align::fill, _low ? Align::end : Align::start);
    word.set_margin({10 * k, _bars_height() + std::min(0.08f * this->size().y, free - wanted), 10 * k, 4 * k});
    auto& title = word.add<Label>(text, Ink{.size = big,
                                            .color = on_stage(color),
                                            .font = font,
                                            .outline = 9,
                                            .outline_color = {0.03f, 0, 0.08f, 0.92f}});
    title.set_align(Align::center);
    if (!below.empty()) {
        auto& line = word.add<Label>(below, Ink{.size = std::max(13.f, 14 * k),
                                                .color = Color(),
                                                .font = I18n->title_font(700),
                                                .outline = 4,
                                                .outline_color = {0, 0, 0, 0.85f}});
        line.set_align(Align::center);
        line.set_overflow(Overflow::wrap);
    }
    resized.connect(&word, [this, &word, wide = this->size().x] {   // a phone was turned
        const float part = std::min(1.f, this->size().x / wide);
        word.scale_to({part, part}, 0);
    });
    word.set_scale({2.1f, 2.1f});
    word.fade_to(0, 0);
    word.fade_to(1, 90);
    word.scale_to({1, 1}, 190, Ease::back_out);
    after_ms(&word, ms, [&word] { word.fade_to(0, 260); });
    after_ms(&word, ms + 260, [&word] { word.remove(); });
}
