// Frames around the well, and the ghost that shows where the piece will land.
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/looks.h"
#include "core/palette.h"
#include "ui/field/board_view_styles.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color WHITE{1, 1, 1};

static double seconds() { return double(now_ms()) / 1000; }
static float laps(double rate) { return float(std::fmod(rate * seconds(), 1)); }

// ---- Base frames ----

void draw_sunken_frame(Canvas& c, Rect r, float t) {
    constexpr Color DARK{0.5f, 0.5f, 0.5f}, LIGHT{0.97f, 0.97f, 0.97f};
    c.fill({r.x, r.y, r.w, t}, DARK);
    c.fill({r.x, r.y, t, r.h}, DARK);
    c.fill({r.x, r.bottom() - t, r.w, t}, LIGHT);
    c.fill({r.right() - t, r.y, t, r.h}, LIGHT);
}
void draw_raised(Canvas& c, Rect r, Color color) {
    c.fill(r, color);
    for (const Rect lit : {Rect{r.x, r.y, r.w, 1}, Rect{r.x, r.y, 1, r.h}}) c.fill(lit, color.lighter(0.35f));
    for (const Rect dark : {Rect{r.x, r.bottom() - 1, r.w, 1}, Rect{r.right() - 1, r.y, 1, r.h}})
        c.fill(dark, color.darker(0.4f));
}
void draw_neon_frame(Canvas& c, Rect r, Color color) {
    c.box(r.grown(0.75f), {.edge = color, .glow = color.alpha(0.4f), .radius = 4, .border = 1.5f, .glow_size = 10});
}

// ---- The player's frame ----

Vec2 perimeter_point(Rect r, float part) {
    float way = wrap(part, 1) * 2 * (r.w + r.h);
    if (way < r.w) return {r.x + way, r.y};
    if ((way -= r.w) < r.h) return {r.right(), r.y + way};
    if ((way -= r.h) < r.w) return {r.right() - way, r.bottom()};
    return {r.x, r.bottom() - (way - r.w)};
}

struct Corner {
    Vec2 at, inward;
};
static std::array<Corner, 4> corners(Rect r) {
    return {{{r.at(), {1, 1}}, {{r.right(), r.y}, {-1, 1}}, {{r.x, r.bottom()}, {1, -1}},
        {{r.right(), r.bottom()}, {-1, -1}}}};
}
static Vec2 inside(const Corner& corner, float x, float y) {
    return corner.at + Vec2{x * corner.inward.x, y * corner.inward.y};
}
static void brace(Canvas& c, const Corner& corner, float length, float width, Color color) {
    c.line(std::array{inside(corner, length, 2), inside(corner, 2, 2), inside(corner, 2, length)}, color, width);
}
static void bead(Canvas& c, Vec2 at, Color halo, Color core) {
    soft_light(c, at, 16, halo);
    c.disc(at, 4, core);
}

