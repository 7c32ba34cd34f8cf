// Profile banners: pictures that cover what they are given, their overflow cut off on both sides alike.
#pragma once
#include "platform/controls/controls.h"

struct BannerArt {
    static void draw_cover(Canvas&, const Picture&, Rect, Color tint = {});
    // Words stand on its left; null: no such banner
    static PictureBox* add_to(Control& card, std::string_view id);
};
