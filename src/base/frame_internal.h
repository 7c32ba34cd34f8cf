// What the files of this folder share: the clock that tests stop.
#pragma once
#include <cstdint>

struct HeldTime {                                  // while held, time moves only by hand
    bool held = false;
    int64_t us = 0;
};
extern HeldTime held_time;
int64_t real_us();                                 // of the machine, held or not
