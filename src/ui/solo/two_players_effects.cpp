#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "ui/kit/fx_shapes.h"
#include "ui/solo/two_players_half.h"

namespace {
// Of the snake that fills a lost field
constexpr int W = FieldGrid::W, H = FieldGrid::H, CELLS = W * H, HEAD = 22, EDGE = 12;
constexpr float CASCADE_STEP = 0.052f, CASCADE_REST = 0.06f, WOBBLE_S = 0.42f, DROP_S = 0.3f, FLASH = 0.2f, HIT = 0.6f,
                LEVEL_FLASH = 0.6f, STARBURST_S = 0.7f;
constexpr float REVEAL_S = 1, GLOW_S = 0.8f, DARKEN_S = 0.5f;
constexpr Color WHITE{1, 1, 1};

float random(float low, float high) { return fx_random.real(low, high); }
bool lively() { return Settings->effects_enabled && Settings->ambience > 0; }
void fall(float& timer, float seconds) { timer = std::max(0.f, timer - seconds); }

float clear_seconds(std::string_view style) {
    constexpr std::pair<std::string_view, float> STYLES[] = {
        {"sweep", 0.42f}, {"ash", 0.9f}, {"shatter", 0.7f}, {"singularity", 0.5f}, {"ripple", 0.55f}, {"glitch", 0.4f}};
    for (const auto& [id, seconds] : STYLES)
        if (id == style) return seconds;
    return 0.78f;
}
std::pair<int, int> snake_cell(int k) {   // column and row
    const int row = k / W + 1, i = k % W;
    return {row % 2 ? i + 1 : W - i, row};
}
}

// ---- What events start

void TwoPlayersHalf::show(const LocalVersus::Event& e) {
    using Happened = LocalVersus::Event;
    const float middle = 0.5f * _grid.cell;
    switch (e.kind) {
        case Happened::dropped:
            if (!Settings->effects_enabled) break;
            if (Settings->fx_hard_drop && e.n > 0)
                _drops.push_back({.style = Cosmetics->drop_style(), .dur = DROP_S, .cells = e.cells, .distance = e.n});
            for (const FieldCell& cell : e.cells)
                if (_particles.take(1))
                    _particles.add(_grid.rect(cell.col, cell.row).center() + Vec2{0, middle},
                        {random(-55, 55), random(-110, -30)}, random(0.22f, 0.5f), WHITE);
            break;
        case Happened::settled:
            if (Settings->fx_jelly) _wobbles.push_back({e.cells});
            break;
        case Happened::cleared: _show_clear(e); break;
        case Happened::combo: _notice(tr("%d× COMBO", e.n), Palette->NEON_YELLOW, e.n); break;
        case Happened::back_to_back: _notice(tr("BACK-TO-BACK ×%d", e.n), Palette->NEON_MAGENTA, e.n + 2); break;
        case Happened::all_clear:
            _notice(tr("ALL CLEAR"), WHITE, 9);
            if (Settings->fx_combo && lively()) _starburst = STARBURST_S;
            break;
        case Happened::level:
            if (!Settings->fx_level) break;
            _words.add(tr("LEVEL %d", e.n), Palette->NEON_CYAN);
            _level_flash = LEVEL_FLASH;
            break;
        case Happened::hit:
            _hit = HIT;
            _wobbles.clear();   // their blocks have moved
            break;
        default: break;
    }
}

void TwoPlayersHalf::_show_clear(const LocalVersus::Event& e) {
    _wobbles.clear();
    const std::string style = Settings->effects_enabled ? Cosmetics->clear_fx() : "default";
    if (e.n >= 2 && Settings->effects_enabled && Settings->fx_cascade) {
        _cascade = {{e.rows.rbegin(), e.rows.rend()}, e.field, e.garbage};
    } else if (style == "default") {
        _flash = FLASH;
        _burst(e.rows);
    } else {
        ClearFx fx{.fx = style, .dur = clear_seconds(style), .rows = e.rows};
        for (const int row : e.rows) {
            auto& colors = fx.colors.emplace_back();
            for (int col = 1; col <= W; ++col)
                colors[size_t(col - 1)] = Palette->block_color(e.field[size_t(Protocol::idx(col, row))]);
        }
        seed_fx_parts(fx, style, _grid, _particles);
        _clears.push_back(std::move(fx));
    }
}
void TwoPlayersHalf::_burst(const std::vector<int>& rows) {
    if (!Settings->effects_enabled) return;
    for (const int row : rows)
        for (int col = 1; col < W; col += 2)
            if (_particles.take(1))
                _particles.add(_grid.rect(col, row).center(), {random(-90, 90), random(-200, -60)}, random(0.4f, 0.9f),
                    WHITE.mix(_accent, 0.4f));
}

void TwoPlayersHalf::_notice(std::string text, Color color, int strength) {
    if (Settings->fx_combo) _words.add_streak(std::move(text), color, strength, _particles, _grid);
}

void TwoPlayersHalf::step(float seconds) {
    _particles.refill();
    _particles.step(seconds);
    for (float* timer : {&_flash, &_hit, &_level_flash, &_starburst}) fall(*timer, seconds);
    if (_cascade && (_cascade->t += seconds) >= float(_cascade->rows.size()) * CASCADE_STEP + CASCADE_REST)
        _cascade.reset();
    const auto pass = [seconds](auto& all, auto lasts) {
        std::erase_if(all, [&](auto& fx) { return (fx.t += seconds) >= lasts(fx); });
    };
    pass(_wobbles, [](const Wobble&) { return WOBBLE_S; });
    pass(_drops, [](const DropFx& fx) { return fx.dur; });
    _words.step(seconds);
    std::erase_if(_clears, [seconds](ClearFx& fx) {
        fx.step(seconds);
        return fx.t >= fx.dur;
    });
    redraw();
}

