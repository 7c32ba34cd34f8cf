// What films sound like: noises for what happens, and moods that play on until the next one.
#pragma once
#include "effect.h"

// A clip may bring its own: const Recipe EGG{"egg", 0.3, -24, [](Effect& e) { e.hit(PEBBLE, 0); }};
// The number is how loud it is heard; voices have -18.
extern const Recipe POP, STEP, WHOOSH, BOING, CLICK, THUD, CLANK, CRACK, SPARKLE, SPLASH, BOOM, SNAP, SQUEAK, CRICKET, TADA, WRONG, GASP;

struct Part {
    const Instrument& player;
    const char* notes;  // "d4+a4:2 -:1 e5:4": in sixteenths; again and again
    float gain;
    float pan = 0;
};
struct Mood {
    double sixteenth;  // seconds
    float lufs;
    std::vector<Part> parts;
};
extern const Mood SILENCE, SNEAKING, MORNING, EVENING_SONG, MARCH, STORM, SEA, TENDER, CHASE;
