// Effects of a piece's hard drop, of its settling, and of a new piece.
#include <limits>
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/palette.h"
#include "ui/field/board_view.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color WHITE{1, 1, 1};

static float random(float low, float high) { return fx_random.real(low, high); }
template <class T>
static float done(const T& fx) {
    return std::clamp(fx.t / fx.dur, 0.f, 1.f);
}

// ---- Hard drops ----

namespace {
struct Span {   // columns and rows
    int left = std::numeric_limits<int>::max(), top = left, right = 0, bottom = 0;
};
Span span_of(const FieldCells& cells) {
    Span span;
    for (const FieldCell& cell : cells) {
        span.left = std::min(span.left, cell.col);
        span.right = std::max(span.right, cell.col);
        span.top = std::min(span.top, cell.row);
        span.bottom = std::max(span.bottom, cell.row);
    }
    return span;
}
struct Fall {           // the fall of one cell
    Vec2 top, bottom;   // the middle of the cell's upper edge, before and after the fall
    int col;
    Color color;
};
template <class F>
void each_fall(const DropFx& fx, const FieldGrid& grid, F draw) {
    for (const FieldCell& cell : fx.cells) {
        const Rect r = grid.rect(cell.col, cell.row);
        // Parts of a new piece may lie above the field
        const float top = std::max(grid.field().y, r.y - float(fx.distance) * grid.cell);
        if (top < r.y) draw(Fall{{r.center().x, top}, {r.center().x, r.y}, cell.col, Palette->block_color(cell.v)});
    }
}
Rect landing(const DropFx& fx, const FieldGrid& grid) {   // the lowest row, as wide as the piece
    const Span span = span_of(fx.cells);
    return grid.cells(span.left, span.bottom, span.right - span.left + 1, 1);
}
void beam(Canvas& c, const Fall& fall, float width, Color color) {   // fades out toward its upper end
    const Rect r{fall.top.x - width / 2, fall.top.y, width, fall.bottom.y - fall.top.y};
    const Color from = color.alpha(0);
    c.polygon(std::array{r.at(), Vec2{r.right(), r.y}, Vec2{r.right(), r.bottom()}, Vec2{r.x, r.bottom()}},
        std::array{from, from, color, color});
}
void diamond(Canvas& c, Vec2 middle, float half, Color color) {
    c.polygon(
        std::array{middle - Vec2{0, half}, middle + Vec2{half, 0}, middle + Vec2{0, half}, middle - Vec2{half, 0}},
        color, Edge::smooth);
}
}   // namespace

static void streak(Canvas& c, DropFx& fx, const FieldGrid& grid) {
    const float fade = 1 - done(fx);
    each_fall(fx, grid, [&](const Fall& fall) { beam(c, fall, 0.7f * grid.cell, fall.color.alpha(0.6f * fade)); });
    const Rect land = landing(fx, grid);
    c.fill({land.x, land.bottom() - 2, land.w, 3}, WHITE.alpha(0.85f * fade));
}

static void comet(Canvas& c, DropFx& fx, const FieldGrid& grid) {
    const float fade = 1 - done(fx), cell = grid.cell;
    const Rect land = landing(fx, grid);
    const Vec2 head{land.center().x, land.bottom()}, tail{0, -(float(fx.distance) + 0.5f) * cell};
    std::array<TrailPoint, 8> points;
    for (size_t i = 0; i < points.size(); ++i) {
        const float part = float(i) / float(points.size() - 1);
        points[i] = {
            head + tail * part, std::max(2.f, 0.95f * cell * (1 - part)), {0.4f, 0.85f, 1, 0.95f * fade * (1 - part)}};
    }
    glowing_trail(c, points);
    soft_light(c, head, 2 * (0.8f * cell * fade + 3), {0.5f, 0.9f, 1, fade});
    c.disc(head, 0.42f * cell * fade + 2, WHITE.alpha(fade));
}

static void ember(Canvas& c, DropFx& fx, const FieldGrid& grid) {
    const float fade = 1 - done(fx), cell = grid.cell;
    each_fall(fx, grid, [&](const Fall& fall) {
        std::array<TrailPoint, 9> flame;   // rises along the way of the fall
        for (size_t s = 0; s < flame.size(); ++s) {
            const float part = float(s) / float(flame.size() - 1),
                        flicker = 0.55f + 0.45f * std::sin(34 * fx.t + 1.3f * float(fall.col) + 0.8f * float(s));
            flame[s] = {fall.bottom + (fall.top - fall.bottom) * part, cell * (0.72f - 0.45f * part) * flicker,
                {1, 0.45f + 0.4f * (1 - part), 0.12f, 0.9f * fade * (1 - part)}};
        }
        trail(c, flame);
    });
    const Rect land = landing(fx, grid);
    c.fill({land.x, land.bottom() - 0.3f * cell, land.w, 0.35f * cell}, {1, 0.9f, 0.4f, 0.75f * fade});
}

