// Sounds for films: noises for what happens, and moods, whose music plays until the next mood.
#pragma once
#include "effect.h"

// A clip may bring its own: const Recipe EGG{"egg", 0.3, -24, [](Effect& e) { e.hit(PEBBLE, 0); }};
// The numbers are seconds and loudness; voices have a loudness of -18.
extern const Recipe POP, STEP, CLICK, SQUEAK, WHOOSH, THUD, CLANK, CRACK, BOOM, SPLASH, BOING;
extern const Recipe SNAP;      // a fan or a lock shuts
extern const Recipe SPARKLE;   // light, or an idea
extern const Recipe CRICKET;   // nobody has anything to say
extern const Recipe GASP;      // a crowd gasps
extern const Recipe TADA, WRONG;

struct Part {
    const Instrument& player;
    const char* notes;   // "d4+a4:2 -:1 e5:4": lengths in sixteenths; repeated until the mood ends
    float gain;
    float pan = 0;
};
struct Mood {
    double sixteenth;   // seconds
    float lufs;
    std::vector<Part> parts;
};
extern const Mood SILENCE, SNEAKING, MORNING, LULLABY, MARCH, STORM, SEA, TENDER, CHASE;
