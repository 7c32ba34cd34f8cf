// Effects that events of the game start, and their drawing over the field.
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "game/special_codes.h"
#include "ui/field/board_view.h"
#include "ui/field/garbage_brand.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color WHITE{1, 1, 1};
static constexpr Vec2 EVENLY{1, 1};
static constexpr int QUAD = 4;   // rows

static float random(float low, float high) { return fx_random.real(low, high); }
static bool chance(float part) { return fx_random.real() < part; }

void BoardView::_shake_by(float strength, Vec2 axis) {
    if (effects().screen_shake) _shake = std::max(_shake, strength);
    _shake_axis = axis;
}
void BoardView::_add_waves(Color color, float scale, int rings) {
    if (!effects().effects_enabled) return;
    for (int i = 0; i < rings; ++i) _waves.push_back({-0.09f * float(i), 0.5f, color, scale});
}
void BoardView::emote(const std::string& text) {
    _words.add(text, Palette->NEON_YELLOW, 1.4f);
    redraw();
}

// ---- Cleared rows ----

void BoardView::_on_lines(int count, const std::vector<int>& rows) {
    const bool quad = count >= QUAD;
    _shake_by(0.12f + 0.04f * float(std::min(count, QUAD)), _shake_axis);
    if (quad) {
        _add_waves({0.78f, 0.86f, 1, 0.4f}, 1.4f, 2);
        // Slow motion ends by itself, even if this view is gone by then
        if (effects().effects_enabled && !Net->is_connected_to_server()) slow_motion(0.4f, 130);
    }
    const bool cascades = _show_clear(rows);
    if (effects().lively() && !rows.empty() && !cascades)
        _grav_ripple.push_back({*std::min_element(rows.begin(), rows.end()), 0, 0.4f});
    if (effects().effects_enabled) _shatter_garbage();
    redraw();
}

static Color shard_color(std::string_view style) {
    if (style == "frost") return chance(0.6f) ? Color{0.8f, 0.94f, 1} : WHITE;
    if (style == "rust") return chance(0.7f) ? GarbageBrand::RUST.lighter(random(0, 0.25f)) : Color{0.92f, 0.98f, 1};
    return chance(0.7f) ? GarbageBrand::VIOLET.lighter(random(0, 0.35f)) : Color{0.12f, 0.08f, 0.2f};
}
void BoardView::_shatter_garbage() {   // cleared cells of garbage burst, if they came from the campaign's enemies
    for (const FieldCell& cell : Game->cleared_garbage) {
        const std::string_view style = GarbageBrand::style_of(cell.v);
        if (style != "frost" && style != "rust" && style != "eclipse") continue;
        for (int i = _particles.take(3); i > 0; --i) {
            const Vec2 off{random(-0.3f, 0.3f), random(-0.3f, 0.3f)};
            _particles.add(grid.rect(cell.col, cell.row).center() + off * grid.cell,
                {random(-170, 170), random(-230, 60)}, random(0.35f, 0.7f), shard_color(style));
        }
    }
}

void BoardView::_on_clear_notice(const std::string& text, const std::string& kind, int level) {
    if (!effects().fx_combo) return;
    const Color color = kind == "b2b" ? Palette->NEON_MAGENTA : kind == "allclear" ? WHITE : Palette->NEON_YELLOW;
    const float heat = _words.add_streak(text, color, level, _particles, grid);
    if (heat > 0.6f && effects().lively()) _shake_by(0.1f * heat * effects().ambience_mul(), EVENLY);
    if (kind == "allclear" && effects().lively()) _starburst_t = STARBURST_DUR;
    redraw();
}

void BoardView::_on_level_up(int level) {
    if (Cosmetics->field_frame() == "pixel") _vines_t = VINES_DUR;
    if (effects().fx_level) {
        _levelup_t = LEVELUP_DUR;
        _words.add(tr("LEVEL %d", level), Palette->NEON_CYAN);
    }
    redraw();
}

// ---- Attacks of others ----

void BoardView::_on_garbage(int count) {
    _garbage_warn = GARBAGE_WARN_DUR;
    const float rows = float(std::min(count, 6));
    _shake_by(0.18f + 0.045f * rows, {0.22f, 1});
    if (effects().lively()) {
        const Rect field = grid.field();
        for (int i = _particles.take(int(std::round((13 + 6 * rows) * effects().ambience_mul()))); i > 0; --i)
            _particles.add({random(field.x, field.right()), field.bottom() - random(0, 0.6f) * grid.cell},
                {random(-70, 70), random(-230, -90)}, random(0.35f, 0.7f), {0.92f, 0.94f, 1});
    }
    redraw();
}

