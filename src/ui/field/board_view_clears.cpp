// Cleared rows: the plain flash, or the style that the player chose. Cascades are in board_view_field.cpp.
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/palette.h"
#include "ui/field/board_view.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color WHITE{1, 1, 1}, FROST{0.72f, 0.9f, 1};
static constexpr float FREEZING = 0.35f;   // part of "cryo" in which the cells freeze; then they burst

static float random(float low, float high) { return fx_random.real(low, high); }
static float done(const ClearFx& fx) { return std::clamp(fx.t / fx.dur, 0.f, 1.f); }

// ---- Fragments ----

void ClearFx::step(float seconds) {
    t += seconds;
    for (Fragment& part : parts) {
        if (part.delay > t) continue;
        part.life += seconds;
        part.vel.y += Particles::GRAVITY * seconds;
        part.pos = part.pos + part.vel * seconds;
    }
}

static Fragment speck(Vec2 at, Color color, float cell) {
    const Color embers[] = {Palette->NEON_ORANGE, {1, 0.75f, 0.2f}, {1, 0.4f, 0.2f}, Palette->NEON_YELLOW};
    const Vec2 off{random(-0.3f, 0.3f), random(-0.3f, 0.3f)};
    return {.pos = at + off * cell,
        .vel = {random(-30, 30), random(20, 120)},
        .max = random(0.5f, 0.95f),
        .color = color.mix(embers[fx_random.range(0, 3)], 0.7f),
        .size = random(2, 4)};
}
static Fragment shard(Vec2 at, Color color, float cell) {
    return {.pos = at,
        .vel = at_angle(random(0, TAU), random(120, 380)),
        .max = random(0.4f, 0.7f),
        .color = color,
        .size = random(0.18f, 0.4f) * cell,
        .spin = random(-12, 12)};
}
static Fragment icy_shard(Vec2 at, Color color, float cell) {
    return {.pos = at,
        .vel = at_angle(random(0, TAU), random(60, 220)) + Vec2{0, 60},
        .max = random(0.35f, 0.55f),
        .color = color.mix(FROST, 0.7f),
        .size = random(0.15f, 0.34f) * cell,
        .spin = random(-8, 8),
        .delay = 0.27f};
}

void seed_fx_parts(ClearFx& fx, std::string_view kind, const FieldGrid& grid, Particles& budget) {
    const auto make = kind == "ash" ? speck : kind == "shatter" ? shard : kind == "cryo" ? icy_shard : nullptr;
    if (!make) return;
    for (size_t i = 0; i < fx.rows.size(); ++i)
        for (int col = 1; col <= FieldGrid::W; ++col)
            for (int count = budget.take(kind == "ash" ? 2 : 1); count > 0; --count)
                fx.parts.push_back(make(grid.rect(col, fx.rows[i]).center(), fx.colors[i][size_t(col - 1)], grid.cell));
}

template <class F>
static void each_fragment(const ClearFx& fx, F draw) {   // only fragments that are visible now
    for (const Fragment& part : fx.parts)
        if (part.delay <= fx.t && part.life < part.max) draw(part, part.color.alpha(1 - part.life / part.max));
}
static void draw_specks(Canvas& c, const ClearFx& fx) {
    each_fragment(fx, [&](const Fragment& part, Color color) {
        c.fill({part.pos.x - part.size / 2, part.pos.y - part.size / 2, part.size, part.size}, color);
    });
}
static void draw_shards(Canvas& c, const ClearFx& fx) {
    each_fragment(fx, [&](const Fragment& part, Color color) {
        const float turn = part.life * part.spin;
        c.polygon(std::array{part.pos + at_angle(turn, part.size), part.pos + at_angle(turn + TAU / 3, part.size),
                      part.pos + at_angle(turn - TAU / 3, part.size)},
            color, Edge::smooth);
    });
}

// ---- Styles ----

static void fill_around(Canvas& c, Vec2 middle, float side, Color color) {
    c.fill({middle.x - side / 2, middle.y - side / 2, side, side}, color);
}
template <class F>
static void each_row(const ClearFx& fx, const FieldGrid& grid, F draw) {
    for (const int row : fx.rows) draw(grid.cells(1, row, FieldGrid::W, 1));
}
template <class F>
static void each_cell(const ClearFx& fx, const FieldGrid& grid, F draw) {
    for (size_t i = 0; i < fx.rows.size(); ++i)
        for (int col = 1; col <= FieldGrid::W; ++col) draw(grid.rect(col, fx.rows[i]), fx.colors[i][size_t(col - 1)]);
}

