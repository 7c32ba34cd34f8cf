#include "ui/fight/versus_fx.h"
#include "core/palette.h"
#include "game/fighters.h"
#include "ui/field/particles.h"
#include "ui/kit/fx_shapes.h"

static constexpr float BLOW_SECONDS = 0.4f;

VersusFx::VersusFx() { set_pointer(Pointer::ignore); }

void VersusFx::burst(Kind kind, Vec2 at, Color color, float power, float floor) {
    _add({.kind = kind, .super = {}, .at = at, .color = color, .power = power, .lasts = kind == cells ? 1.1f : 0.34f + 0.16f * power + fx_random.real(0, 0.1f), .floor = floor, .seed = fx_random.next()});
}
void VersusFx::blow(const Picture& strip, Vec2 at, float size, bool from_right) {
    if (strip) _add({.kind = ground, .super = {}, .at = at, .color = {}, .power = size, .lasts = BLOW_SECONDS, .strip = strip, .mirrored = from_right});
}
void VersusFx::super_burst(std::string_view kind, Vec2 at, float floor) {
    const FighterSuper* const super = Fighters::super_by_kind(kind);
    if (!super) return;
    static constexpr std::string_view YELLOW[] = {"overclock", "clothesline"}, CYAN[] = {"deadweight", "crosswind", "pounce"};
    const auto is_in = [kind](const auto& all) { return std::find(std::begin(all), std::end(all), kind) != std::end(all); };
    const Color color = is_in(YELLOW) ? Palette->NEON_YELLOW : is_in(CYAN) ? Palette->NEON_CYAN : kind == "mirror" ? Palette->NEON_PURPLE : Palette->NEON_MAGENTA;
    _add({.kind = ground, .super = super->kind, .at = at, .color = color, .power = 1.9f, .lasts = 1.15f, .floor = floor, .seed = fx_random.next()});
}
void VersusFx::_add(Burst burst) {
    _bursts.push_back(burst);
    if (_bursts.size() > MOST) _bursts.erase(_bursts.begin());
    wake();
    redraw();
}

void VersusFx::step(float seconds) {
    for (Burst& burst : _bursts) burst.t += seconds * pace;
    std::erase_if(_bursts, [](const Burst& burst) { return burst.t >= burst.lasts; });
    if (_bursts.empty()) rest();
    redraw();
}
void VersusFx::draw(Canvas& canvas) {
    for (const Burst& burst : _bursts) (burst.strip ? _draw_blow : burst.super.empty() ? _draw : _draw_super)(canvas, burst);
}
void VersusFx::_draw_blow(Canvas& canvas, const Burst& b) {
    const float side = b.strip.size().y, cells = std::round(b.strip.size().x / side);
    if (b.mirrored) canvas.set_transform({.scale = {-1, 1}, .pivot = b.at});
    canvas.picture(b.strip.part({side * std::floor(cells * b.t / b.lasts), 0, side, side}), {b.at.x - b.power / 2, b.at.y - b.power / 2, b.power, b.power});
    canvas.set_transform({});
}

static void flat_ring(Canvas& canvas, Vec2 center, Vec2 radius, Color color, float width) {
    std::vector<Vec2> points;
    for (int i = 0; i <= 32; ++i) points.push_back(center + Vec2{std::cos(float(i) * TAU / 32) * radius.x, std::sin(float(i) * TAU / 32) * radius.y});
    canvas.line(points, color, width, Edge::smooth);
}

// Each way from wide and pale to narrow and white, so that it glows.
static void ray(Canvas& canvas, Vec2 from, Vec2 to, Color color, float width) {
    canvas.line(from, to, color.alpha(0.35f * color.a), 2.4f * width, Edge::smooth);
    canvas.line(from, to, color, width, Edge::smooth);
    canvas.line(from, to, Color().alpha(0.8f * color.a), 0.4f * width, Edge::smooth);
}

