// The beat in which decorations move. Usually every frame is a beat. Where painting costs the processor's time, there
// are 20 beats a second, the same ones for all decorations, so the frames between them have nothing to paint.
// Endless animations keep to the beat by themselves.
#pragma once
#include "base/frame.h"

Wait each_beat(Owner*, FrameFn);   // as each_frame(), with the time since the last beat
void set_slow_beat(bool);
