#include "ui/field/special_tex.h"
#include "core/palette.h"
#include "ui/field/special_icons.h"
#include <algorithm>

namespace {
constexpr int FIRST = 6, COUNT = 16, BOMB = 14;
constexpr float SIDE = 48;                         // of a tile as it is described here
constexpr size_t MOST_SIZES = 12;                  // resizing the window brings new ones

void paint_tile(Canvas& canvas, Vec2 corner, int code) {
    const Rect r{corner + Vec2{1, 1}, {SIDE - 2, SIDE - 2}};
    const Color color = Palette->block_color(code);
    canvas.fill(r, {0.06f, 0.03f, 0.12f});
    SpecialIcons::draw_icon(canvas, r.grown(-3), code, color.lighter(0.45f));
    if (code == BOMB) canvas.outline(r.grown(-0.5f), {1, 0.1f, 0.1f}, 3);   // the only one that fills its cell
    else canvas.outline(r.grown(-1.5f), color.lighter(0.4f), 3);
}

// One sheet with all tiles for each size in use.
struct Sheet { int px; Picture tiles; };
Picture sheet(int px) {
    static std::vector<Sheet> sheets;              // the newest last
    static std::string theme;
    if (theme != Palette->current_theme) {
        theme = Palette->current_theme;
        sheets.clear();
    }
    for (const Sheet& known : sheets)
        if (known.px == px) return known.tiles;
    Target target(float(px) / SIDE);
    target.paint({SIDE * COUNT, SIDE}, [](Canvas& canvas) {
        for (int i = 0; i < COUNT; ++i) paint_tile(canvas, {SIDE * float(i), 0}, FIRST + i);
    });
    if (sheets.size() == MOST_SIZES) sheets.erase(sheets.begin());
    sheets.push_back({px, Picture(target.pixels())});   // as plain pixels it shares the texture of all small pictures
    return sheets.back().tiles;
}
}   // namespace

Picture SpecialTex::tile(int code, int px) {
    if (code < FIRST || code >= FIRST + COUNT || px < 1) return {};
    return sheet(px).part({float((code - FIRST) * px), 0, float(px), float(px)});
}
void SpecialTex::draw(Canvas& canvas, Rect cell, int code, float alpha) {
    canvas.picture(tile(code, std::clamp(int(std::lround(cell.w * canvas.density())), 6, 128)), cell, Color().alpha(alpha));
}