static void frost(Canvas& c, DropFx& fx, const FieldGrid& grid) {
    constexpr Color PALE{0.72f, 0.9f, 1};
    const float f = done(fx), fade = 1 - f, cell = grid.cell;
    each_fall(fx, grid, [&](const Fall& fall) {
        beam(c, fall, 0.56f * cell, PALE.alpha(0.35f * fade));
        for (int k = 0; k <= 4; ++k)
            diamond(c, fall.bottom + (fall.top - fall.bottom) * (float(k) / 4), std::max(1.f, 0.3f * cell * fade),
                PALE.alpha(0.7f * fade));
    });
    const Rect land = landing(fx, grid);
    for (int k = 0; k < 6; ++k)
        diamond(c, Vec2{land.center().x, land.bottom()} + at_angle(TAU * float(k) / 6, 0.55f * cell * f),
            std::max(1.f, 0.24f * cell * fade), PALE.alpha(0.65f * fade));
}

static std::vector<DropFx::Star> make_stars(const DropFx& fx, const FieldGrid& grid) {
    const Span span = span_of(fx.cells);
    const int top = std::max(0, span.bottom - std::max(1, fx.distance)), rows = std::max(1, span.bottom - top),
              columns = span.right - span.left + 1;
    const Rect region = grid.cells(span.left, top + 1, columns, rows);
    std::vector<DropFx::Star> stars(size_t(std::clamp(columns * rows / 2, 8, 42)));
    for (DropFx::Star& star : stars) {
        star.p = {random(region.x, region.right()), random(region.y, region.bottom())};
        star.ph = random(0, TAU);
        star.sz = random(0.16f, 0.4f) * grid.cell;
        star.col = from_hsv({0.52f + random(0, 0.16f), 0.3f, 1});
    }
    return stars;
}
static void draw_star(Canvas& c, Vec2 at, float size, Color color, float alpha) {
    if (alpha <= 0.02f || size < 0.6f) return;
    const float half = 0.5f * size, width = std::max(1.f, 0.16f * size);
    soft_light(c, at, 2 * size, color.alpha(0.4f * alpha));
    c.line(at - Vec2{size, 0}, at + Vec2{size, 0}, color.alpha(alpha), width);
    c.line(at - Vec2{0, size}, at + Vec2{0, size}, color.alpha(alpha), width);
    c.line(at - Vec2{half, half}, at + Vec2{half, half}, WHITE.alpha(0.45f * alpha), 1, Edge::smooth);
    c.line(at - Vec2{half, -half}, at + Vec2{half, -half}, WHITE.alpha(0.45f * alpha), 1, Edge::smooth);
    c.disc(at, std::max(1.f, 0.24f * size), WHITE.alpha(alpha));
}
static void crystal(Canvas& c, DropFx& fx, const FieldGrid& grid) {
    if (!fx.stars) fx.stars = make_stars(fx, grid);
    for (const DropFx::Star& star : *fx.stars) {
        const float twinkle = 0.5f + 0.5f * std::sin(9 * fx.t + star.ph);
        draw_star(c, star.p, star.sz * (0.5f + 0.5f * twinkle), star.col, (1 - done(fx)) * (0.28f + 0.72f * twinkle));
    }
}

