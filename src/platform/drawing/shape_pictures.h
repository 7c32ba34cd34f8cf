// Round shapes as small pictures in the atlas: with them a disc or a corner is one rectangle with smooth edges.
#pragma once
#include "platform/drawing/texture.h"

struct ShapePicture {
    enum Kind {
        disc,
        line,   // size: the whole width. A line lies across, its length is free
        corner,
        ring,
        glow   // the top left corner of a round box; size: of the picture, of the border, of the glow
    } kind;
    int radius = 0, size = 0;   // in pixels
    auto operator<=>(const ShapePicture&) const = default;
};
AtlasSpot shape_spot(const ShapePicture&);
