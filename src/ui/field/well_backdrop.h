// Moving backdrops inside a well, behind its blocks. They have no state: a picture depends only on the time and the
// music.
#pragma once
#include "platform/drawing/canvas.h"

class WellBackdrop {
public:
    static constexpr float ALPHA = 0.32f;   // usual opacity of a backdrop

    static bool known(std::string_view style);     // whether such a backdrop exists
    static std::string_view style_of(int index);   // by the number that players send; "none" for unknown ones
    // cell: width of the well's cells; lite: fewer parts, for small wells
    static void draw(
        Canvas&, Rect, std::string_view style, double seconds, float cell, bool lite = false, float alpha = 1);
};