static void burn_column(Canvas& c, Rect column, float f, bool warm) {   // burns away from the top
    const Color glow = warm ? Color{1, 0.72f, 0.18f} : Color{0.35f, 1, 0.5f};
    const float cell = column.w, front = column.y + column.h * std::min(1.f, 1.25f * f), left = column.x + 0.18f * cell,
                right = column.x + 0.82f * cell;
    if (column.bottom() - front < 1) return;
    const int steps = std::clamp(int((column.bottom() - front) / std::max(2.f, 0.25f * cell)), 2, 48);
    const float high = (column.bottom() - front) / float(steps);
    for (int k = 0; k < steps; ++k) {
        const float y = front + float(k) * high, near = float(k + 1) / float(steps),
                    alpha = near * near * (1 - 0.85f * f);
        c.fill({left, y, 0.64f * cell, high + 0.5f}, glow.alpha(0.07f * alpha));
        for (const float x : {left, right}) c.fill({x - 0.5f, y, 1, high}, glow.alpha(0.75f * alpha));
    }
    c.fill({column.x + 0.1f * cell, column.bottom() - 0.5f, 0.8f * cell, 1}, glow.lighter(0.4f).alpha(0.9f * (1 - f)));
}
static void phosphor(Canvas& c, DropFx& fx, const FieldGrid& grid) {
    std::map<int, std::pair<Span, bool>> columns;
    for (const FieldCell& cell : fx.cells) {
        const float hue = Palette->block_color(cell.v).hsv().hue;
        Span& rows = columns.try_emplace(cell.col, Span(), hue < 0.17f || hue > 0.9f).first->second.first;
        rows.top = std::min(rows.top, cell.row);
        rows.bottom = std::max(rows.bottom, cell.row);
    }
    for (const auto& [col, column] : columns) {
        const int top = std::max(1, column.first.top - fx.distance);
        if (fx.distance > 0 && column.first.bottom >= top)
            burn_column(c, grid.cells(col, top, 1, column.first.bottom - top + 1), done(fx), column.second);
    }
}

namespace {
struct DropStyle {
    std::string_view id;
    float dur;
    void (*draw)(Canvas&, DropFx&, const FieldGrid&);
    int sparks;                      // number of sparks for each column of the piece
    Vec2 around;                     // how far from the landing point sparks start, in cells: to both sides, and upward
    float aside, fastest, slowest;   // speeds: to both sides, upward
    float shortest, longest;         // how long a spark lives, in seconds
    Color color;
};
constexpr DropStyle DROP_STYLES[] = {
    {"", 0.42f, streak, 3, {0.4f, 0}, 120, -120, -20, 0.25f, 0.5f, {0.85f, 0.9f, 1}},
    {"default", 0.3f, streak, 3, {0.4f, 0}, 120, -120, -20, 0.25f, 0.5f, {0.85f, 0.9f, 1}},
    {"comet", 0.42f, comet, 5, {0, 0}, 220, -170, -20, 0.25f, 0.55f, {0.75f, 0.95f, 1}},
    {"ember", 0.42f, ember, 5, {0.4f, 0.2f}, 45, -190, -70, 0.45f, 0.95f, {}},
    {"ice", 0.42f, frost, 4, {0.3f, 0}, 150, -70, 40, 0.4f, 0.8f, {0.72f, 0.9f, 1}},
    {"crystal", 0.42f, crystal, 5, {0.4f, 0.3f}, 90, -140, -30, 0.4f, 0.9f, {0.8f, 0.95f, 1}},
    {"phosphor", 0.95f, phosphor, 3, {0.4f, 0}, 70, -110, -20, 0.3f, 0.6f, {0.45f, 1, 0.55f}},
};
const DropStyle& drop_style(std::string_view id) {
    for (const DropStyle& style : DROP_STYLES)
        if (style.id == id) return style;
    return DROP_STYLES[0];
}
}   // namespace

void draw_drop_fx(Canvas& c, DropFx& fx, const FieldGrid& grid) {
    if (!fx.cells.empty()) drop_style(fx.style).draw(c, fx, grid);
}

static void add_sparks(const DropStyle& style, const FieldCells& cells, const FieldGrid& grid, Particles& particles) {
    const Color flames[] = {Palette->NEON_ORANGE, {1, 0.85f, 0.2f}, {1, 0.4f, 0.15f}};
    std::map<int, int> lowest;   // row, by column
    for (const FieldCell& cell : cells) lowest[cell.col] = std::max(lowest[cell.col], cell.row);
    for (const auto& [col, row] : lowest) {
        const Rect cell = grid.rect(col, row);
        for (int i = particles.take(style.sparks); i > 0; --i) {
            const Vec2 off{random(-style.around.x, style.around.x), random(-style.around.y, 0)};
            particles.add(Vec2{cell.center().x, cell.bottom()} + off * grid.cell,
                {random(-style.aside, style.aside), random(style.fastest, style.slowest)},
                random(style.shortest, style.longest),
                style.id == "ember" ? flames[fx_random.range(0, 2)] : style.color);
        }
    }
}

