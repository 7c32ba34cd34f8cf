#include "ui/field/cell_painter.h"
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/palette.h"
#include "game/special_codes.h"
#include "ui/field/block_art.h"
#include "ui/field/garbage_brand.h"
#include "ui/field/special_icons.h"
#include "ui/kit/fx_shapes.h"

static constexpr int COLORS = 5;
static constexpr Color PLATE{0.06f, 0.03f, 0.12f}, MONO_GARBAGE_DEFAULT{0.4f, 0.47f, 0.66f};

Rect extent(const Cells& cells) {
    if (cells.empty()) return {};
    const auto [left, right] =
        std::minmax_element(cells.begin(), cells.end(), [](const Cell& a, const Cell& b) { return a.x < b.x; });
    const auto [top, bottom] =
        std::minmax_element(cells.begin(), cells.end(), [](const Cell& a, const Cell& b) { return a.y < b.y; });
    return {float(left->x), float(top->y), float(right->x + 1 - left->x), float(bottom->y + 1 - top->y)};
}

static Color glow(Color c, float part, float alpha) { return c.alpha(part * alpha); }

BlockLook BlockLook::now() {
    return {.theme = Palette->current_theme,
        .skin = Cosmetics->block_skin(),
        .bevel = Palette->block_style == "bevel",
        .cosmic = Palette->block_style == "cosmic",
        .sheet = bool(Palette->block_sheet),
        .mono = effects().mono_garbage,
        .lite = effects().field_lite,
        .piece_glow = effects().fx_piece_glow,
        .special_glow = effects().special_glow,
        .mono_color = from_hex(effects().mono_garbage_color, MONO_GARBAGE_DEFAULT)};
}

CellPainter::CellPainter(const Field* garbage, BlockLook shown)
    : look(std::move(shown)), _garbage(garbage), _pulse(look.special_glow ? 0.5f + 0.5f * swing(0.006) : 0) {}

void CellPainter::block(
    Canvas& c, const FieldGrid& grid, int col, int row, int value, float alpha, Vec2 moved, bool active) const {
    if (row >= 1) face(c, grid.rect(col, row).grown(-1).moved(grid.snap(moved)), col, row, value, alpha, active);
}

void CellPainter::face(Canvas& c, Rect r, int col, int row, int value, float alpha, bool active) const {
    if (value == Protocol::CONCRETE) return concrete(c, r, alpha);
    const bool special = value > COLORS, on_field = col >= 1 && row >= 1 && col <= FieldGrid::W && row <= FieldGrid::H;
    const int index = on_field ? Protocol::idx(col, row) : -1;
    if (const std::string_view style = garbage_style(index, value); !style.empty())
        return GarbageBrand::draw_cell(c, r, style, alpha, index);
    if (value >= Special::FIRST_OF_TWO_OH && value <= Special::MUTATION && !(look.bevel && look.sheet))
        return _special(c, r, value, Palette->block_color(value), alpha, true);

    const bool mono = is_mono(index, value);
    Color base = mono ? look.mono_color : Palette->block_color(value);
    base.a *= alpha;
    if (!special && look.skin != "default")
        return draw_skin_cell(c, r, base, alpha, look.skin, col, row, mono ? 0 : value);
    if (look.bevel) {
        if (special && !look.sheet) return _special(c, r, value, base, alpha, false);
        if (mono) return mono_bevel(c, r, base, alpha);
        return draw_classic_cell(c, r, value, false, alpha);
    }
    if (special) return _special(c, r, value, base, alpha, true);
    if (look.cosmic) return draw_cosmic_cell(c, r, base, alpha, col, row, !look.lite);

    if (!look.lite && !(active && !look.piece_glow)) c.fill(r.grown(2), glow(base, 0.18f, alpha));
    plain(c, r, base);
}

void CellPainter::plain(Canvas& c, Rect r, Color color) const {
    if (_tile) return c.picture(_tile, r, color);
    c.fill(r, color.darker(0.35f));
    c.fill({r.x, r.y, r.w, r.h / 2}, color.lighter(0.12f));
    c.outline(r, color.lighter(0.5f), 1.5f);
}

void CellPainter::_special(Canvas& c, Rect r, int value, Color color, float alpha, bool halo) const {
    color.a = alpha;
    if (halo) c.fill(r.grown(2), glow(color, 0.18f + 0.22f * _pulse, alpha));
    c.fill(r, PLATE.alpha(alpha));
    SpecialIcons::draw_icon(c, r.grown(-1), value, color.lighter(0.4f + 0.45f * _pulse));
    if (value == Special::BOMB) c.outline(r.grown(1), {1, 0.1f, 0.1f, alpha}, 3 + 2 * _pulse);
    else c.outline(r, color.lighter(0.4f + 0.4f * _pulse), 2 + 2 * _pulse);
}

std::string_view CellPainter::garbage_style(int index, int value) const {
    return _garbage && index >= 0 && value >= 1 && value <= COLORS ? GarbageBrand::style_of((*_garbage)[size_t(index)])
                                                                   : std::string_view();
}
bool CellPainter::is_mono(int index, int value) const {
    return look.mono && _garbage && index >= 0 && value >= 1 && value <= COLORS && (*_garbage)[size_t(index)] == 1;
}

void CellPainter::concrete(Canvas& c, Rect r, float alpha, float line) {
    c.fill(r, {0.42f, 0.45f, 0.5f, alpha});
    c.fill({r.x, r.y, r.w, 0.45f * r.h}, {0.62f, 0.66f, 0.72f, 0.7f * alpha});
    c.outline(r, {0.24f, 0.26f, 0.3f, alpha}, line);
    if (line >= 2)
        c.line({r.x + 0.2f * r.w, r.y + 0.8f * r.h}, {r.x + 0.8f * r.w, r.y + 0.2f * r.h},
            {0.75f, 0.78f, 0.82f, 0.5f * alpha}, 1.5f);
}

void CellPainter::mono_bevel(Canvas& c, Rect r, Color base, float alpha) {
    const float across = std::max(1.f, 0.22f * r.w), down = std::max(1.f, 0.22f * r.h);
    const Color light{base.r + 0.16f, base.g + 0.16f, base.b + 0.16f, alpha},
        dark{0.55f * base.r, 0.55f * base.g, 0.6f * base.b, alpha};
    c.fill(r, base.alpha(alpha));
    c.fill({r.x, r.y, r.w, down}, light);
    c.fill({r.x, r.y, across, r.h}, light);
    c.fill({r.x, r.bottom() - down, r.w, down}, dark);
    c.fill({r.right() - across, r.y, across, r.h}, dark);
}

Picture CellPainter::tile() { return load_picture("assets/images/block_tile.jpg"); }
