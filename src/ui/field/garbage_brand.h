// How garbage cells look: in the style that their sender picked, or like the fire of the campaign's enemies. Each tile
// is painted once for its style, size and variant (garbage_tiles.cpp), then drawn as a picture. A few styles have a
// moving overlay.
#pragma once
#include "core/garbage_brand_ids.h"
#include "platform/drawing/canvas.h"

class GarbageBrand {
public:
    static constexpr int VARIANTS = 4;   // variants of each tile, chosen by the cell's index
    static constexpr Color HAZARD_YELLOW{0.9608f, 0.7686f, 0}, MAGMA{1, 0.4157f, 0.102f},
        RUST{0.6902f, 0.3216f, 0.1216f};
    static constexpr Color FROST{0.749f, 0.9098f, 1}, VIOLET{0.7059f, 0.4196f, 1}, NEON_PINK{1, 0.1294f, 0.6196f},
        NEON_CYAN{0.1804f, 0.949f, 1};

    // The style for a cell's value in the garbage layer; empty: an ordinary block
    static std::string_view style_of(int garbage) { return garbage_style_of(garbage); }
    static bool animated(std::string_view style);   // the style has an overlay, which is drawn in every frame

    // seed: the cell's index in the field; seconds: time of the monotonic clock
    static void draw_cell(Canvas&, Rect, std::string_view style, float alpha = 1, int seed = 0);
    static void overlay(Canvas&, Rect, std::string_view style, double seconds, int seed = 0, float alpha = 1);

    // px: the tile's side in pixels. Empty for an unknown style
    static Picture tile(std::string_view style, int px, int seed = 0);
    static int cached_tiles();               // never more than MOST_TILES
    static constexpr int MOST_TILES = 320;   // eight sizes in all styles
};
