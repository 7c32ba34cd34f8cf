// The second set, for themes that are calm or played by hand: wood, skin and strings.
#include "effect.h"

namespace {
const Instrument BREEZE = analog({.voices = 0, .noise = 0.6f, .level = {0.08f, 0.25f, 0, 0.12f}, .cutoff = 600, .follow = 0, .resonance = 0.2f,
    .sweep = 2.2f, .contour = {0.15f, 0.2f, 0, 0.1f}});
const Instrument STICK = drum({.from = 950, .to = 700, .fall = 0.004f, .ring = 0.04f, .noise = 0.2f, .low = 1200, .high = 4500, .rustle = 0.008f});
const Instrument LOG = drum({.from = 330, .to = 190, .fall = 0.01f, .ring = 0.12f, .noise = 0.35f, .low = 500, .high = 3000, .rustle = 0.02f});
const Instrument BUBBLE = drum({.from = 380, .to = 980, .fall = 0.03f, .ring = 0.09f});

constexpr Recipe EFFECTS[] = {
    {"move", 0.07, -33, [](Effect& e) { e.hit(STICK, 0); }},
    {"rotate", 0.12, -29, [](Effect& e) { e.hit(STICK, 0, 0.6f), e.note(STICK, 0.03, 0.1, 5, 0.9f); }},
    {"lock", 0.2, -27, [](Effect& e) {
        e.hit(LOG, 0), e.hit(STICK, 0, 0.3f);
        e.room(0.1f, {.seconds = 0.3f, .delay = 0.004f});
    }},
    {"drop", 0.4, -23, [](Effect& e) {
        e.note(BREEZE, 0, 0.03, 0, 0.4f);
        e.hit(SOFT_KICK, 0.015, 1), e.hit(LOG, 0.015, 0.6f);
        e.room(0.12f, {.seconds = 0.4f, .delay = 0.005f});
    }},
    {"line", 0.9, -21, [](Effect& e) {             // sticks run up a ladder
        for (int i = 0; i < 9; ++i) e.note(STICK, 0.028 * i, 0.1, 2.f * float(i) - 6, 0.9f - 0.05f * float(i), 0, -0.6f + 0.15f * float(i));
        e.note(BREEZE, 0, 0.3, 0, 0.7f);
        e.hit(LOG, 0, 0.6f);
        e.room(0.35f, {.seconds = 0.9f, .delay = 0.01f});
    }},
    {"tetris", 2.8, -16, [](Effect& e) {          // the same as four_lines, with wood
        e.hit(BIG_DRUM, 0, 0.9f);
        e.line(HARP, 0.01, 0.5, "e2+b2+e3:2", 0.18f);
        for (int i = 0; i < 8; ++i) e.note(MARIMBA, 0.55 + 0.06 * i, 0.5, RISING[i], 0.4f, 0, -0.35f + 0.1f * float(i));
        for (int i = 0; i < 8; ++i) e.note(HARP, 0.58 + 0.06 * i, 0.8, RISING[i], 0.3f, 0, 0.35f - 0.1f * float(i));
        e.line(GLASS, 1.06, 0.5, "e6+b6:2", 0.3f);
        e.room(0.4f, {.seconds = 1.6f, .delay = 0.015f});
    }},
    {"thud", 0.7, -16, [](Effect& e) {
        e.hit(BIG_DRUM, 0), e.hit(LOG, 0.02, 0.5f);
        e.room(0.15f, {.seconds = 0.6f, .delay = 0.01f, .low = 120, .high = 2500});
    }},
    {"levelup", 1.5, -20, [](Effect& e) {
        e.line(HARP, 0, 0.075, "d4+a4:1 e4+b4:1 a4+e5:1 b4+e5+b5:9", 0.6f);
        e.line(MARIMBA, 0.225, 0.075, "e5:1 b5:1 e6:6", 0.5f);
        e.room(0.35f, {.seconds = 1.3f, .delay = 0.015f});
    }},
    {"special", 0.5, -22, [](Effect& e) {
        for (int i = 0; i < 5; ++i) e.note(BUBBLE, 0.04 * i, 0.1, 4.f * float(i), 0.8f - 0.1f * float(i), 0, i % 2 ? 0.4f : -0.4f);
        e.hit(STICK, 0, 0.4f);
        e.room(0.25f, {.seconds = 0.7f, .delay = 0.008f});
    }},
    {"attack", 0.6, -21, [](Effect& e) {
        e.note(BREEZE, 0, 0.15, 0, 1);
        e.hit(LOG, 0.08, 0.7f), e.hit(BIG_DRUM, 0.09, 0.6f);
        e.room(0.18f, {.seconds = 0.5f, .delay = 0.008f});
    }},
};
}

int main(int, char** arguments) { return make_effect(EFFECTS, arguments); }
