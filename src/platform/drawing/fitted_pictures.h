// Copies of large pictures in the size in which they are shown. Only for Mesa's painter, which runs on the processor:
// shrinking a backdrop anew in every frame takes it four times as long as copying one.
#pragma once
#include "platform/drawing/strokes.h"

// Another way to draw what has stood still for some frames: changes the corners' places in the texture. Null: not yet,
// or none.
const StrokeRun* fitted_picture(const StrokeRun&, std::array<Vertex, 4>& corners);
void fit_pictures();   // makes the copies that were found worth it, between two frames