namespace {
enum class Spread { burst, rise, rain, sideways, drift };
struct Hit {   // how a special that hits looks over the whole well
    int code;
    float strength;
    Vec2 axis;
    float flash;
    Color color;
    int count;
    Spread spread;
    float ring_scale = 0;
    int rings = 0;
};
Hit hit_of(int code) {
    const Color cyan = Palette->NEON_CYAN, orange = Palette->NEON_ORANGE;
    const Hit hits[] = {
        {Special::ADD_LINE, 0.26f, {0.3f, 1}, 0.3f, {0.4f, 1, 0.5f}, 40, Spread::rise},
        {Special::CLEAR_LINE, 0.12f, EVENLY, 0.3f, cyan, 40, Spread::rise},
        {Special::NUKE, 0.55f, EVENLY, 0.9f, WHITE, 110, Spread::burst, 1.3f, 3},
        {Special::RANDOM_CLEAR, 0.3f, EVENLY, 0.3f, orange, 60, Spread::burst, 0.95f, 1},
        {Special::SWITCH, 0.3f, EVENLY, 0.5f, Palette->NEON_PURPLE, 40, Spread::burst, 1, 2},
        {Special::CLEAR_SPECIALS, 0.12f, EVENLY, 0.3f, {0.75f, 0.75f, 0.85f}, 40, Spread::rise},
        {Special::GRAVITY, 0.24f, {0.4f, 1}, 0.3f, cyan, 40, Spread::rain},
        {Special::QUAKE, 0.45f, {1, 0.15f}, 0.3f, Palette->NEON_YELLOW, 64, Spread::sideways, 0.95f, 1},
        {Special::BOMB, 0.42f, EVENLY, 0.5f, orange, 80, Spread::burst, 1.05f, 2},
        {Special::ZEBRA, 0.26f, EVENLY, 0.45f, {0.95f, 0.95f, 1}, 40, Spread::drift},
        {Special::LEFT_GRAVITY, 0.24f, {1, 0.3f}, 0.3f, cyan, 40, Spread::rain},
        {Special::PIECE_CHANGE, 0.22f, EVENLY, 0.45f, Palette->NEON_PINK, 40, Spread::burst, 0.95f, 1},
    };
    for (const Hit& hit : hits)
        if (hit.code == code) return hit;
    return {code, 0.2f, EVENLY, 0.3f, Palette->block_color(code), 40, Spread::burst};
}
struct Start {
    Vec2 at, speed;
};
Start start_of(const Hit& hit, const FieldGrid& grid) {
    const Rect field = grid.field();
    const float x = random(field.x, field.right()), deep = random(0, 1.5f) * grid.cell;
    switch (hit.spread) {
        case Spread::rise: return {{x, field.bottom() - deep}, {random(-70, 70), random(-300, -140)}};
        case Spread::rain: return {{x, field.y + deep}, {random(-40, 40), random(160, 360)}};
        case Spread::sideways:
            return {{field.center().x, random(field.y, field.bottom())}, {random(-380, 380), random(-40, 40)}};
        case Spread::drift: return {{x, random(field.y, field.bottom())}, {random(-30, 30), random(-220, 220)}};
        case Spread::burst: break;
    }
    return {field.center(), at_angle(random(0, TAU), random(90, 340) * (hit.code == Special::NUKE ? 1.7f : 1))};
}
}   // namespace

void BoardView::_on_special(int code, bool incoming) {
    if (!incoming) return;
    const Hit hit = hit_of(code);
    _shake_by(hit.strength, hit.axis);
    if (now_ms() - _hit_flash_ms >= HIT_FLASH_GAP_MS) {
        _hit_flash_ms = now_ms();
        _hit_flash = HIT_FLASH_DUR;
        _hit_color = hit.color;
        _hit_alpha = effects().lively() ? hit.flash : hit.flash / 3;
    }
    _special = code;
    _special_t = 0;
    if (effects().effects_enabled) {
        const bool colorful = code == Special::RANDOM_CLEAR || code == Special::BOMB;
        const int count = _particles.take(hit.count);
        for (int i = 0; i < count; ++i) {
            const Start start = start_of(hit, grid);
            _particles.add(
                start.at, start.speed, random(0.45f, 1), colorful ? Palette->block_color(i % 5 + 1) : hit.color);
        }
    }
    _add_waves(hit.color, hit.ring_scale, hit.rings);
    redraw();
}

// ---- The falling piece meets something ----

void BoardView::_on_piece_kicked(int dx, int dy) {
    const Cells& cells = Game->active_cells();
    if (!effects().lively() || !_has_piece() || cells.empty()) return;
    Vec2 way{float(dx), float(dy)}, middle;
    way = way.length() < 0.01f ? Vec2{1, 0} : way * (1 / way.length());
    for (const Cell& cell : cells)
        middle = middle
               + grid.rect(Game->wrap_col(Game->active.col + cell.x), Game->active.row + cell.y).center()
                     * (1 / float(cells.size()));
    const Vec2 from = middle + way * (1.1f * grid.cell), across{-way.y, way.x};
    for (int i = _particles.take(int(std::round(6 * effects().ambience_mul()))); i > 0; --i)
        _particles.add(from + across * (random(-0.5f, 0.5f) * grid.cell),
            way * random(70, 170) + across * random(-40, 40), random(0.16f, 0.32f), Palette->NEON_CYAN);
    redraw();
}