static void neon(Canvas& c, Rect r) {
    const Color color = Palette->NEON_CYAN;
    const float pulse = 0.55f + 0.45f * swing(0.0022);
    c.outline(r, color.alpha(0.16f), 9);
    c.outline(r.grown(-3), color.alpha(0.3f * pulse), 5);
    c.outline(r, color.alpha(pulse), 4);
    bead(c, perimeter_point(r, laps(0.35)), color, WHITE.alpha(0.95f));
}
static void gold(Canvas& c, Rect r) {
    const float shine = 0.8f + 0.2f * swing(0.0015);
    // Opaque, or overlapping parts of the frame would show through each other
    const Color metal = Color{1, 0.82f, 0.35f}.darker(0.5f * (1 - shine));
    c.outline(r, metal, 7);
    c.outline(r.grown(-6), {1, 0.95f, 0.72f, 0.7f * shine}, 3);
    for (const Corner& corner : corners(r)) {
        brace(c, corner, 30, 7, metal);
        c.disc(inside(corner, 9, 9), 3.6f, {1, 0.98f, 0.8f, shine});
    }
}
static void ice(Canvas& c, Rect r) {
    constexpr Color ICE{0.66f, 0.9f, 1};
    c.outline(r, ICE.alpha(0.2f), 9);
    c.outline(r, ICE.alpha(0.92f), 5.5f);
    for (float x = r.x + 10; x < r.right() - 6; x += 18) {
        const Vec2 tip{x, r.y + 15 + 13 * wrap(43 * std::sin(12.9f * x), 1)};
        c.polygon(std::array{Vec2{x - 6, r.y}, Vec2{x + 6, r.y}, tip}, {0.82f, 0.93f, 1, 0.9f}, Edge::smooth);
        c.line({x, r.y}, tip, WHITE.alpha(0.5f), 1.5f);
    }
}
static void circuit(Canvas& c, Rect r) {
    constexpr Color COPPER{0.4f, 1, 0.7f};
    c.outline(r, COPPER.alpha(0.55f), 5);
    const int dots = int(2 * (r.w + r.h) / 26);
    for (int i = 0; i < dots; ++i) c.disc(perimeter_point(r, float(i) / float(dots)), 3, COPPER.alpha(0.9f));
    for (const Corner& corner : corners(r)) brace(c, corner, 22, 3.5f, COPPER.alpha(0.95f));
    bead(c, perimeter_point(r, laps(0.4)), COPPER, {0.85f, 1, 0.92f});
}

static void constellation(Canvas& c, Rect r, int k, Color star, Color gold) {
    const float from = wrap(float(k) / 7 + 0.02f, 1);
    const Vec2 a = perimeter_point(r, from), end = perimeter_point(r, from + 0.035f), middle = (a + end) * 0.5f,
               inward = r.center() - middle;
    const Vec2 stars[] = {a, middle + inward * (11 / std::max(1.f, inward.length())), end};
    c.line(stars, gold.alpha(0.4f), 1, Edge::smooth);
    for (int j = 0; j < 3; ++j) {
        const float twinkle = 0.55f + 0.45f * swing(0.0022, 1.7 * k + 0.9 * j), arm = 6 * twinkle;
        const Vec2 at = stars[j];
        c.disc(at, (j == 1 ? 2.8f : 1.6f) * twinkle, star.alpha(0.9f * twinkle));
        if (j != 1) continue;
        c.line(at - Vec2{arm, 0}, at + Vec2{arm, 0}, WHITE.alpha(0.6f * twinkle));
        c.line(at - Vec2{0, arm}, at + Vec2{0, arm}, WHITE.alpha(0.6f * twinkle));
    }
}
static void cosmic(Canvas& c, Rect r) {
    constexpr Color GOLD{1, 0.86f, 0.45f}, CYAN{0.6f, 0.9f, 1};
    c.outline(r, GOLD.alpha(0.16f));
    for (int k = 0; k < 7; ++k) constellation(c, r, k, k % 2 ? GOLD : CYAN, GOLD);
    for (int m = 0; m < 30; ++m)
        c.disc(perimeter_point(r, 0.1373f * float(m)), 0.9f,
            WHITE.alpha(0.3f * (0.35f + 0.65f * std::abs(swing(0.0013, 1.1 * m)))));
    // U+FE0E after each sign shows it as a letter, not as an emoji
    constexpr std::string_view SIGNS[] = {"♈\ufe0e", "♋\ufe0e", "♎\ufe0e", "♑\ufe0e"};
    const auto places = corners(r);
    for (size_t i = 0; i < places.size(); ++i) {
        const Rect ink = default_font.ink(SIGNS[i], 15);
        c.text(inside(places[i], 13, 13) - ink.center(), SIGNS[i],
            {.size = 15, .color = GOLD.alpha(0.8f), .font = default_font});
    }
}

void draw_cos_frame(Canvas& c, Rect r, std::string_view style) {
    constexpr std::pair<std::string_view, void (*)(Canvas&, Rect)> STYLES[] = {
        {"neon", neon}, {"gold", gold}, {"ice", ice}, {"circuit", circuit}, {"cosmic", cosmic}};
    for (const auto& [id, draw] : STYLES)
        if (id == style) return draw(c, r);
}

// ---- The ghost ----