static void sweep(Canvas& c, const ClearFx& fx, const FieldGrid& grid) {
    const float fade = 1 - done(fx);
    const Color cyan = Palette->NEON_CYAN;
    float late = 0;
    each_row(fx, grid, [&](Rect row) {
        const float way = std::clamp((fx.t - late) / 0.32f, 0.f, 1.f), beam = way * row.w, middle = row.center().y;
        late += 0.05f;
        c.fill({row.x, row.y, beam, row.h}, cyan.alpha(0.12f * fade));
        c.fill({row.x, middle - 1, row.w, 2}, cyan.alpha(0.5f * fade));
        if (way >= 1) return;
        c.fill({row.x + beam - 7, row.y, 14, row.h}, WHITE.alpha(0.85f * fade));
        c.fill({row.x + beam - 3, row.y, 6, row.h}, cyan.alpha(0.9f * fade));
        c.disc({row.x + beam, middle}, 4 * fade + 2, WHITE.alpha(fade));
    });
}
static void ash(Canvas& c, const ClearFx& fx, const FieldGrid& grid) {
    const float f = done(fx);
    each_cell(fx, grid, [&](Rect cell, Color color) {
        fill_around(
            c, cell.center() + Vec2{0, 0.5f * grid.cell * f}, 0.92f * grid.cell * (1 - f), color.alpha(0.8f * (1 - f)));
    });
    draw_specks(c, fx);
}
static void shatter(Canvas& c, const ClearFx& fx, const FieldGrid& grid) {
    if (const float part = done(fx) / 0.35f; part < 1)
        each_row(fx, grid, [&](Rect row) { c.fill(row, WHITE.alpha(0.6f * (1 - part))); });
    draw_shards(c, fx);
}
static void singularity(Canvas& c, const ClearFx& fx, const FieldGrid& grid) {
    const float f = done(fx), swell = f < 0.7f ? f / 0.7f : std::max(0.f, 1 - (f - 0.7f) / 0.3f),
                middle = grid.field().center().x;
    each_cell(fx, grid, [&](Rect cell, Color color) {
        const Vec2 from = cell.center(), at{from.x + (middle - from.x) * f * f, from.y};
        fill_around(c, at, grid.cell * (1 - 0.6f * f), color.alpha(1 - 0.5f * f));
    });
    each_row(fx, grid, [&](Rect row) {
        const Color light = WHITE.alpha(0.9f * std::max(0.f, 1 - 2 * std::abs(f - 0.7f)));
        soft_light(c, row.center(), 3.2f * grid.cell * swell, light);
        c.disc(row.center(), 0.7f * grid.cell * swell, light);
    });
}
static void ripple(Canvas& c, const ClearFx& fx, const FieldGrid& grid) {
    const float f = done(fx), fade = 1 - f;
    const Color magenta = Palette->NEON_MAGENTA;
    const Rect field = grid.field();
    float middle = 0;
    each_row(fx, grid, [&](Rect row) {
        c.fill(row, magenta.alpha(0.35f * fade));
        middle += row.center().y / float(fx.rows.size());
    });
    for (const float side : {-1.f, 1.f}) {
        const float y = middle + side * 9 * grid.cell * f;
        c.fill({field.x, y - 1.5f, field.w, 3}, WHITE.alpha(0.8f * fade));
        c.fill({field.x, y + 5 * side - 1, field.w, 2}, magenta.alpha(0.5f * fade));
    }
}
static void glitch(Canvas& c, const ClearFx& fx, const FieldGrid& grid) {
    const float fade = 1 - done(fx), jitter = std::sin(70 * fx.t) * 0.35f * grid.cell * fade;
    each_cell(fx, grid, [&](Rect cell, Color color) {
        c.fill(cell.moved({-jitter, 0}), {color.r, 0, 0, 0.5f * fade});
        c.fill(cell.moved({jitter, 0}), {0, 0.4f * color.g, color.b, 0.5f * fade});
        c.fill(cell, color.alpha(0.25f * fade));
    });
    each_row(fx, grid, [&](Rect row) {
        if (fx_random.real() >= 0.5f) return;
        c.fill(
            {row.x + random(-0.75f, 0.75f) * grid.cell * fade, row.y + random(0, 1) * grid.cell, row.w, random(2, 6)},
            WHITE.alpha(0.35f * fade));
    });
}
static void cryo(Canvas& c, const ClearFx& fx, const FieldGrid& grid) {
    const float f = done(fx), frozen = f / FREEZING, broken = (f - FREEZING) / (1 - FREEZING);
    each_cell(fx, grid, [&](Rect cell, Color color) {
        if (frozen < 1) {
            c.fill(cell, color.mix(FROST, frozen).alpha(0.85f));
            c.line(cell.at(), {cell.right(), cell.bottom()}, WHITE.alpha(0.25f * frozen));
        } else {
            c.fill(cell, FROST.alpha(0.7f * (1 - broken)));
            c.line({cell.center().x, cell.y}, {cell.center().x + random(-0.5f, 0.5f) * cell.w, cell.bottom()},
                WHITE.alpha(0.5f * (1 - broken)));
        }
    });
    draw_shards(c, fx);
}