// Rows in which the piece touches this wall; for the floor, columns in which the piece stands on it.
std::vector<int> BoardView::_touching(Side side) const {
    std::vector<int> lines;
    if (!_has_piece()) return lines;
    for (const Cell& cell : Game->active_cells()) {
        const int col = Game->wrap_col(Game->active.col + cell.x), row = Game->active.row + cell.y;
        const bool touches = side == Side::left ? col == 1 : side == Side::right ? col == W : row == H;
        const int line = side == Side::floor ? col : row;
        if (touches && line >= 1 && std::find(lines.begin(), lines.end(), line) == lines.end()) lines.push_back(line);
    }
    return lines;
}
void BoardView::_on_move_blocked(int dx, int dy) {
    if (!effects().effects_enabled || (!dx && dy <= 0)) return;
    const Side side = dx < 0 ? Side::left : dx > 0 ? Side::right : Side::floor;
    if (auto lines = _touching(side); !lines.empty()) {
        (dx < 0 ? _bump_l : dx > 0 ? _bump_r : _bump_d) = {BUMP_DUR, std::move(lines)};
        redraw();
    }
}

// ---- Warnings and hints ----

void BoardView::_on_story_telegraph(int col, int dur_ms) {
    const int64_t now = Game->clock_ms();
    if (col >= 1 && col <= W) _warning = {col, now, now + std::max(100, dur_ms)};
    redraw();
}
void BoardView::_on_tut_hint(bool active, int col, int height) {
    _wanted = {active && col >= 1 && col <= W && height > 0, col, height};
    redraw();
}

// ---- The end ----

void BoardView::_on_player_died() {
    _death_t = 0;
    redraw();
}

// ---- Drawing ----

void BoardView::_draw_hit_flash(Canvas& c) const {
    if (_hit_flash > 0) c.fill(grid.field(), _hit_color.alpha(_hit_alpha * std::min(1.f, _hit_flash / HIT_FLASH_DUR)));
}

void BoardView::_draw_waves(Canvas& c) const {
    const Rect field = grid.field();
    for (const Ring& wave : _waves) {
        if (wave.t < 0) continue;
        const float left = 1 - wave.t / wave.dur, radius = (1 - left * left) * field.size().length() / 2 * wave.scale;
        ring(c, field.center(), radius, wave.color.alpha(0.75f * left * wave.color.a), std::max(2.f, 7 * left));
    }
}

void BoardView::_draw_grav_ripple(Canvas& c) const {
    const Rect field = grid.field();
    for (const Ripple& ripple : _grav_ripple) {
        const float part = std::clamp(ripple.t / ripple.dur, 0.f, 1.f),
                    row = float(ripple.row) + part * float(H - ripple.row);
        c.fill({field.x, field.y + row * grid.cell - 2, field.w, 4}, Palette->NEON_CYAN.alpha(0.5f * (1 - part)));
    }
}

void BoardView::_draw_levelup(Canvas& c) const {
    if (_levelup_t > 0)
        c.outline(grid.field().grown(2), Palette->NEON_CYAN.alpha(0.7f * std::min(1.f, _levelup_t / LEVELUP_DUR)), 5);
}

void BoardView::_draw_garbage_warn(Canvas& c) const {
    if (_garbage_warn <= 0) return;
    const float left = std::min(1.f, _garbage_warn / GARBAGE_WARN_DUR), high = 1.2f * grid.cell;
    const Rect field = grid.field();
    c.fill({field.x, field.bottom() - high, field.w, high}, {1, 0.85f, 0.2f, 0.45f * left});
    c.fill({field.x, field.bottom() - 1.5f, field.w, 3}, {1, 0.9f, 0.3f, left});
}

void draw_starburst(Canvas& c, Rect field, float left) {
    const float part = 1 - std::clamp(left, 0.f, 1.f), alpha = 0.9f * (1 - part),
                span = std::max(field.w, field.h) * (0.35f + 0.85f * part);
    if (alpha <= 0) return;
    const Vec2 middle = field.center();
    const Color color = Palette->NEON_CYAN.mix(WHITE, part).alpha(alpha);
    for (int i = 0; i < 12; ++i) {
        const float angle = TAU * float(i) / 12 + 0.35f * part;
        c.line(middle + at_angle(angle, 0.16f * span), middle + at_angle(angle, span), color, 2, Edge::smooth);
    }
    ring(c, middle, 0.92f * span, WHITE.alpha(0.7f * alpha), 2);
    soft_light(c, middle, 0.24f * span * (1 - part), WHITE.alpha(alpha));
}

