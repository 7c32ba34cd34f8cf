// People who speak. Flite works out what the mouth does with a text; our own cords, breath and melody sound through it,
// so that three mouths are enough for everybody.
#pragma once
#include "synth.h"

struct Speaker {
    const char* mouth;                             // "slt": a woman's, "rms": a man's, "awb": a Scotsman's
    float pitch;                                   // around which the voice moves
    float melody = 1;                              // how far it does
    float tempo = 1;
    float size = 1;                                // of throat and mouth: 1.1 is a giant's, 0.9 a child's
    float force = 0.7f;                            // 0 is soft, 1 loud, 2 a shout
    float breath = 0, gravel = 0, tremble = 0;     // 0 to 1; tremble in semitones
};

// One sentence after the other, as its sign asks: "!" is livelier, "?" rises unless somebody asks who or what. Words in
// CAPITALS are stressed, and what is no word is written in sounds: "/m/r/r/aw1!". `fall`: semitones by which the voice
// sinks besides, from start to end.
Tape speak(const std::string& sentences, const Speaker&, float fall = 0);

void save_voice(const Tape&, const std::string& path);   // in one channel of half the rate, without silence around it