void BoardView::_on_hard_dropped(const FieldCells& cells, int distance) {
    if (!effects().effects_enabled || !effects().fx_hard_drop) return;
    std::string id = Cosmetics->drop_style();
    if (id == "default" && Cosmetics->block_skin() == "vector") id = "phosphor";
    const DropStyle& style = drop_style(id);
    _drop_fx.push_back({.style = id, .dur = style.dur, .cells = cells, .distance = distance});
    if (effects().screen_shake) _shake = std::max(_shake, std::min(0.32f, 0.06f + 0.014f * float(distance)));
    add_sparks(style, cells, grid, _particles);
    redraw();
}

// ---- Settling ----

void BoardView::_on_piece_settled(const FieldCells& cells) {
    if (!effects().effects_enabled || cells.empty()) return;
    if (effects().fx_settle) _settle.push_back({.style = Cosmetics->lock_style(), .cells = cells});
    if (effects().fx_jelly) _start_wobble(cells);
    redraw();
}

void draw_settle(Canvas& c, const SettleFx& fx, const FieldGrid& grid) {
    if (fx.cells.empty()) return;
    const float f = done(fx), fade = 1 - f;
    const Span span = span_of(fx.cells);
    const int columns = span.right - span.left + 1, rows = span.bottom - span.top + 1;
    const Vec2 middle = grid.cells(span.left, span.top, columns, rows).center();
    const float reach = 0.6f * grid.cell * float(std::max(columns, rows));
    if (fx.style == "ripple") {
        for (const float late : {0.f, 0.25f})
            if (const float part = f - late; part > 0)
                ring(c, middle, 1.6f * reach * part, WHITE.alpha(0.8f * (1 - part)), 2);
    } else if (fx.style == "bloom") {
        soft_light(c, middle, 1.4f * (0.4f + 1.3f * f) * reach, WHITE.alpha(fade));
    } else if (fx.style == "spark") {
        for (int i = 0; i < 8; ++i) {
            const float angle = TAU * float(i) / 8, from = 0.6f * reach * f;
            c.line(middle + at_angle(angle, from), middle + at_angle(angle, from + 0.4f * grid.cell),
                WHITE.alpha(0.85f * fade), 2, Edge::smooth);
        }
    } else {
        for (const FieldCell& cell : fx.cells)
            if (cell.row >= 1) c.outline(grid.rect(cell.col, cell.row), WHITE.alpha(0.7f * fade), 1.5f);
    }
}

// ---- A new piece ----

void BoardView::_on_piece_spawned() {
    _spawn_t = 0;
    if (!effects().effects_enabled || !effects().fx_spawn) return;
    _spawn_style = Cosmetics->spawn_style();
    _spawn_t = SPAWN_DUR;
    redraw();
}

SpawnLook spawn_look(std::string_view style, float left, Vec2 from_middle, float cell) {
    if (style == "rise") return {{0, -1.2f * left * cell}, 1 - 0.5f * left};
    if (style == "flash" || style == "shimmer") return {};
    if (style == "materialize") return {{}, 1 - 0.85f * left};
    if (style != "assemble") return {{}, 1 - 0.75f * left};
    const float length = from_middle.length();
    const Vec2 way = length > 0.001f ? from_middle * (1 / length) : Vec2{0, -1};
    return {way * (2.2f * left * cell), 1 - 0.6f * left};
}

void draw_spawn_overlay(Canvas& c, std::string_view style, float left, Rect cell, Color color) {
    if (style == "flash") c.fill(cell, WHITE.alpha(0.7f * left));
    else if (style == "shimmer") c.fill({cell.x, cell.y + (1 - left) * cell.h, cell.w, 3}, WHITE.alpha(0.85f * left));
    else if (style == "materialize") {
        const Color light = color.mix(WHITE, 0.45f);
        c.outline(cell, light.alpha(0.95f * left), 1.5f);
        for (int k = 0; k < 4; ++k) {   // sparks on their way into the cell
            const Vec2 at = cell.center() + at_angle(TAU * float(k) / 4 + 7 * (1 - left), 1.25f * left * cell.w);
            c.fill({at.x - 1.5f, at.y - 1.5f, 3, 3}, light.alpha(0.9f * left));
        }
    }
}
void BoardView::_draw_spawn_fx(Canvas& c, float left, Vec2 moved) const {
    for (const Cell& cell : Game->active_cells()) {
        const int row = Game->active.row + cell.y;
        if (row >= 1)
            draw_spawn_overlay(c, _spawn_style, left,
                grid.rect(Game->wrap_col(Game->active.col + cell.x), row).moved(grid.snap(moved)),
                Palette->block_color(cell.v));
    }
}
