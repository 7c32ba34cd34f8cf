#include "game/zodiac_trial.h"
#include "game/game.h"
#include "game/special_codes.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr int W = GameRules::W, H = GameRules::H;
constexpr int FALL_MS = 850;   // time for a row, unless a god changes it
constexpr int REIGN_MS = 30'000, FIRST_RAGE_MS = 17'000, RAGE_MS = 24'000;
constexpr int DARK_MS = 5000, ARROW_MS = 1000;
constexpr float FULL_ENOUGH = 0.6f;   // how full the demanded rows have to be

size_t cell(int col, int row) { return size_t(row * W + col); }   // both from 0

void field_changed(GameRules& g) {
    g.resolve_overlap();
    if (!g.in_game) return;
    g.our_field_changed.emit();
    g.assist.board_changed();
    g.send_field(true);
}

// A random cell that fits, from row `top` down to the floor; -1 if there is none.
template <class F> int pick_cell(GameRules& g, int top, F fits) {
    std::vector<int> all;
    for (size_t at = cell(0, top); at < g.field.size(); ++at)
        if (fits(g.field[at])) all.push_back(int(at));
    return all.empty() ? -1 : all[uint32_t(g.rng->randi()) % all.size()];
}

}

// One row a god. `fall`: how long a piece takes for a row by now; 0: as long as before.
struct ZodiacTrial::Rule {
    int first_fall_ms, every_ms;
    void (ZodiacTrial::*strike)(GameRules&, int64_t passed);
    int (*fall)(const GameRules&, int64_t passed);
};
const ZodiacTrial::Rule ZodiacTrial::RULES[] = {
    {FALL_MS, 0, nullptr, [](const GameRules&, int64_t passed) { return passed % 15'000 >= 12'000 ? 70 : FALL_MS; }},
    {250, 5000, &ZodiacTrial::_push_row, [](const GameRules&, int64_t) { return 250; }},
    {FALL_MS, 5500, &ZodiacTrial::_pull_aside, nullptr},
    {190, 11'000, &ZodiacTrial::_mirror, nullptr},
    {100, 12'000, &ZodiacTrial::_close_eyes, nullptr},
    {FALL_MS, 12'000, &ZodiacTrial::_tidy, nullptr},
    {FALL_MS, 1800, &ZodiacTrial::_weigh, nullptr},
    {250, 3600, &ZodiacTrial::_push_row, nullptr},
    {130, 8000, &ZodiacTrial::_aim, nullptr},
    {FALL_MS, 2400, &ZodiacTrial::_nibble,
        [](const GameRules& g, int64_t) { return std::clamp(850 - 55 * g.field_height(), 90, 850); }},
    {95, 900, &ZodiacTrial::_push_piece, [](const GameRules&, int64_t) { return 95; }},
    {FALL_MS, 0, nullptr, [](const GameRules&, int64_t passed) { return passed / 18'000 % 2 == 0 ? 85 : 950; }},
};

ZodiacTrial::ZodiacTrial(int stage)
    : _stage(std::clamp(stage, 0, Zodiac::PANTHEON)), _cfg(Zodiac::stage(_stage)), _god(_is_pantheon() ? -1 : _stage) {}

void ZodiacTrial::begin(GameRules& g) {
    _began = _strikes_at = g.clock_ms();
    _rages_at = _began + FIRST_RAGE_MS;
    g.lines_per_level = 9999;
    g.level = 1;
    if (_is_pantheon()) _next_god(g, _began);
    else g.grav_interval_ms = RULES[_god].first_fall_ms;
}

void ZodiacTrial::_next_god(GameRules& g, int64_t now) {
    const int next = g.rng->randi_range(0, Zodiac::GODS - 1);
    _god = next == _god ? (next + 1) % Zodiac::GODS : next;
    _next_god_at = now + REIGN_MS;
    _strikes_at = now;
    _arrow_at = 0;
    g.grav_interval_ms = FALL_MS;
    g.trial.god_changed.emit(_god);
}

void ZodiacTrial::tick(GameRules& g, int64_t now) {
    if (_won || !g.playing || g.dead) return;
    if (now >= _rages_at) {
        _rages_at = now + RAGE_MS + 400 * _stage;
        g.trial.angry.emit();
    }
    if (_is_pantheon()) {   // before the god strikes, since his row may end the run
        if (const int seconds = int((now - _began) / 1000); seconds != g.score) g.score_changed.emit(g.score = seconds);
        if (now >= _next_god_at) _next_god(g, now);
    }
    _reign(g, now);
    if (!g.playing || g.dead) return;
    if (_is_pantheon()) return _report(g, -1);
    const float progress = _progress(g, now);
    if (_cfg.win.type != "lines" && progress >= 1) _win(g, now);
    _report(g, progress);
}

void ZodiacTrial::on_clear(GameRules& g, int, const std::vector<int>&) {
    if (!_won && _cfg.win.type == "lines" && g.total_lines >= _cfg.win.target) _win(g, g.clock_ms());
}

void ZodiacTrial::_reign(GameRules& g, int64_t now) {
    const Rule& rule = RULES[_god];
    const int64_t passed = now - _began;
    if (_arrow_at && now >= _arrow_at) _land_arrow(g);
    if (rule.strike && now >= _strikes_at && !g.dead) {
        _strikes_at = now + rule.every_ms;   // before the strike, which may set another time
        (this->*rule.strike)(g, passed);
    }
    if (rule.fall) g.grav_interval_ms = rule.fall(g, passed);
}

// ---- The goal

float ZodiacTrial::_progress(const GameRules& g, int64_t now) const {
    const float target = float(_cfg.win.target);
    if (_cfg.win.type == "survive") return float(double(now - _began) / 1000 / target);
    if (_cfg.win.type == "lines") return float(g.total_lines) / target;
    return std::min(float(g.field_height()) / target, g.fill_ratio_bottom(_cfg.win.target) / FULL_ENOUGH);
}
void ZodiacTrial::_report(GameRules& g, float progress) {
    progress = std::min(progress, 1.f);
    if (std::abs(progress - _told) >= 0.004f) g.trial.progressed.emit(_told = progress);
}
void ZodiacTrial::_win(GameRules& g, int64_t now) {
    _won = true;
    g.score = int((now - _began) / 1000);
    g.score_changed.emit(g.score);
    g.end_game(true);
}

// ---- What gods do

void ZodiacTrial::_push_row(GameRules& g, int64_t) { g.add_lines(1, false); }

void ZodiacTrial::_pull_aside(GameRules& g, int64_t passed) {
    const bool right = passed / RULES[2].every_ms % 2 == 0;
    for (Field* layer : {&g.field, &g.garbage})
        for (auto row = layer->begin(); row != layer->end(); row += W) {
            if (right) std::copy_backward(row, row + W - 1, row + W);
            else std::copy(row + 1, row + W, row);
            row[right ? 0 : W - 1] = 0;
        }
    field_changed(g);
}

void ZodiacTrial::_mirror(GameRules& g, int64_t) {
    for (Field* layer : {&g.field, &g.garbage})
        for (auto row = layer->begin(); row != layer->end(); row += W) std::reverse(row, row + W);
    field_changed(g);
}

void ZodiacTrial::_close_eyes(GameRules& g, int64_t) {
    g.lasting.darken(DARK_MS);
    g.special_event.emit(Special::BLACKOUT, true);
}

void ZodiacTrial::_tidy(GameRules& g, int64_t) {
    const int gap = pick_cell(g, H - g.field_height(), [](int value) { return value == 0; });
    if (gap < 0) return;
    g.field[size_t(gap)] = uint8_t(g.rng->randi_range(1, 5));
    field_changed(g);
}

void ZodiacTrial::_weigh(GameRules& g, int64_t) {
    Field halves[2] = {g.field, g.field};
    for (int row = 0; row < H; ++row)
        for (int col = 0; col < W; ++col) halves[col < W / 2][cell(col, row)] = 0;
    const int apart = std::abs(GameRules::stack_height(halves[0]) - GameRules::stack_height(halves[1]));
    if (apart < 3) return;
    g.add_lines(apart >= 6 ? 2 : 1, false);
    g.special_event.emit(Special::ADD_LINE, true);
}

void ZodiacTrial::_aim(GameRules& g, int64_t) {
    _arrow_col = g.rng->randi_range(1, W);
    _arrow_at = g.clock_ms() + ARROW_MS;
    g.trial.column_marked.emit(_arrow_col, ARROW_MS);
}
void ZodiacTrial::_land_arrow(GameRules& g) {
    _arrow_at = 0;
    for (int row = 0; row < H; ++row) g.field[cell(_arrow_col - 1, row)] = g.garbage[cell(_arrow_col - 1, row)] = 0;
    field_changed(g);
    g.add_lines(1, false);
    g.special_event.emit(Special::BOMB, true);
}

void ZodiacTrial::_nibble(GameRules& g, int64_t) {
    _strikes_at = g.clock_ms() + g.rng->randi_range(1900, 2900);
    const int top = H - g.field_height() + 1;   // as players count rows; its lower half
    const int block = pick_cell(g, std::max(top, (top + H) / 2) - 1, [](int value) { return value != 0; });
    if (block < 0) return;
    g.field[size_t(block)] = g.garbage[size_t(block)] = 0;
    field_changed(g);
}

void ZodiacTrial::_push_piece(GameRules& g, int64_t passed) {
    if (g.active.type) g.move(passed / RULES[10].every_ms % 2 == 0 ? 1 : -1);
}
