// Profile banners: pictures that fill a rectangle, cut off equally on both sides.
#pragma once
#include "platform/controls/controls.h"

struct BannerArt {
    static void draw_cover(Canvas&, const Picture&, Rect, Color tint = {});
    // The banner is shaded on the left, for words. Null: there is no such banner
    static PictureBox* add_to(Control& card, std::string_view id);
};
