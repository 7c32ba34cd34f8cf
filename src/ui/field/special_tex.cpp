#include "ui/field/special_tex.h"
#include "core/palette.h"
#include "game/special_codes.h"
#include "ui/field/special_icons.h"
#include <algorithm>
#include <map>

namespace {
// Sizes of a tile, of its sign and of its frame's line; other tiles are scaled from these
constexpr float SIDE = 48, SIGN = 40, LINE = 3;
constexpr Color PLATE{0.06f, 0.03f, 0.12f};

Pixels paint_tile(int code, int px) {
    const Color color = Palette->block_color(code),
                frame = code == Special::BOMB ? Color{1, 0.1f, 0.1f} : color.lighter(0.4f);
    // Frames lie a little inside the cell; only the bomb's frame reaches the cell's edge
    const float unit = float(px) / SIDE, line = code == Special::BOMB ? 0 : unit;
    const int side = int(std::lround(SIGN * unit)), corner = (px - side) / 2;
    const Pixels sign = SpecialIcons::icon(code, side, color.lighter(0.45f));
    Pixels out(px, px);
    for (int y = 0; y < px; ++y)
        for (int x = 0; x < px; ++x) {
            const float edge = float(std::min({x, y, px - 1 - x, px - 1 - y}));
            const auto covered = [edge](float from, float to) {
                return std::clamp(std::min(edge + 1, to) - std::max(edge, from), 0.f, 1.f);
            };
            const float framed = covered(line, line + LINE * unit);
            Color mixed = PLATE;
            if (const int left = x - corner, top = y - corner; left >= 0 && top >= 0 && left < side && top < side)
                mixed = mixed.mix(sign.at(left, top), sign.at(left, top).a);
            out.set(x, y, mixed.mix(frame, framed).alpha(std::max(framed, covered(unit, SIDE * unit))));
        }
    return out;
}
}   // namespace

Picture SpecialTex::tile(int code, int px) {
    static constexpr size_t MOST = 400;   // each new size of the window adds some
    static std::map<std::pair<int, int>, Picture> tiles;
    static std::string theme;
    if (!Special::is_block(code) || px < 1) return {};
    if (theme != Palette->current_theme || tiles.size() > MOST) {
        theme = Palette->current_theme;
        tiles.clear();
    }
    const auto [found, added] = tiles.try_emplace({code, px});
    if (added) found->second = Picture(paint_tile(code, px));
    return found->second;
}
void SpecialTex::draw(Canvas& canvas, Rect cell, int code, float alpha) {
    canvas.picture(
        tile(code, std::clamp(int(std::lround(cell.w * canvas.density())), 6, 128)), cell, Color().alpha(alpha));
}
