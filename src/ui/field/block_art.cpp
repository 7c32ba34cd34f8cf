#include "ui/field/block_art.h"
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "game/special_codes.h"
#include <algorithm>

static constexpr int SHEET_CELLS = Special::MUTATION;   // a sheet has one picture for each value of a cell
// Seconds of this hour: a float is too inexact for larger numbers
static float seconds() { return float(now_ms() % 3'600'000) / 1000; }

static void draw_material(Canvas& c, Rect r, Color base, float alpha, int material) {
    const int px = std::clamp(int(std::lround(std::max(r.w, r.h) * c.density())), 4, 96);
    const Picture &tint = Cosmetics->material(material * 2, px), &shine = Cosmetics->material(material * 2 + 1, px);
    if (!tint) return c.fill(r, base.alpha(alpha));
    c.picture(tint, r, base.alpha(alpha));
    if (shine) c.picture(shine, r, {1, 1, 1, alpha});
}

static void draw_plate(Canvas& c, Rect r, Color base, float alpha, std::string_view sheet, int value) {
    const Picture plates = load_picture(sheet);
    if (plates && value >= 1 && value <= 5) {
        const float side = plates.size().x / SHEET_CELLS;
        return c.picture(plates.part({float(value - 1) * side, 0, side, side}), r, {1, 1, 1, alpha});
    }
    const Color face = base.alpha(alpha), light = face.lighter(0.35f), dark = face.darker(0.45f);
    const float b = std::max(1.f, 0.16f * r.w);
    c.fill(r, face);
    c.fill({r.x, r.y, r.w, b}, light);
    c.fill({r.x, r.y, b, r.h}, light);
    c.fill({r.x, r.bottom() - b, r.w, b}, dark);
    c.fill({r.right() - b, r.y, b, r.h}, dark);
}

static void draw_rounded(Canvas& c, Rect r, Color base, float alpha) {
    const float radius = std::floor(std::clamp(0.26f * r.w, 3.f, 9.f));
    c.box(
        r, {.fill = base.alpha(0.52f * alpha), .edge = base.alpha(alpha).lighter(0.4f), .radius = radius, .border = 1});
    c.box(
        {r.x + 1, r.y + 1, r.w - 2, 0.45f * r.h}, {.fill = {1, 1, 1, 0.16f * alpha}, .radius = {radius, radius, 0, 0}});
    c.disc({r.x + 0.3f * r.w, r.y + 0.28f * r.h}, std::max(1.2f, 0.13f * r.w), {1, 1, 1, 0.5f * alpha});
}

static void draw_glass(Canvas& c, Rect r, Color base, float alpha) {
    c.fill(r, base.alpha(0.42f * alpha));
    c.fill({r.x, r.y, r.w, 0.45f * r.h}, {1, 1, 1, 0.14f * alpha});
    c.fill({r.x + 2, r.y + 2, 0.32f * r.w, 0.22f * r.h}, {1, 1, 1, 0.5f * alpha});
    c.outline(r, base.alpha(alpha).lighter(0.35f), 1.5f);
}

static void draw_wireframe(Canvas& c, Rect r, Color base, float alpha, int column, int row) {
    const float flicker = 0.82f + 0.18f * std::sin(6 * seconds() + float(column + row));
    const Color edge = base.lighter(0.45f);
    c.fill(r, base.alpha(0.32f * flicker * alpha));
    c.outline(r, edge.alpha(flicker * alpha), 1.5f);
    c.line(r.at(), {r.right(), r.bottom()}, edge.alpha(0.35f * flicker * alpha));
}

static void draw_circuit(Canvas& c, Rect r, Color base, float alpha) {
    const Color trace = base.alpha(alpha).lighter(0.3f);
    const Vec2 center = r.center();
    c.fill(r, base.darker(0.55f));
    c.line({r.x, center.y}, center, trace, 1.5f);
    c.line(center, {center.x, r.bottom()}, trace, 1.5f);
    c.line({center.x, r.y}, {r.right(), center.y}, trace, 1.5f);   // the wires of neighbours meet at their edges
    c.disc(center, 2.2f, base.alpha(alpha).lighter(0.6f));
    c.outline(r, base.darker(0.15f));
}

