// Short sounds. The game has a motif of four notes, D E A B. They fall in its music and rise in its victories. They fit
// the key of every track, since they make open fifths and no third. Sounds that the game plays at a random pitch (move,
// rotate, lock, drop, line, special, attack) are knocks, noise and slides, without a clear note.
#pragma once
#include "instruments.h"
#include <span>

constexpr float RISING[] = {74, 76, 81, 83, 86, 88, 93, 95};   // D E A B, twice

const Instrument SPARK = drum({.noise = 0.9f, .low = 2200, .high = 10000, .rustle = 0.03f, .metal = 0.3f, .width = 0.8f});

class Effect {
public:
    explicit Effect(double seconds) : tape(seconds) {}
    void hit(const Instrument&, double at, float gain = 1, float pan = 0);
    // `from`: the pitch at which it begins to glide.
    void note(const Instrument&, double at, double seconds, float pitch, float gain, float from = 0, float pan = 0);
    void line(const Instrument&, double at, double sixteenth, const std::string& notes, float gain, float pan = 0);   // "d4+a4:2 -:1 e5:4"
    void room(float share, const Room&);

    Tape tape;
    Dice dice;
};

struct Recipe {
    const char* name;
    double seconds;
    float lufs;                                    // for short sounds, the loudest 0.4 s
    void (*play)(Effect&);
};
int make_effect(std::span<const Recipe>, char** arguments);   // the work of main