// ---- How they look

void TwoPlayersHalf::_draw_cascade(Canvas& c) const {
    const std::vector<int>& rows = _cascade->rows;
    const float steps = _cascade->t / CASCADE_STEP, rest = 1 - std::min(1.f, steps - std::floor(steps)),
                eased = 1 - rest * rest * rest;
    const CellPainter painter(&_cascade->garbage);
    for (int row = 1; row <= H; ++row) {
        float drop = 0;
        bool cleared = false;
        for (size_t i = 0; i < rows.size() && rows[i] >= row; ++i) {
            const float gone = steps - float(i);   // below 0: its turn has not come
            const Rect band = _grid.cells(1, row, W, 1);
            if (rows[i] > row) drop += gone >= 1 ? 1 : gone >= 0 ? eased : 0;
            else if (gone < 0) c.fill(band.grown(-1), WHITE.alpha(0.3f));
            else if (gone < 1) c.fill(band.grown(-gone * _grid.cell / 2), WHITE.alpha(0.9f * (1 - gone)));
            cleared |= rows[i] == row;
        }
        for (int col = 1; col <= W && !cleared; ++col)
            if (const int value = _cascade->field[size_t(Protocol::idx(col, row))])
                painter.block(c, _grid, col, row, value, 1, {0, drop * _grid.cell});
    }
}

void TwoPlayersHalf::_draw_wobbles(Canvas& c) const {
    const CellPainter painter;
    const float strength = Cosmetics->block_skin() == "rounded" ? 1.5f : 1;
    for (const Wobble& wobble : _wobbles) {
        const float part = wobble.t / WOBBLE_S, swing = strength * std::exp(-4 * part) * std::cos(2 * TAU * part);
        for (const FieldCell& cell : wobble.cells) {
            const Rect r = _grid.rect(cell.col, cell.row);
            const Transform before =
                c.set_transform({.scale = {1 + 0.4f * swing, 1 - 0.5f * swing}, .pivot = {r.center().x, r.bottom()}});
            painter.block(c, _grid, cell.col, cell.row, cell.v);
            c.set_transform(before);
        }
    }
}

void TwoPlayersHalf::_draw_events(Canvas& c) {
    const Rect field = _grid.field();
    for (DropFx& fx : _drops) draw_drop_fx(c, fx, _grid);
    if (_flash > 0) c.fill(field, WHITE.alpha(_flash));
    for (const ClearFx& fx : _clears) draw_clear_fx(c, fx, _grid);
    _particles.draw(c);
    draw_starburst(c, field, _starburst / STARBURST_S);
    if (_level_flash > 0) c.outline(field.grown(3), {0.6f, 1, 1, 0.5f * _level_flash / LEVEL_FLASH}, 4);
    if (_hit > 0) c.fill({field.x, field.bottom() - 5, field.w, 5}, {1, 0.3f, 0.3f, _hit});
    _words.draw(c, _grid);
}

// ---- The end

// The design of who has lost fills his field row by row like a snake; then a light runs through it, and it darkens.
void TwoPlayersHalf::_draw_end(Canvas& c) const {
    const float t = float(_match.over_s), glowing = t - REVEAL_S;
    const int shown = int(std::min(1.f, t / REVEAL_S) * CELLS);
    const CellPainter painter;
    for (int k = 0; k < shown; ++k) {
        const auto [col, row] = snake_cell(k);
        if (const int value = _me().board.field[size_t(Protocol::idx(col, row))])
            painter.block(c, _grid, col, row, value);
        if (glowing < 0 && k >= shown - EDGE)
            c.outline(_grid.rect(col, row).grown(-1), WHITE.alpha(0.2f + 0.45f * float(k - (shown - EDGE)) / EDGE), 2);
    }
    if (glowing < 0) return;
    for (int j = 0; j < HEAD && glowing <= GLOW_S; ++j) {
        const int k = int(glowing / GLOW_S * CELLS) - j;
        if (k < 0 || k >= CELLS) continue;
        const auto [col, row] = snake_cell(k);
        const float strength = 1 - float(j) / HEAD;
        const Rect r = _grid.rect(col, row).grown(-1);
        c.fill(r, WHITE.alpha(0.1f + 0.45f * strength * strength));
        c.outline(r, WHITE.alpha(0.3f + 0.6f * strength), 1 + 2 * strength);
    }
    c.fill(_grid.field(), {0, 0, 0, 0.6f * std::clamp((glowing - GLOW_S) / DARKEN_S, 0.f, 1.f)});
}

void TwoPlayersHalf::_draw_outcome(Canvas& c) const {
    const Rect field = _grid.field();
    const bool won = _match.winner == _player;
    const std::string words = tr(won ? "YOU WIN" : "YOU LOSE");
    const Font font = I18n->display_font();
    const float wanted = std::clamp(std::floor(0.15f * field.w), 18.f, 56.f),
                size = wanted * std::min(1.f, 0.9f * field.w / font.width(words, wanted)),
                width = font.width(words, size) + 32;
    c.box({field.center().x - width / 2, field.center().y - 0.75f * size, width, 1.5f * size},
        {.fill = {0.02f, 0.01f, 0.05f, 0.72f}, .radius = 6});
    c.text({field.center().x, field.center().y + 0.36f * size}, words,
        {.size = size,
            .color = won ? _accent : Color{1, 0.28f, 0.32f},
            .font = font,
            .outline = 2,
            .outline_color = {0, 0, 0, 0.9f}},
        Align::center);
}
