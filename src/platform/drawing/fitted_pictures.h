// Copies of large pictures in the size in which they are shown. Only for Mesa's painter, which runs on the processor:
// shrinking a backdrop anew in every frame takes it four times as long as copying one.
#pragma once
#include "platform/drawing/strokes.h"

// The run that draws a picture's copy in its place, with `corners` moved to their places in the copy. Null while there
// is no copy: one is made once the picture was shown in the same size for some frames.
const StrokeRun* fitted_picture(const StrokeRun&, std::array<Vertex, 4>& corners);
void fit_pictures();   // makes the copies that were found worth it, between two frames
