#include "sounds.h"

#include "tracks/players.h"

namespace {
constexpr Room SMALL{.seconds = 0.5f, .delay = 0.006f}, LARGE{.seconds = 1.6f, .delay = 0.015f};

const Instrument KNOCK = drum({.from = 420, .to = 165, .fall = 0.008f, .ring = 0.09f, .noise = 0.8f, .low = 600, .high = 4500, .rustle = 0.025f});
const Instrument SHOE = drum({.from = 170, .to = 90, .fall = 0.01f, .ring = 0.05f, .noise = 0.5f, .low = 500, .high = 2500, .rustle = 0.03f});
const Instrument SWITCH = drum({.from = 1900, .to = 1300, .fall = 0.004f, .ring = 0.02f, .noise = 0.6f, .low = 2000, .high = 8000, .rustle = 0.01f});
const Instrument FALL = drum({.from = 240, .to = 55, .fall = 0.022f, .ring = 0.3f, .noise = 1, .low = 250, .high = 4000, .rustle = 0.08f,
    .drive = 0.8f});
const Instrument BLAST = drum({.from = 190, .to = 38, .fall = 0.06f, .ring = 0.8f, .noise = 1.4f, .low = 90, .high = 3800, .rustle = 0.6f,
    .room = 0.5f, .drive = 1.4f, .width = 0.8f});
const Instrument WATER = drum({.from = 300, .to = 120, .fall = 0.05f, .ring = 0.2f, .noise = 1.2f, .low = 500, .high = 6000, .rustle = 0.35f,
    .width = 0.8f});
const Instrument AIR = analog({.voices = 0, .noise = 0.7f, .level = {0.12f, 0.3f, 0, 0.15f}, .cutoff = 400, .follow = 0, .resonance = 0.5f,
    .sweep = 3.4f, .contour = {0.16f, 0.3f, 0, 0.15f}});
const Instrument SLIDE = analog({.wave = &SINE, .level = {0.004f, 0.5f, 0.5f, 0.08f}, .cutoff = 5000, .glide = 0.3f});
const Instrument REEDY = analog({.wave = &SQUARE, .level = {0.02f, 0.3f, 0.8f, 0.08f}, .cutoff = 1200, .follow = 0.4f, .vibrato = 0.2f,
    .glide = 0.12f});
const Instrument IRON = tones({{1, 0.6f, 0.6f, 1.41f, 1.5f, 0.1f}, {2.76f, 0.4f, 0.4f}, {5.4f, 0.25f, 0.25f}, {8.9f, 0.12f, 0.12f}});
}

const Recipe POP{"pop", 0.15, -30, [](Effect& e) { e.hit(drum({.from = 500, .to = 1250, .fall = 0.014f, .ring = 0.05f}), 0); }};
const Recipe STEP{"step", 0.2, -33, [](Effect& e) { e.hit(SHOE, 0); }};
const Recipe CLICK{"click", 0.15, -27, [](Effect& e) { e.hit(SWITCH, 0); }};
const Recipe WHOOSH{"whoosh", 0.7, -24, [](Effect& e) { e.note(AIR, 0, 0.2, 0, 1); }};
const Recipe THUD{"thud", 0.6, -20, [](Effect& e) { e.hit(FALL, 0), e.room(0.12f, SMALL); }};
const Recipe BOOM{"boom", 2.2, -17, [](Effect& e) { e.hit(FALL, 0), e.hit(BLAST, 0.01), e.note(CRASH, 0, 1, 0, 0.3f), e.room(0.2f, LARGE); }};
const Recipe SQUEAK{"squeak", 0.4, -29, [](Effect& e) { e.note(SLIDE, 0, 0.12, 91, 0.5f, 84), e.note(SLIDE, 0.16, 0.1, 86, 0.4f, 91); }};
const Recipe SPARKLE{"sparkle", 1.5, -25, [](Effect& e) { e.line(GLASS, 0, 0.06, "d6:1 e6:1 a6:1 b6:1 e7:6", 0.4f), e.room(0.35f, LARGE); }};
const Recipe BOING{"boing", 0.9, -23, [](Effect& e) {
    for (int i = 0; i < 5; ++i) e.note(SLIDE, 0.09 * i, 0.09, i % 2 ? 52.f : 62.f - float(i), 0.8f - 0.13f * float(i), i % 2 ? 62.f : 50.f);
}};
const Recipe CLANK{"clank", 0.8, -24, [](Effect& e) {
    e.note(IRON, 0, 0.5, 62.4f, 0.8f), e.note(IRON, 0.006, 0.5, 68.7f, 0.4f), e.hit(KNOCK, 0, 0.8f);
    e.room(0.2f, SMALL);
}};
const Recipe CRACK{"crack", 1.2, -20, [](Effect& e) {
    for (const double at : {0., 0.07, 0.11, 0.2}) e.hit(KNOCK, at, 1 - float(at) * 2, float(at * 5 - 0.5));
    e.hit(SNARE, 0, 0.5f), e.line(GLASS, 0.02, 0.06, "b6:1 e6:1 a6:4", 0.4f);
    e.room(0.3f, LARGE);
}};
const Recipe SNAP{"snap", 0.3, -24, [](Effect& e) {
    for (int i = 0; i < 6; ++i) e.hit(KNOCK, 0.012 * i, 0.4f + 0.1f * float(i));
}};
const Recipe SPLASH{"splash", 1.2, -22, [](Effect& e) {
    e.note(AIR, 0, 0.1, 0, 1), e.hit(WATER, 0);
    for (int i = 0; i < 7; ++i) e.hit(WATER_DROP, 0.15 + 0.09 * i, 0.4f - 0.04f * float(i), 0.7f * e.dice());
}};
const Recipe CRICKET{"cricket", 1.4, -32, [](Effect& e) {
    for (int i = 0; i < 12; ++i) e.note(SLIDE, 0.035 * i + (i > 5 ? 0.5 : 0), 0.02, 104.f + float(i % 2), 0.5f);
}};
const Recipe TADA{"tada", 1.8, -20, [](Effect& e) {
    e.line(BRASS, 0, 0.11, "d4+a4+d5:1 e4+b4+e5:7", 0.25f), e.line(GLASS, 0.11, 0.06, "e6:1 b6:6", 0.3f);
    e.room(0.3f, LARGE);
}};
const Recipe WRONG{"wrong", 1.7, -22, [](Effect& e) {
    e.line(REEDY, 0, 0.1, "a4:3 g#4:3 g4:3", 0.5f), e.note(REEDY, 0.9, 0.6, 64, 0.5f, 66.5f);
    e.room(0.15f, SMALL);
}};
const Recipe GASP{"gasp", 0.6, -26, [](Effect& e) {
    e.note(AIR, 0.05, 0.25, 0, 1);
    // As if from many mouths
    for (const float hertz : {900.f, 1700.f, 2900.f}) filter(e.tape, Pass::bell, hertz, 0.6f, 9);
}};

