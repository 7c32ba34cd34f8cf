// The beat of what only decorates. Usually every frame has one. Where painting costs the processor's time, 20 frames a
// second have, and all decorations move in the same ones: so the frames between them have nothing to paint.
// Endless animations keep to the beat by themselves.
#pragma once
#include "base/frame.h"

Wait each_beat(Owner*, FrameFn);   // as each_frame(), with the time since the last beat
void set_slow_beat(bool);
