// Copies of what controls have drawn and left alone for some frames, each as one picture. Only for Mesa's painter, which
// runs on the processor: where something moves behind a still card, all the parts of the card would be painted anew.
#pragma once
#include "platform/drawing/renderer.h"

Composition with_copies(const Composition&);   // the same frame; call it once for each