const Mood SILENCE{1, 0, {}};
const Mood SNEAKING{0.14, -28, {
    {PIZZICATO, "e3:2 -:2 b3:2 -:2 e3:2 g3:2 a#3:2 b3:2 e3:2 -:2 b3:2 -:2 d4:2 b3:2 a3:2 f#3:2", 0.9f},
    {PIZZICATO, "-:8 e4:1 -:1 d#4:1 -:5 -:8 g4:1 -:1 f#4:1 -:5", 0.6f, 0.4f},
    {BRUSH, "c4:4 c4:4 c4:3 c4:1 c4:4", 0.25f, -0.3f}}};
const Mood MORNING{0.13, -25, {
    {FLUGELHORN, "d4:4 a4:8 g4:2 a4:2 b4:12 -:4 a4:4 d5:8 b4:2 a4:2 e4:12 -:4", 0.5f},
    {HARP, "d3:2 a3:2 d4:2 e4:2 a4:2 e4:2 d4:2 a3:2 g2:2 d3:2 b3:2 d4:2 g4:2 d4:2 b3:2 d3:2", 0.6f, 0.3f},
    {STRINGS, "d3+a3+f#4:16 g3+b3+d4:16 d3+a3+f#4:16 a2+e3+c#4:16", 0.16f}}};
const Mood LULLABY{0.16, -27, {
    {LANTERN_KEYS, "e4:4 b4:8 a4:4 g4:6 f#4:2 e4:8 e4:4 c5:8 b4:4 a4:12 -:4", 0.5f},
    {HARP, "e3:2 b3:2 g4:2 b3:2 e3:2 b3:2 g4:2 b3:2 c3:2 g3:2 e4:2 g3:2 d3:2 a3:2 f#4:2 a3:2", 0.5f, 0.3f},
    {ROUND_BASS, "e2:16 c2:8 d2:8", 0.5f}}};
const Mood MARCH{0.115, -25, {
    {BRASS, "e4:3 b4:5 a4:2 g4:2 f#4:2 g4:2 e4:3 c5:5 b4:2 a4:2 g4:4", 0.4f},
    {ROUND_BASS, "e2:2 -:2 b2:2 -:2 e2:2 -:2 b2:2 -:2 c2:2 -:2 g2:2 -:2 d2:2 -:2 a2:2 -:2", 0.7f},
    {BRUSH, "c4:4 c4:2 c4:2 c4:4 c4:1 c4:1 c4:2", 0.4f, -0.3f}}};
const Mood STORM{0.13, -25, {
    {STRINGS, "e3+g3+b3:16 e3+g3+c4:16 d#3+f#3+b3:16 e3+a3+c4:16", 0.3f},
    {PIZZICATO, "e4:1 f4:1 e4:1 d#4:1 e4:1 f4:1 g4:1 f4:1", 0.5f, 0.4f},
    {BIG_DRUM, "c2:10 c2:6 c2:16", 0.6f}}};
const Mood SEA{0.15, -27, {
    {REED_PIPE, "e4:4 g4:2 b4:6 a4:2 g4:2 f#4:4 e4:2 d4:6 -:4", 0.35f},
    {UPRIGHT, "e2:6 b2:6 e2:6 b2:6 d2:6 a2:6 d2:6 a2:6", 0.6f},
    {HARP, "-:2 g3+b3:2 g3+b3:2 -:2 g3+b3:2 g3+b3:2 -:2 f#3+a3:2 f#3+a3:2 -:2 f#3+a3:2 f#3+a3:2", 0.5f, 0.3f}}};
const Mood TENDER{0.17, -27, {
    {FELT_PIANO, "d4:4 a4:6 g4:2 f#4:4 g4:8 b4:8 a4:4 d5:6 b4:2 a4:4 e4:16", 0.6f},
    {STRINGS, "d3+a3+f#4:16 g3+b3+d4:16 b2+f#3+d4:16 a2+e3+c#4:16", 0.16f}}};
const Mood CHASE{0.1, -24, {
    {MUTED, "e3:1 e3:1 b3:1 e3:1 d4:1 e3:1 b3:1 g3:1", 0.7f},
    {BRASS, "-:16 e4:2 -:2 g4:2 a4:2 b4:6 -:2 -:16 d5:2 b4:2 a4:2 g4:2 e4:8", 0.35f},
    {KICK, "c2:4 c2:4", 0.5f},
    {HAT, "c2:2 c2:1 c2:1", 0.2f, 0.3f}}};