static void draw_holofoil(Canvas& c, Rect r, Color base, float alpha, int column, int row) {
    const float t = seconds();
    c.fill(r, base.darker(0.1f));
    c.fill(r, from_hsv({wrap(0.09f * float(column) + 0.06f * float(row) + 0.25f * t, 1), 0.6f, 1}, 0.34f * alpha));
    c.fill({r.x, r.y + wrap(0.5f * t + 0.12f * float(column), 1) * r.h - 1, r.w, 3}, {1, 1, 1, 0.45f * alpha});
    c.outline(r, {1, 1, 1, 0.22f * alpha});
}

static void draw_paper(Canvas& c, Rect r, Color base, float alpha) {
    c.fill(r.moved({1.5f, 1.5f}), {0, 0, 0, 0.22f * alpha});
    c.fill(r, Color{0.94f, 0.9f, 0.8f}.mix(base.alpha(1), 0.42f).alpha(alpha));
    c.fill({r.x, r.y, r.w, std::max(1.f, 0.22f * r.h)}, {1, 1, 1, 0.14f * alpha});
    c.fill({r.x, r.y + 0.78f * r.h, r.w, 0.22f * r.h}, base.alpha(0.16f * alpha));
    if (r.w >= 12) {   // the folded corner
        const float s = std::clamp(0.3f * r.w, 3.f, 8.f);
        const Vec2 corner{r.right(), r.y}, left = corner - Vec2{s, 0}, below = corner + Vec2{0, s};
        c.polygon(std::array{left, corner, below}, {0, 0, 0, 0.16f * alpha});
        c.polygon(std::array{left, corner + Vec2{-s, s}, below}, {1, 1, 1, 0.3f * alpha});
    }
    c.outline(r, base.alpha(alpha).darker(0.55f), std::max(1.f, 0.06f * r.w));
}

static void draw_vector(Canvas& c, Rect r, Color base, float alpha, int column, int row) {
    const Color beam = base.alpha(1).lighter(0.35f);
    const float a = alpha * (0.9f + 0.1f * std::sin(37 * seconds() + float(7 * column + 3 * row)));
    const float arm = std::max(1.f, 0.1f * r.w);
    const Rect inner = r.grown(-std::max(1.f, 0.08f * r.w));
    c.fill(r, {0, 0, 0, 0.62f * alpha});
    c.fill(inner, base.alpha(0.3f * a));
    c.outline(inner, beam.alpha(0.4f * a), 3);
    c.outline(inner, beam.alpha(a));
    for (const Vec2 toward : {Vec2{1, 1}, Vec2{-1, 1}, Vec2{1, -1}, Vec2{-1, -1}}) {   // the beam turns at each corner
        const Vec2 corner{toward.x > 0 ? inner.x : inner.right(), toward.y > 0 ? inner.y : inner.bottom()};
        c.line(corner, corner + Vec2{toward.x * arm, 0}, {1, 1, 1, 0.85f * a});
        c.line(corner, corner + Vec2{0, toward.y * arm}, {1, 1, 1, 0.85f * a});
    }
    c.fill({r.center().x - 0.5f, r.center().y - 0.5f, 1, 1}, beam.alpha(a));
}

void draw_cosmic_cell(Canvas& c, Rect r, Color base, float alpha, int column, int row, bool halo) {
    const float twinkle = 0.6f + 0.4f * std::sin(4 * seconds() + float(7 * column + 13 * row));
    if (halo) c.fill(r.grown(2), base.alpha(0.16f * alpha));
    c.fill(r, base.darker(0.5f));
    c.fill({r.x, r.y, r.w, r.h / 2}, base.darker(0.15f));
    for (const Vec2 star : {Vec2{0.24f, 0.7f}, Vec2{0.72f, 0.28f}})
        c.fill({r.x + star.x * r.w, r.y + star.y * r.h, 1.4f, 1.4f}, {1, 1, 1, 0.7f * alpha * twinkle});
    const Vec2 center = r.center();
    const float half = r.w * (0.2f + 0.06f * twinkle);
    const Color glint{1, 1, 1, alpha * (0.5f + 0.4f * twinkle)};
    c.line(center - Vec2{half, 0}, center + Vec2{half, 0}, glint);
    c.line(center - Vec2{0, half}, center + Vec2{0, half}, glint);
    c.disc(center, 1.3f + 0.8f * twinkle, glint);
    c.outline(r, base.lighter(0.45f + 0.2f * twinkle), 1.5f);
}

