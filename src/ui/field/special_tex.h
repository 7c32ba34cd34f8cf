// Special blocks as finished tiles, so that a field draws each of them as one picture.
// Each tile is painted once for its size, and again after a change of theme.
#pragma once
#include "platform/drawing/canvas.h"

class SpecialTex {
public:
    static Picture tile(int code, int px);   // code: 6 to 21, else the tile is empty; px: the tile's side in pixels
    static void draw(Canvas&, Rect cell, int code, float alpha = 1);   // draws nothing for other codes
};
