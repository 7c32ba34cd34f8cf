// Voices. Flite works out how a mouth moves for a text. The vocal cords, breath and melody are our own, so that three
// mouths are enough for everybody.
#pragma once
#include "synth.h"

struct Speaker {
    const char* mouth;                             // "slt": a woman's, "rms": a man's, "awb": a Scotsman's
    float pitch;                                   // the middle of the voice's melody
    float melody = 1;                              // how far the voice moves around it
    float tempo = 1;
    float size = 1;                                // of throat and mouth: 1.1 is a giant's, 0.9 a child's
    float force = 0.7f;                            // 0 is soft, 1 loud, 2 a shout
    float breath = 0, gravel = 0, tremble = 0;     // 0 to 1; tremble in semitones
};

// Speaks one sentence after the other. "!" makes a sentence livelier, "?" lets it rise, except after words such as who
// or what. Words in CAPITALS are stressed. What isn't a word is written in sounds: "/m/r/r/aw1!". `fall`: by how many
// semitones the voice sinks from start to end.
Tape speak(const std::string& sentences, const Speaker&, float fall = 0);

void save_voice(const Tape&, const std::string& path);   // in one channel of half the rate, without silence around it
