#include "ui/fight/versus_fx.h"
#include "base/counters.h"
#include "core/palette.h"
#include "ui/field/particles.h"
#include "ui/kit/fx_shapes.h"

static constexpr float BLOW_SECONDS = 0.4f;

VersusFx::VersusFx() { set_pointer(Pointer::ignore); }

void VersusFx::burst(Kind kind, Vec2 at, Color color, float power, float floor) {
    const float lasts = kind == cells ? 1.1f : 0.34f + 0.16f * power + fx_random.real(0, 0.1f);
    _add({.kind = kind,
        .super = nullptr,
        .at = at,
        .color = color,
        .power = power,
        .lasts = lasts,
        .floor = floor,
        .seed = fx_random.next()});
}
void VersusFx::blow(const Picture& strip, Vec2 at, float size, bool from_right) {
    if (strip)
        _add({.kind = ground,
            .super = nullptr,
            .at = at,
            .color = {},
            .power = size,
            .lasts = BLOW_SECONDS,
            .strip = strip,
            .mirrored = from_right});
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
static Counter drawing("vs_fx");
void VersusFx::draw(Canvas& canvas) {
    const Timed timed(drawing);
    for (const Burst& burst : _bursts)
        (burst.strip ? _draw_blow : burst.super ? _draw_super : _draw_burst)(canvas, burst);
}
void VersusFx::_draw_blow(Canvas& canvas, const Burst& b) {
    const float side = b.strip.size().y, cells = std::round(b.strip.size().x / side);
    if (b.mirrored) canvas.set_transform({.scale = {-1, 1}, .pivot = b.at});
    canvas.picture(b.strip.part({side * std::floor(cells * b.t / b.lasts), 0, side, side}),
        {b.at.x - b.power / 2, b.at.y - b.power / 2, b.power, b.power});
    canvas.set_transform({});
}

static void flat_ring(Canvas& canvas, Vec2 center, Vec2 radius, Color color, float width) {
    std::vector<Vec2> points;
    for (int i = 0; i <= 32; ++i)
        points.push_back(
            center + Vec2{std::cos(float(i) * TAU / 32) * radius.x, std::sin(float(i) * TAU / 32) * radius.y});
    canvas.line(points, color, width, Edge::smooth);
}

void VersusFx::_draw_burst(Canvas& canvas, const Burst& b) {
    const float k = std::clamp(b.t / b.lasts, 0.f, 1.f), fade = 1 - k * k, power = b.power, out = 1 - (1 - k) * (1 - k);
    const Color color = b.color.alpha(fade);
    Random random(b.seed);   // the same places in every frame
    switch (b.kind) {
        case ground:
            flat_ring(
                canvas, b.at, {(20 + 150 * power) * out, 0.2f * (20 + 150 * power) * out}, color, 4 * fade * power);
            if (power > 1.2f)
                flat_ring(canvas, b.at, {0.62f * (20 + 150 * power) * out, 0.124f * (20 + 150 * power) * out},
                    color.alpha(0.55f * fade), 2.5f * fade);
            break;
        case cells: {
            const Color colors[] = {
                Palette->NEON_CYAN, Palette->NEON_YELLOW, Palette->NEON_MAGENTA, Palette->NEON_PURPLE};
            // A blow that stops time would show all blocks in one place
            for (int i = 0; i < int(5 + 5 * power) && b.t > 0.03f; ++i) {
                const Vec2 speed{random.real(-1, 1) * 290 * power, -random.real(180, 480) * std::sqrt(power)};
                const float half = random.real(6, 13), spin = random.real(-9, 9),
                            from_floor = b.floor - half - (b.at.y + speed.y * b.t + 620 * b.t * b.t);
                // Blocks bounce once on the floor
                const float height = from_floor > 0 ? from_floor : std::min(-0.3f * from_floor, 14.f) * (1 - k);
                loose_block(canvas, {b.at.x + speed.x * b.t, b.floor - half - height}, half, spin * b.t,
                    colors[random.range(0, 3)].alpha(std::min(1.f, 4 * (1 - k))));
            }
            break;
        }
        case dust:
            for (int i = 0; i < 9; ++i) {
                const float angle = -TAU / 2 * (0.15f + 0.7f * random.real()),
                            away = (30 + 70 * random.real()) * power * out,
                            radius = (10 + 12 * random.real()) * (1 - 0.5f * k);
                soft_light(canvas, b.at + Vec2{std::cos(angle) * away, std::sin(angle) * 0.45f * away}, 1.8f * radius,
                    color.alpha(0.55f * fade * std::min(1.f, 7 * k)));
            }
            break;
    }
}

// ---- Supers

namespace {

float settling(float part) { return 1 - (1 - part) * (1 - part) * (1 - part); }

// Draws each line several times, from wide and pale to narrow and white, so that the line glows.
void ray(Canvas& canvas, Vec2 from, Vec2 to, Color color, float width) {
    canvas.line(from, to, color.alpha(0.35f * color.a), 2.4f * width, Edge::smooth);
    canvas.line(from, to, color, width, Edge::smooth);
    canvas.line(from, to, Color().alpha(0.8f * color.a), 0.4f * width, Edge::smooth);
}

struct Strike {   // one moment of a super's burst
    Canvas& canvas;
    Vec2 at;                 // where the super lands
    float floor, wide;       // y of the floor; width of the arena
    float part, out, fade;   // part of the time that has passed; how far the burst has spread; opacity, falls to 0
    Color color;
    Random random;   // the same places in every frame
};

void draw_overclock(Strike& s) {
    for (int i = 0; i < 16; ++i) {
        const float x = s.wide * s.random.real(), top = 0.5f * s.floor * s.random.real() + 200 * s.part,
                    length = (40 + 90 * s.random.real()) * (0.3f + 1.7f * s.part);
        ray(s.canvas, {x, top}, {x, std::min(s.floor, top + length)}, s.color, 3);
    }
}
void draw_deadweight(Strike& s) {
    for (int i = 0; i < 3; ++i)
        if (const float q = std::clamp(1.6f * s.part - 0.18f * float(i), 0.f, 1.f); q > 0)
            flat_ring(s.canvas, {s.at.x, s.floor - 6}, {40 + 190 * q, 0.2f * (40 + 190 * q)},
                s.color.alpha(0.9f * s.fade * (1 - q)), 5 - 1.2f * float(i));
    ray(s.canvas, {s.at.x, s.at.y - 90 * (1 - s.part)}, {s.at.x, s.floor - 8}, s.color.alpha(0.55f * s.fade),
        9 * (1 - s.part));
}
void draw_mirror(Strike& s) {
    const float apart = 0.5f * s.wide * s.out, radius = 46 + 26 * (1 - s.part);
    for (const float side : {-1.f, 1.f}) {
        const Vec2 center{s.at.x + side * apart, s.at.y};
        s.canvas.line(arc(center, radius, side > 0 ? -TAU / 4 : TAU / 4, side > 0 ? TAU / 4 : 0.75f * TAU, 20), s.color,
            5, Edge::smooth);
        ray(s.canvas, center - Vec2{0, 60}, center + Vec2{0, 60}, s.color.alpha(0.6f * s.fade), 2.5f);
    }
    s.canvas.line({s.at.x, 0}, {s.at.x, s.floor}, Color().alpha(0.35f * s.fade * (1 - s.part)), 2);
}
void draw_crosswind(Strike& s) {
    const float way = s.random.range(0, 1) ? -1 : 1;
    for (int i = 0; i < 12; ++i) {
        const float y = s.floor * (0.15f + 0.7f * s.random.real()),
                    x = s.at.x - way * (60 + 120 * s.random.real()) + way * 160 * s.out;
        const float length = (90 + 160 * s.random.real()) * (0.35f + 1.3f * s.part);
        ray(s.canvas, {x, y}, {x + way * length, y}, s.color.alpha(0.85f * s.fade), 2.5f);
        s.canvas.line(arc({x + way * (length + 5), y - 8}, 8, TAU / 4, TAU / 4 - way * 0.6f * TAU, 10),
            s.color.alpha(0.7f * s.fade), 2, Edge::smooth);
    }
}
void draw_clothesline(Strike& s) {
    const float half = s.wide * (0.25f + 0.55f * std::min(1.f, 2.2f * s.part)), radius = 40 + 18 * (1 - s.part);
    ray(s.canvas, s.at - Vec2{half, 0}, s.at + Vec2{half, 0}, s.color, 11 * s.fade);
    s.canvas.line(s.at + Vec2{-half, 13}, s.at + Vec2{half, 13}, s.color.alpha(0.45f * s.fade), 4);
    ring(s.canvas, s.at, radius, s.color.alpha(0.8f * s.fade), 4);
    const Vec2 corner{0.72f * radius, 0.72f * radius};
    s.canvas.line(s.at - corner, s.at + corner, Palette->NEON_MAGENTA.alpha(s.fade), 5, Edge::smooth);
}
void draw_pounce(Strike& s) {
    for (int i = 0; i < 3; ++i) {
        const float shift = 26 * float(i - 1), sweep = 120 * std::min(1.f, 0.4f + 4 * s.part);
        const TrailPoint claw[] = {{s.at + Vec2{-sweep + shift, -46 - 0.4f * shift}, 1, s.color.alpha(0)},
            {s.at + Vec2{shift, -0.4f * shift}, 7 * s.fade, s.color},
            {s.at + Vec2{sweep + shift, 46 - 0.4f * shift}, 1, s.color}};
        glowing_trail(s.canvas, claw);
    }
}
void draw_brimstone(Strike& s) {
    for (int i = 0; i < 14; ++i) {
        const float x = s.at.x + (s.random.real() - 0.5f) * 0.55f * s.wide,
                    height = (50 + 130 * s.random.real()) * (0.35f + s.out), sway = 9 * std::sin(5 * s.part + float(i));
        const TrailPoint flame[] = {{{x, s.floor}, 16 * s.fade, s.color},
            {{x + 0.5f * sway, s.floor - 0.5f * height}, 11 * s.fade, Palette->NEON_ORANGE.alpha(0.8f * s.fade)},
            {{x + sway, s.floor - height}, 1, Palette->NEON_YELLOW.alpha(0)}};
        glowing_trail(s.canvas, flame);
    }
}
void draw_riposte(Strike& s) {
    const float snap = settling(std::min(1.f, s.part / 0.22f)), radius = (26 + 78 * snap) * (1 + 0.1f * (1 - snap)),
                spin = 0.5f * s.part;
    const std::vector<Vec2> shield = arc(s.at, radius, spin, spin + TAU, 7);
    s.canvas.polygon(std::span(shield).first(6), s.color.alpha(0.2f * s.fade), Edge::smooth);
    s.canvas.line(shield, s.color.alpha(0.95f * s.fade), 5, Edge::smooth);
    ring(s.canvas, s.at, 0.62f * radius, s.color.alpha(0.45f * s.fade), 2.5f);
    if (const float late = (s.part - 0.3f) / 0.7f; late > 0)
        ring(s.canvas, s.at, radius + 150 * late, Palette->NEON_YELLOW.alpha(s.fade * (1 - late)), 4);
}

}

struct SuperLook {
    std::string_view kind;
    Color PaletteStore::* color;
    void (*draw)(Strike&);
};
static constexpr SuperLook SUPERS[] = {
    {"overclock", &PaletteStore::NEON_YELLOW, draw_overclock},
    {"deadweight", &PaletteStore::NEON_CYAN, draw_deadweight},
    {"mirror", &PaletteStore::NEON_PURPLE, draw_mirror},
    {"crosswind", &PaletteStore::NEON_CYAN, draw_crosswind},
    {"clothesline", &PaletteStore::NEON_YELLOW, draw_clothesline},
    {"pounce", &PaletteStore::NEON_CYAN, draw_pounce},
    {"brimstone", &PaletteStore::NEON_MAGENTA, draw_brimstone},
    {"riposte", &PaletteStore::NEON_MAGENTA, draw_riposte},
};

void VersusFx::super_burst(std::string_view kind, Vec2 at, float floor) {
    for (const SuperLook& look : SUPERS)
        if (look.kind == kind)
            _add({.kind = ground,
                .super = &look,
                .at = at,
                .color = (*Palette).*look.color,
                .power = 1.9f,
                .lasts = 1.15f,
                .floor = floor,
                .seed = fx_random.next()});
}
void VersusFx::_draw_super(Canvas& canvas, const Burst& b) {
    const float part = std::clamp(b.t / b.lasts, 0.f, 1.f), fade = 1 - part * part, wide = canvas.size().x;
    if (part < 0.3f) soft_light(canvas, b.at, 0.6f * wide, b.color.alpha(0.7f * (1 - part / 0.3f)));
    Strike strike{canvas, b.at, b.floor, wide, part, settling(part), fade, b.color.alpha(fade), Random(b.seed)};
    b.super->draw(strike);
}
