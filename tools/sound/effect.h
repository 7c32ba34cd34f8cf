// Short sounds. D E A B, the four notes of the game, fall in its music and rise in its victories; they belong to the key of
// every track, in open fifths and never with a third. What the game plays at a random pitch (move, rotate, lock, drop,
// line, special, attack) is knocks, noise and slides, without a note.
#pragma once
#include "instruments.h"
#include <span>

constexpr float RISING[] = {74, 76, 81, 83, 86, 88, 93, 95};   // D E A B, twice

const Instrument SPARK = drum({.noise = 0.9f, .low = 2200, .high = 10000, .rustle = 0.03f, .metal = 0.3f, .width = 0.8f});

class Effect {
public:
    explicit Effect(double seconds) : tape(seconds) {}
    void hit(const Instrument&, double at, float gain = 1, float pan = 0);
    void note(const Instrument&, double at, double seconds, float pitch, float gain, float from = 0, float pan = 0);   // from: it glides
    void line(const Instrument&, double at, double sixteenth, const std::string& notes, float gain, float pan = 0);   // "d4+a4:2 -:1 e5:4"
    void room(float share, const Room&);

    Tape tape;
    Dice dice;
};

struct Recipe {
    const char* name;
    double seconds;
    float lufs;                                    // of short ones within 0.4 s
    void (*play)(Effect&);
};
int make_effect(std::span<const Recipe>, char** arguments);   // the work of main
