// Where the parts of a round lie: plain arithmetic, in units. Wide windows show the panels between the wells, tall ones
// above them, whichever makes the wells larger; in tall ones the others' fields are a strip beside the own well. Tops and
// bottoms of everything are on one line, and all of it is in the middle.
#pragma once
#include "base/geometry.h"

struct RoundLayout {
    // Opponents: as many as the round began with, so that the own well keeps its size and place when one falls.
    // Frame_k: width of a frame around the fields, in their widths.
    RoundLayout(Vec2 size, int opponents, float frame_k = 0);

    bool tall = false;                             // the panels lie above the wells
    Rect well, opponents;                          // as BoardView and Opponents want them, with room for their titles
    Rect numbers, attacks;                         // the two panels

    static float scale_for(Vec2 pixels);           // of the contents: text in tall and in small windows would be tiny
};