void VersusFx::_draw(Canvas& canvas, const Burst& b) {
    const float k = std::clamp(b.t / b.lasts, 0.f, 1.f), fade = 1 - k * k, power = b.power, out = 1 - (1 - k) * (1 - k);
    const Color color = b.color.alpha(fade);
    Random random(b.seed);                         // the same places in every frame
    switch (b.kind) {
        case ground:
            flat_ring(canvas, b.at, {(20 + 150 * power) * out, 0.2f * (20 + 150 * power) * out}, color, 4 * fade * power);
            if (power > 1.2f) flat_ring(canvas, b.at, {0.62f * (20 + 150 * power) * out, 0.124f * (20 + 150 * power) * out}, color.alpha(0.55f * fade), 2.5f * fade);
            break;
        case cells: {
            const Color colors[] = {Palette->NEON_CYAN, Palette->NEON_YELLOW, Palette->NEON_MAGENTA, Palette->NEON_PURPLE};
            for (int i = 0; i < int(5 + 5 * power) && b.t > 0.03f; ++i) {      // while the blow stands still they'd lie in one place
                const Vec2 speed{random.real(-1, 1) * 290 * power, -random.real(180, 480) * std::sqrt(power)};
                const float half = random.real(6, 13), spin = random.real(-9, 9), from_floor = b.floor - half - (b.at.y + speed.y * b.t + 620 * b.t * b.t);
                const float height = from_floor > 0 ? from_floor : std::min(-0.3f * from_floor, 14.f) * (1 - k);     // one small bounce
                loose_block(canvas, {b.at.x + speed.x * b.t, b.floor - half - height}, half, spin * b.t, colors[random.range(0, 3)].alpha(std::min(1.f, 4 * (1 - k))));
            }
            break;
        }
        case dust:
            for (int i = 0; i < 9; ++i) {
                const float angle = -TAU / 2 * (0.15f + 0.7f * random.real()), away = (30 + 70 * random.real()) * power * out, radius = (10 + 12 * random.real()) * (1 - 0.5f * k);
                soft_light(canvas, b.at + Vec2{std::cos(angle) * away, std::sin(angle) * 0.45f * away}, 1.8f * radius, color.alpha(0.55f * fade * std::min(1.f, 7 * k)));
            }
            break;
    }
}

