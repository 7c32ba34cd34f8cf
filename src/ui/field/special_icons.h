// The signs of special blocks and of the ball mode's capsules, drawn with lines in any size and colour.
#pragma once
#include "platform/drawing/canvas.h"

class SpecialIcons {
public:
    static void draw_icon(Canvas&, Rect, int code, Color);   // code: 6 to 28. The icon is centred in the rectangle
    static Pixels icon(int code, int px, Color);             // the same icon for use inside pictures
    static const char* short_name(int code);   // in English: translate before showing; empty for other codes

    static void draw_capsule(Canvas&, Vec2 center, float cell, int code);   // code: 22 to 28. The capsule's glow pulses
    static Picture capsule_texture(int code);                               // empty if the file is missing
    static Color capsule_color(int code);                                   // also the colour of the laser
};
