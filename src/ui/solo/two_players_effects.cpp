#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "ui/field/special_icons.h"
#include "ui/kit/fx_shapes.h"
#include "ui/solo/two_players_half.h"

namespace {
constexpr int W = FieldGrid::W;
constexpr float DIMMED = 0.45f;   // opacity of buttons that can do nothing now
constexpr float WOBBLE_S = 0.42f, DROP_S = 0.3f, FLASH = 0.2f, HIT = 0.6f, LEVEL_FLASH = 0.6f, STARBURST_S = 0.7f;
constexpr Color WHITE{1, 1, 1}, RED{1, 0.45f, 0.45f};

float random(float low, float high) { return fx_random.real(low, high); }
void fall(float& timer, float seconds) { timer = std::max(0.f, timer - seconds); }

}

// ---- What events start

void TwoPlayersHalf::show(const LocalVersus::Event& e) {
    using Happened = LocalVersus::Event;
    const float middle = 0.5f * _grid.cell;
    switch (e.kind) {
        case Happened::dropped:
            if (!effects().effects_enabled) break;
            if (effects().fx_hard_drop && e.n > 0)
                _drops.push_back({.style = Cosmetics->drop_style(), .dur = DROP_S, .cells = e.cells, .distance = e.n});
            for (const FieldCell& cell : e.cells)
                if (_particles.take(1))
                    _particles.add(_grid.rect(cell.col, cell.row).center() + Vec2{0, middle},
                        {random(-55, 55), random(-110, -30)}, random(0.22f, 0.5f), WHITE);
            break;
        case Happened::settled:
            if (effects().fx_jelly) _wobbles.push_back({.cells = e.cells, .dur = WOBBLE_S});
            break;
        case Happened::cleared: _show_clear(e); break;
        case Happened::combo: _notice(tr("%d× COMBO", e.n), Palette->NEON_YELLOW, e.n); break;
        case Happened::back_to_back: _notice(tr("BACK-TO-BACK ×%d", e.n), Palette->NEON_MAGENTA, e.n + 2); break;
        case Happened::all_clear:
            _notice(tr("ALL CLEAR"), WHITE, 9);
            if (effects().fx_combo && effects().lively()) _starburst = STARBURST_S;
            break;
        case Happened::level:
            if (!effects().fx_level) break;
            _words.add(tr("LEVEL %d", e.n), Palette->NEON_CYAN);
            _level_flash = LEVEL_FLASH;
            break;
        case Happened::sent_special:
            _words.add(tr(SpecialIcons::short_name(e.n)), Palette->block_color(e.n).lighter(0.3f));
            break;
        case Happened::hit:
            if (e.n > 0) _words.add("+" + upper(tr(e.n == 1 ? "%d line" : "%d lines", e.n)), RED);
            _hit = HIT;
            _wobbles.clear();   // the wobbling blocks have moved
            break;
        default: break;
    }
}

void TwoPlayersHalf::_show_clear(const LocalVersus::Event& e) {
    _wobbles.clear();
    const std::string style = effects().effects_enabled ? Cosmetics->clear_fx() : "default";
    if (e.n >= 2 && effects().effects_enabled && effects().fx_cascade) {
        _cascade = {{e.rows.rbegin(), e.rows.rend()}, e.field, e.garbage};
    } else if (style == "default") {
        _flash = FLASH;
        _burst(e.rows);
    } else {
        _clears.push_back(clear_fx(style, e.rows, e.field, _grid, _particles));
    }
}
void TwoPlayersHalf::_burst(const std::vector<int>& rows) {
    if (!effects().effects_enabled) return;
    for (const int row : rows)
        for (int col = 1; col < W; col += 2)
            if (_particles.take(1))
                _particles.add(_grid.rect(col, row).center(), {random(-90, 90), random(-200, -60)}, random(0.4f, 0.9f),
                    WHITE.mix(_accent, 0.4f));
}

void TwoPlayersHalf::_notice(std::string text, Color color, int strength) {
    if (effects().fx_combo) _words.add_streak(std::move(text), color, strength, _particles, _grid);
}

void TwoPlayersHalf::step(float seconds) {
    const bool armed = !_me().board.inventory.empty();
    for (size_t i = 1; i < _buttons.size(); ++i) {   // all but HOLD are for specials
        _buttons[i]->set_disabled(!armed);
        _buttons[i]->set_tint(Color().alpha(armed ? 1 : DIMMED));
    }
    _particles.refill();
    _particles.step(seconds);
    for (float* timer : {&_flash, &_hit, &_level_flash, &_starburst}) fall(*timer, seconds);
    if (_cascade && (_cascade->t += seconds) >= _cascade->dur) _cascade.reset();
    const auto is_over = [seconds](auto& fx) { return (fx.t += seconds) >= fx.dur; };
    std::erase_if(_wobbles, is_over);
    std::erase_if(_drops, is_over);
    _words.step(seconds);
    std::erase_if(_clears, [seconds](ClearFx& fx) {
        fx.step(seconds);
        return fx.t >= fx.dur;
    });
    redraw();
}

// ---- How they look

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