void draw_skin_cell(Canvas& c, Rect r, Color base, float alpha, std::string_view skin, int column, int row, int value) {
    if (skin == "rounded") return draw_rounded(c, r, base, alpha);
    if (skin == "glass") return draw_glass(c, r, base, alpha);
    if (skin == "wireframe") return draw_wireframe(c, r, base, alpha, column, row);
    if (skin == "circuit") return draw_circuit(c, r, base, alpha);
    if (skin == "holofoil") return draw_holofoil(c, r, base, alpha, column, row);
    if (skin == "paper") return draw_paper(c, r, base, alpha);
    if (skin == "vector") return draw_vector(c, r, base, alpha, column, row);
    if (skin == "palisar") return draw_plate(c, r, base, alpha, "assets/images/blocks_palisar.png", value);
    if (skin == "daybreak") return draw_plate(c, r, base, alpha, "assets/images/blocks_daybreak.png", value);
    if (skin == "cosmic") return draw_cosmic_cell(c, r, base, alpha, column, row, true);
    const auto* material = std::find(std::begin(CosmeticStore::MATERIALS), std::end(CosmeticStore::MATERIALS), skin);
    if (material != std::end(CosmeticStore::MATERIALS))
        return draw_material(c, r, base, alpha, int(material - CosmeticStore::MATERIALS));
    c.fill(r, base);
}

// ---- The classic, bevelled blocks

static void draw_classic_block(Canvas& c, Rect r, Color base, float alpha) {
    const float t = std::max(1.f, r.w * 0.16f);
    const Color light{
        std::min(base.r + 0.32f, 1.f), std::min(base.g + 0.32f, 1.f), std::min(base.b + 0.32f, 1.f), alpha};
    const Color dark{base.r * 0.5f, base.g * 0.5f, base.b * 0.5f, alpha};
    c.fill(r, base.alpha(alpha));
    c.fill({r.x, r.y, r.w, t}, light);
    c.fill({r.x, r.y, t, r.h}, light);
    c.fill({r.x, r.bottom() - t, r.w, t}, dark);
    c.fill({r.right() - t, r.y, t, r.h}, dark);
}

static void draw_classic_special(Canvas& c, Rect r, int value, float alpha) {
    const bool desktop = Palette->chrome == "winxp", bomb = value == Special::BOMB && !desktop;
    draw_classic_block(c, r,
        bomb      ? Color{0.7f, 0.18f, 0.13f}
        : desktop ? Color{0.46f, 0.46f, 0.48f}
                  : Palette->NEON_PURPLE,
        alpha);
    const char letter = PaletteStore::special_letter(value);
    if (!letter) return;
    const float size = std::floor(std::max(8.f, r.h * 0.66f));
    c.text({r.center().x, r.y + (r.h + size * 0.72f) / 2}, {&letter, 1},
        {.size = size,
            .color = (desktop ? Color{0.12f, 0.12f, 0.14f} : Palette->TEXT_BRIGHT).alpha(alpha),
            .shadow = desktop ? Color{1, 1, 1, alpha * 0.7f} : Color{0, 0, 0, alpha * 0.55f}},
        Align::center);
    if (bomb) c.outline(r, {1, 0.16f, 0.1f, alpha}, std::max(2.f, r.w * 0.14f));
}

void draw_classic_cell(Canvas& c, Rect r, int value, bool small, float alpha) {
    const Picture& sheet = small ? Palette->sblock_sheet : Palette->block_sheet;
    if (sheet && value >= 1 && value <= SHEET_CELLS) {
        const float side = sheet.size().x / SHEET_CELLS;
        c.picture(sheet.part({float(value - 1) * side, 0, side, side}), r, {1, 1, 1, alpha});
    } else if (value >= Special::ADD_LINE) draw_classic_special(c, r, value, alpha);
    else draw_classic_block(c, r, Palette->block_color(value), alpha);
}