namespace {
struct ClearStyle {
    std::string_view id;
    float dur;
    void (*draw)(Canvas&, const ClearFx&, const FieldGrid&);
};
}   // namespace
static constexpr ClearStyle STYLES[] = {{"sweep", 0.42f, sweep}, {"ash", 0.9f, ash}, {"shatter", 0.7f, shatter},
    {"singularity", 0.5f, singularity}, {"ripple", 0.55f, ripple}, {"glitch", 0.4f, glitch}, {"cryo", 0.78f, cryo}};

void draw_clear_fx(Canvas& c, const ClearFx& fx, const FieldGrid& grid) {
    for (const ClearStyle& style : STYLES)
        if (style.id == fx.fx) style.draw(c, fx, grid);
}
static std::array<Color, FieldGrid::W> row_colors(const Field& field, int row) {
    std::array<Color, FieldGrid::W> colors;
    for (int col = 1; col <= FieldGrid::W; ++col)
        colors[size_t(col - 1)] = Palette->block_color(field[size_t(Protocol::idx(col, row))]);
    return colors;
}
ClearFx clear_fx(
    std::string style, const std::vector<int>& rows, const Field& before, const FieldGrid& grid, Particles& budget) {
    ClearFx fx{.fx = std::move(style), .dur = 0.5f, .rows = rows};
    for (const ClearStyle& known : STYLES)
        if (known.id == fx.fx) fx.dur = known.dur;
    for (const int row : rows) fx.colors.push_back(row_colors(before, row));
    seed_fx_parts(fx, fx.fx, grid, budget);
    return fx;
}

// ---- The well ----

bool BoardView::_show_clear(const std::vector<int>& rows) {
    if (rows.size() >= CASCADE_ROWS && effects().effects_enabled && effects().fx_cascade && _death_t < 0) {
        _start_cascade(rows);
        return true;
    }
    const std::string style = effects().effects_enabled ? Cosmetics->clear_fx() : "default";
    Field before{};   // the rows have left the field, but the rules remember their blocks
    for (const FieldCell& cell : Game->cleared_cells)
        before[size_t(Protocol::idx(cell.col, cell.row))] = uint8_t(cell.v);
    if (style != "default") {
        _clear_fx.push_back(clear_fx(style, rows, before, grid, _particles));
        return false;
    }
    for (const int row : rows) {
        _flash[row] = FLASH_DUR;
        if (!effects().effects_enabled) continue;
        const auto colors = row_colors(before, row);
        for (int col = 1; col <= W; ++col)
            if (_particles.take(1))
                _particles.add(grid.rect(col, row).center(), {random(-110, 110), random(-180, -40)}, random(0.4f, 0.8f),
                    colors[size_t(col - 1)]);
    }
    return false;
}

// The skin "circuit": a signal runs along the row
static void draw_trace(Canvas& c, Rect row, float left, float cell) {
    constexpr Color COPPER{0.4f, 1, 0.75f};
    const float middle = row.center().y, head = row.x + (1 - left) * row.w;
    c.fill(row, COPPER.alpha(0.16f * left));
    c.fill({row.x, middle - 1, row.w, 2}, COPPER.alpha(0.9f * left));
    for (int i = 0; i <= FieldGrid::W; ++i) c.disc({row.x + float(i) * cell, middle}, 2, COPPER.alpha(left));
    c.fill({head - 9, row.y, 18, row.h}, COPPER.alpha(0.4f * left));
    c.disc({head, middle}, 5, {0.85f, 1, 0.92f, left});
}
void BoardView::_draw_flash(Canvas& c) const {
    for (const auto& [row, time] : _flash) {
        const float left = std::min(1.f, time / FLASH_DUR);
        const Rect band = grid.cells(1, row, W, 1);
        if (Cosmetics->block_skin() == "circuit") draw_trace(c, band, left, grid.cell);
        else c.fill(band, WHITE.alpha(0.7f * left));
    }
}