void BoardView::_draw_telegraph(Canvas& c) const {
    if (_warning.col <= 0) return;
    const float ms = float(Game->clock_ms() - _warning.from),
                part = std::clamp(ms / float(_warning.until - _warning.from), 0.f, 1.f),
                pulse = 0.5f + 0.5f * std::sin(0.026f * ms);
    const Rect column = grid.cells(_warning.col, 1, 1, H);
    const float middle = column.center().x, top = column.y + part * std::max(0.f, column.h - grid.cell),
                half = 0.34f * grid.cell;
    c.fill(column, {1, 0.22f, 0.22f, (0.1f + 0.2f * part) * (0.6f + 0.4f * pulse)});
    c.fill({middle - 1.5f, column.y, 3, column.h}, {1, 0.5f, 0.5f, (0.45f + 0.5f * part) * pulse});
    c.polygon(std::array{Vec2{middle - half, top}, Vec2{middle + half, top}, Vec2{middle, top + 0.55f * grid.cell}},
        {1, 0.35f, 0.35f, 0.9f}, Edge::smooth);
}

// Shows where a lesson wants the piece: an outline, and a copy that falls into it again and again.
void BoardView::_draw_tut_ghost(Canvas& c) const {
    if (!_wanted.on) return;
    constexpr Color GREEN{0.3f, 1, 0.45f};
    constexpr float CYCLE = 1.8f;
    const float t = _wanted.t, rest = float(H - _wanted.height + 1), to_go = 1 - wrap(t, CYCLE) / CYCLE,
                pulse = 0.6f + 0.4f * std::sin(6 * t);
    const int top = int(std::round(rest + (1 - rest) * to_go * to_go));
    c.outline(grid.cells(_wanted.col, int(rest), 1, _wanted.height), GREEN.alpha(0.45f + 0.3f * pulse), 2);
    for (int row = std::max(1, top); row < top + _wanted.height && row <= H; ++row) {
        const Rect cell = grid.rect(_wanted.col, row);
        c.fill(cell.grown(2), GREEN.alpha(0.16f * pulse));
        c.fill(cell, GREEN.alpha(0.28f * pulse));
        c.outline(cell, GREEN.alpha(0.9f), 2);
    }
    const Vec2 tip{grid.rect(_wanted.col, 1).center().x, grid.field().y - 8 - 4 * (0.5f + 0.5f * std::sin(4 * t))};
    c.polygon(std::array{tip - Vec2{7, 8}, tip + Vec2{7, -8}, tip}, GREEN.alpha(0.95f), Edge::smooth);
}

// Lights up the frame where the piece has pushed against it.
void BoardView::_draw_bump_segments(Canvas& c, Color accent, Rect frame) const {
    _draw_bump(c, _bump_l, Side::left, accent, frame);
    _draw_bump(c, _bump_r, Side::right, accent, frame);
    _draw_bump(c, _bump_d, Side::floor, accent, frame);
}
void BoardView::_draw_bump(Canvas& c, const Bump& bump, Side side, Color accent, Rect frame) const {
    if (bump.t <= 0) return;
    const float left = std::min(1.f, bump.t / BUMP_DUR), cell = grid.cell;
    const Rect field = grid.field();
    const bool floor = side == Side::floor;
    const float edge = floor              ? field.bottom()
                     : side == Side::left ? field.x
                                          : field.right(),
                way = side == Side::left ? -1.f : 1.f;
    const float outer = floor              ? frame.bottom()
                      : side == Side::left ? frame.x
                                           : frame.right(),
                band = std::max(3.f, std::abs(outer - edge));
    // Draws a bar of the frame. `from` and `to` are distances from the field's edge, outward; `along` and `length` tell
    // its place beside this edge.
    const auto bar = [&](float from, float to, float along, float length, Color color) {
        const float near = edge + way * from, far = edge + way * to, first = std::min(near, far),
                    width = std::abs(far - near);
        c.fill(floor ? Rect{along, first, length, width} : Rect{first, along, width, length}, color);
    };
    const std::vector<int> now = _touching(side);
    const float moved = now.empty() ? 0 : floor ? _slide_px : _fall_shift();
    for (const int line : now.empty() ? bump.lines : now) {
        const float along = (floor ? field.x : field.y) + float(line - 1) * cell + moved;
        bar(0, band + 5, along, cell, accent.alpha(0.26f * left));
        bar(0, band, along, cell, accent.alpha(0.55f * left));
        bar(band - 1, band + 1, along + 1, cell - 2, accent.alpha(left));
        bar(-0.75f, 0.75f, along, cell, WHITE.alpha(0.5f * left));
    }
}
