// What films sound like: noises for what happens, and moods that play on until the next one.
#pragma once
#include "effect.h"

// A clip may bring its own: const Recipe EGG{"egg", 0.3, -24, [](Effect& e) { e.hit(PEBBLE, 0); }};
// The number is how loud it is heard; voices have -18.
extern const Recipe POP, STEP, CLICK, SQUEAK, WHOOSH, THUD, CLANK, CRACK, BOOM, SPLASH, BOING;
extern const Recipe SNAP;      // a fan or a lock shuts
extern const Recipe SPARKLE;   // light, or an idea
extern const Recipe CRICKET;   // nobody has anything to say
extern const Recipe GASP;      // of a crowd
extern const Recipe TADA, WRONG;

struct Part {
    const Instrument& player;
    const char* notes;   // "d4+a4:2 -:1 e5:4": in sixteenths; again and again
    float gain;
    float pan = 0;
};
struct Mood {
    double sixteenth;   // seconds
    float lufs;
    std::vector<Part> parts;
};
extern const Mood SILENCE, SNEAKING, MORNING, LULLABY, MARCH, STORM, SEA, TENDER, CHASE;