void VersusFx::_draw_super(Canvas& canvas, const Burst& b) {
    const Rect arena({}, canvas.size());
    const float k = std::clamp(b.t / b.lasts, 0.f, 1.f), fade = 1 - k * k, out = 1 - (1 - k) * (1 - k) * (1 - k);
    const Color color = b.color.alpha(fade);
    const Vec2 at = b.at;
    Random random(b.seed);
    if (k < 0.3f) soft_light(canvas, at, 0.6f * arena.w, b.color.alpha(0.7f * (1 - k / 0.3f)));
    if (b.super == "overclock") {
        for (int i = 0; i < 16; ++i) {
            const float x = arena.w * random.real(), top = 0.5f * b.floor * random.real(), length = (40 + 90 * random.real()) * (0.3f + 1.7f * k);
            ray(canvas, {x, top + 200 * k}, {x, std::min(b.floor, top + 200 * k + length)}, color, 3);
        }
    } else if (b.super == "deadweight") {
        for (int i = 0; i < 3; ++i)
            if (const float q = std::clamp(1.6f * k - 0.18f * float(i), 0.f, 1.f); q > 0)
                flat_ring(canvas, {at.x, b.floor - 6}, {40 + 190 * q, 0.2f * (40 + 190 * q)}, color.alpha(0.9f * fade * (1 - q)), 5 - 1.2f * float(i));
        ray(canvas, {at.x, at.y - 90 * (1 - k)}, {at.x, b.floor - 8}, color.alpha(0.55f * fade), 9 * (1 - k));
    } else if (b.super == "mirror") {
        const float apart = 0.5f * arena.w * out, radius = 46 + 26 * (1 - k);
        for (const float side : {-1.f, 1.f}) {
            const Vec2 center{at.x + side * apart, at.y};
            canvas.line(arc(center, radius, side > 0 ? -TAU / 4 : TAU / 4, side > 0 ? TAU / 4 : 0.75f * TAU, 20), color, 5, Edge::smooth);
            ray(canvas, center - Vec2{0, 60}, center + Vec2{0, 60}, color.alpha(0.6f * fade), 2.5f);
        }
        canvas.line({at.x, 0}, {at.x, b.floor}, Color().alpha(0.35f * fade * (1 - k)), 2);
    } else if (b.super == "crosswind") {
        const float way = b.seed % 2 ? -1 : 1;
        for (int i = 0; i < 12; ++i) {
            const float y = b.floor * (0.15f + 0.7f * random.real()), x = at.x - way * (60 + 120 * random.real()) + way * 160 * out, length = (90 + 160 * random.real()) * (0.35f + 1.3f * k);
            ray(canvas, {x, y}, {x + way * length, y}, color.alpha(0.85f * fade), 2.5f);
            canvas.line(arc({x + way * (length + 5), y - 8}, 8, TAU / 4, TAU / 4 - way * 0.6f * TAU, 10), color.alpha(0.7f * fade), 2, Edge::smooth);
        }
    } else if (b.super == "clothesline") {
        const float half = arena.w * (0.25f + 0.55f * std::min(1.f, 2.2f * k)), radius = 40 + 18 * (1 - k);
        ray(canvas, at - Vec2{half, 0}, at + Vec2{half, 0}, color, 11 * fade);
        canvas.line(at + Vec2{-half, 13}, at + Vec2{half, 13}, color.alpha(0.45f * fade), 4);
        ::ring(canvas, at, radius, color.alpha(0.8f * fade), 4);
        const Vec2 corner{0.72f * radius, 0.72f * radius};
        canvas.line(at - corner, at + corner, Palette->NEON_MAGENTA.alpha(fade), 5, Edge::smooth);
    } else if (b.super == "pounce") {
        for (int i = 0; i < 3; ++i) {
            const float shift = 26 * float(i - 1), sweep = 120 * std::min(1.f, 0.4f + 4 * k);
            const TrailPoint claw[] = {{at + Vec2{-sweep + shift, -46 - 0.4f * shift}, 1, color.alpha(0)}, {at + Vec2{shift, -0.4f * shift}, 7 * fade, color}, {at + Vec2{sweep + shift, 46 - 0.4f * shift}, 1, color}};
            glowing_trail(canvas, claw);
        }
    } else if (b.super == "brimstone") {
        for (int i = 0; i < 14; ++i) {
            const float x = at.x + (random.real() - 0.5f) * 0.55f * arena.w, height = (50 + 130 * random.real()) * (0.35f + out), sway = 9 * std::sin(5 * k + float(i));
            const TrailPoint flame[] = {{{x, b.floor}, 16 * fade, color}, {{x + 0.5f * sway, b.floor - 0.5f * height}, 11 * fade, Palette->NEON_ORANGE.alpha(0.8f * fade)}, {{x + sway, b.floor - height}, 1, Palette->NEON_YELLOW.alpha(0)}};
            glowing_trail(canvas, flame);
        }
    } else if (b.super == "riposte") {
        const float snap = std::min(1.f, k / 0.22f), e = 1 - (1 - snap) * (1 - snap) * (1 - snap), radius = (26 + 78 * e) * (1 + 0.1f * (1 - e)), spin = 0.5f * k;
        std::vector<Vec2> shield = arc(at, radius, spin, spin + TAU, 7);
        canvas.polygon(std::span(shield).first(6), color.alpha(0.2f * fade), Edge::smooth);
        canvas.line(shield, color.alpha(0.95f * fade), 5, Edge::smooth);
        ::ring(canvas, at, 0.62f * radius, color.alpha(0.45f * fade), 2.5f);
        if (k > 0.3f) ::ring(canvas, at, radius + 150 * (k - 0.3f) / 0.7f, Palette->NEON_YELLOW.alpha(fade * (1 - (k - 0.3f) / 0.7f)), 4);
    }
}
