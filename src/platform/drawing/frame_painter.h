// Turns the list of recordings into few drawing calls.
#pragma once
#include "platform/drawing/clipping.h"

inline const Strokes* strokes_of(const Layer& layer) { return layer.recording ? layer.recording->strokes() : nullptr; }
Matrix pixel_place(const Layer&, const Strokes&);   // from the recording's pixels to those of the screen

// Paints into the bound framebuffer. visible: nothing outside is drawn; screen: the picture that effects may read.
void paint_layers(const Composition&, const Cuts&, const Rect& visible, const Texture& screen);
