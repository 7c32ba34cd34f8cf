// Moving backdrops inside a well, behind its blocks. They keep nothing: each frame follows from the time and the music.
#pragma once
#include "platform/drawing/canvas.h"

class WellBackdrop {
public:
    static constexpr float ALPHA = 0.32f;   // of every backdrop

    static bool known(std::string_view style);     // there is something to draw
    static std::string_view style_of(int index);   // as it travels; "none" outside the catalogue
    // Cell: width of the well's cells. Lite: fewer parts, for small wells.
    static void draw(
        Canvas&, Rect, std::string_view style, double seconds, float cell, bool lite = false, float alpha = 1);
};
