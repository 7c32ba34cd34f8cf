// Where the parts of a round lie: plain arithmetic, in units. Wide windows show the panels between the wells, tall ones
// above them, whichever makes the wells larger. Tops and bottoms of everything are on one line, and all of it is in the middle.
#pragma once
#include "base/geometry.h"

struct RoundLayout {
    RoundLayout(Vec2 size, int opponents, float frame_k = 0);   // frame_k: width of a frame around the fields, in their widths

    bool tall = false;                             // the panels lie above the wells
    Rect well, opponents;                          // as BoardView and Opponents want them, with room for their titles
    Rect numbers, attacks;                         // the two panels

    static float scale_for(Vec2 pixels);           // of the contents: text in tall and in small windows would be tiny
};
