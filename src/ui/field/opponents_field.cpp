#include "ui/field/opponents_field.h"
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "ui/field/block_art.h"
#include "ui/field/garbage_brand.h"
#include "ui/field/opponents_layout.h"
#include "ui/field/round_panel.h"
#include "ui/field/special_icons.h"
#include "ui/field/special_tex.h"
#include "ui/field/well_backdrop.h"
#include "ui/kit/field_frame.h"
#include "ui/kit/fx_shapes.h"

Counter opp_draw("opp_draw"), opp_fields("opp_fields"), opp_repainted("opp_repainted");

static constexpr int COLORS = 5;
static constexpr Color BOSS_RED{1, 0.22f, 0.3f};

// ---- Content ----

void OpponentField::show(const Content& content) {
    if (content == _content) return;
    _content = content;
    redraw();
}
void OpponentField::set_hit(float part) {
    if (std::exchange(_hit, part) != part) redraw();
}
void OpponentField::set_boss_lit(float part) {
    if (std::exchange(_boss_lit, part) != part) redraw();
}
bool OpponentField::animated() const { return WellBackdrop::known(WellBackdrop::style_of(_content.well)); }

// ---- Drawing ----

void OpponentField::draw(Canvas& c) {
    if (_content.cell <= 0) return;
    const Timed timed(opp_draw);
    opp_repainted.add();
    const Rect field({}, size());
    _draw_ground(c, field);
    _draw_frame(c, field);
    _draw_cells(c);
    if (const auto balls = Replay->ball_state.find(_content.slot); balls != Replay->ball_state.end())
        _draw_balls(c, balls->second);
    if (_hit > 0) _draw_hit(c, field);
}

void OpponentField::_draw_ground(Canvas& c, Rect field) const {
    if (_content.band.x > 0) c.fill(field.grown(0.02f * std::max(field.w, field.h)), well_color());
    else c.box(field.grown(FieldPlace::LINE_GAP), {.fill = well_color().alpha(0.85f), .radius = _radius()});
    if (const Picture picture = Palette->field_bg.empty() ? Picture() : load_picture(Palette->field_bg)) {
        c.fill(field, {0, 0, 0});
        c.picture(picture, field);
    }
    if (animated())
        WellBackdrop::draw(
            c, field, WellBackdrop::style_of(_content.well), double(now_ms()) / 1000, _content.cell, true);
    if (!_content.boss) return;
    if (const Picture tower = load_picture("assets/raid/overseer_tower.png")) {
        const Vec2 all = tower.size();
        const float width = std::min(all.x, all.y * field.w / std::max(1.f, field.h));
        c.picture(tower.part({(all.x - width) / 2, 0, width, all.y}), field, Color().alpha(0.2f + 0.22f * _boss_lit));
    }
}

// Themes of old games have no soft edges
float OpponentField::_radius() const { return Palette->block_style == "bevel" ? 0 : 4; }

void OpponentField::_draw_frame(Canvas& c, Rect field) const {
    const Color accent = Palette->player_accent(_content.slot);
    if (const Vec2 band = _content.band; band.x > 0) {
        FieldFrame{
            .id = _content.frame, .field = field, .band = band, .seat = _content.slot, .color = accent, .still = true}
            .draw(c);
    } else
        c.box(field.grown(FieldPlace::LINE_GAP), {.edge = accent.alpha(0.8f),
                                                     .glow = accent.alpha(0.22f),
                                                     .radius = _radius(),
                                                     .border = 1.5f,
                                                     .glow_size = _radius() * 2});
    if (!_content.boss) return;
    c.outline(field.grown(2), BOSS_RED.alpha(0.9f), 3);
    c.outline(field.grown(5), BOSS_RED.alpha(0.35f), 2);
}

void OpponentField::_draw_cells(Canvas& c) const {
    const FieldGrid grid{{}, _content.cell, c.density()};
    const CellPainter painter(&_content.garbage, _content.look);
    const Picture tile = CellPainter::tile();
    const bool classic = _content.look.bevel && !_content.plain, sheet = bool(Palette->sblock_sheet);
    const float gap = 1 / c.density();   // one pixel, on the same side of all cells
    const auto px = [&](Rect r) {
        return std::clamp(
            int(std::lround((_content.cell == _content.rest_cell ? r.w : _content.rest_cell) * c.density())), 6, 128);
    };
    for (int i = 0; i < FieldGrid::W * FieldGrid::H; ++i) {
        const int value = _content.field[size_t(i)];
        if (!value) continue;
        Rect r = grid.rect(i % FieldGrid::W + 1, i / FieldGrid::W + 1);
        r.w -= gap, r.h -= gap;
        if (const std::string_view style = painter.garbage_style(i, value); !style.empty())
            c.picture(GarbageBrand::tile(style, px(r), i), r);
        else if (painter.is_mono(i, value)) CellPainter::mono_bevel(c, r, _content.look.mono_color);
        else if (value == Protocol::CONCRETE) CellPainter::concrete(c, r, 1, 1);
        else if (classic && (value <= COLORS || sheet)) draw_classic_cell(c, r, value, true);
        else if (value > COLORS) c.picture(SpecialTex::tile(value, px(r)), r);
        else if (tile) c.picture(tile, r, Palette->block_color(value));
        else c.fill(r, Palette->block_color(value).darker(0.25f));
    }
}

void OpponentField::_draw_balls(Canvas& c, const ReplayDeck::SeatBalls& now) const {
    const float s = _content.cell;
    const FieldGrid grid{{}, s, c.density()};
    for (const auto& [col, row] : now.pcells) {
        const Rect r = grid.rect(col + 1, row + 1).grown(-1);
        c.fill(r, Palette->block_color(now.ptype).alpha(0.92f));
        c.outline(r, {1, 1, 1, 0.35f});
    }
    for (const Vec2 bullet : now.bullets) {
        const Vec2 at = bullet * s;
        c.line(at - Vec2{0, 0.42f * s}, at, {1, 0.85f, 0.27f, 0.35f}, std::max(2.f, 0.2f * s));
        c.line(at - Vec2{0, 0.34f * s}, at, {1, 0.95f, 0.65f, 0.95f}, std::max(1.f, 0.1f * s));
    }
    for (const Capsule& capsule : now.caps)
        SpecialIcons::draw_capsule(c, Vec2{capsule.x, capsule.y} * s, s, capsule.code);
    const float radius = std::max(1.6f, Orbit::BALL_R * s);
    for (const Vec2 ball : now.balls) {
        c.disc(ball * s, 2.4f * radius, Palette->NEON_CYAN.alpha(0.16f));
        c.disc(ball * s, 1.5f * radius, Palette->NEON_CYAN.alpha(0.3f));
        c.disc(ball * s, radius, {1, 1, 1, 0.92f});
    }
}

void OpponentField::_draw_hit(Canvas& c, Rect field) const {
    c.fill(field, {1, 0.4f, 0.3f, 0.35f * _hit});
    ring(c, field.center(), (1 - _hit) * field.w * 0.7f, {1, 0.6f, 0.4f, 0.8f * _hit}, std::max(2.f, 5 * _hit));
}