// The ghost's colour, bright enough for dark wells. For bright wells, ghost_line() adds a dark line.
Color ghost_tint(Color piece) { return legible(from_hex(effects().cos_ghost_color, piece), {0.1f, 0.08f, 0.12f}, 6); }
static void ghost_line(Canvas& c, Rect r, Color color) {
    c.outline(r, {0, 0, 0, 0.4f}, 3.5f);
    c.outline(r, color, 1.5f);
}

static void dashes(Canvas& c, Rect r, Color color) {
    constexpr float DASH = 4, STEP = 7, WIDTH = 1.5f;
    for (float x = 0; x < r.w; x += STEP)
        for (const float y : {r.y, r.bottom()}) c.fill({r.x + x, y - WIDTH / 2, std::min(DASH, r.w - x), WIDTH}, color);
    for (float y = 0; y < r.h; y += STEP)
        for (const float x : {r.x, r.right()}) c.fill({x - WIDTH / 2, r.y + y, WIDTH, std::min(DASH, r.h - y)}, color);
}
static void rounded_ghost(Canvas& c, Rect r, Color color, std::string_view style) {
    const float radius = std::floor(std::clamp(0.26f * r.w, 3.f, 9.f));
    const bool solid = style == "solid", bold = solid || style == "glow";
    Box box{.fill = color.alpha(0.08f), .edge = color.alpha(0.75f), .radius = radius, .border = 1};
    if (bold)
        box = {.fill = color.alpha(solid ? 0.5f : 0.16f), .edge = color.alpha(0.9f), .radius = radius, .border = 2};
    c.box(r, box);
    if (solid)
        c.box({r.x + 1, r.y + 1, r.w - 2, 0.42f * r.h}, {.fill = WHITE.alpha(0.14f), .radius = {radius, radius, 0, 0}});
}

void draw_ghost(Canvas& c, const FieldGrid& grid, int col, int row, int value, float dx, std::string_view style) {
    if (row < 1) return;
    const std::string own = style.empty() ? Cosmetics->ghost_style() : std::string();
    if (style.empty()) style = own;
    const Rect r = grid.rect(col, row).grown(-2).moved({grid.snap(dx), 0});
    const Color color = ghost_tint(Palette->block_color(value));
    if (Cosmetics->block_skin() == "rounded") return rounded_ghost(c, r, color, style);
    if (style == "glow") {
        for (const float reach : {8.f, 6.f, 4.f, 2.f}) c.fill(r.grown(reach), color.alpha(0.08f));
        c.fill(r, color.alpha(0.18f));
        c.outline(r, color.alpha(0.95f), 2);
        c.outline(r.grown(1.5f), WHITE.alpha(0.3f));
    } else if (style == "solid") {
        c.fill(r, color.alpha(0.5f));
        c.fill({r.x, r.y, r.w, 0.42f * r.h}, WHITE.alpha(0.14f));
        c.outline(r, color.alpha(0.9f), 1.5f);
    } else if (style == "dashed") {
        c.fill(r, color.alpha(0.1f));
        dashes(c, r.grown(-1), {0, 0, 0, 0.4f});
        dashes(c, r, color.alpha(0.8f));
    } else {
        c.fill(r, color.alpha(0.07f));
        ghost_line(c, r, color.alpha(0.85f));
    }
}

void draw_raycast(Canvas& c, const FieldGrid& grid, const std::vector<RayCell>& cells, int piece_top, int land_top,
    Color color, float dx) {
    std::map<int, int> lowest;   // by column
    for (const RayCell& cell : cells) {
        const auto [entry, first] = lowest.try_emplace(cell.col, cell.y);
        if (!first) entry->second = std::max(entry->second, cell.y);
    }
    for (const auto& [col, y] : lowest) {
        // The rows between piece and landing place
        const int from = std::max(1, piece_top + y + 1), to = land_top + y;
        if (to < from) continue;
        const Rect beam = grid.cells(col, from, 1, to - from + 1).moved({grid.snap(dx), 0});
        c.fill(beam, color.alpha(0.16f));
        c.fill({beam.x, beam.bottom() - 2, beam.w, 2}, color.alpha(0.6f));
    }
}
