// Short music at the start and the end of a round, in the game's four notes.
#include "effect.h"

namespace {
const Instrument LOW_BRASS = analog({.wave = &SAW, .voices = 3, .detune = 12, .width = 0.6f, .sub = 0.3f, .level = {0.02f, 0.8f, 0.7f, 0.3f},
    .cutoff = 420, .follow = 0.4f, .resonance = 0.1f, .sweep = 2.4f, .contour = {0.05f, 0.6f, 0.25f, 0.2f}, .drive = 0.4f});
const Instrument OPENING = analog({.wave = &SAW, .voices = 3, .detune = 14, .width = 0.7f, .level = {0.002f, 0.25f, 0.2f, 0.12f}, .cutoff = 900,
    .follow = 0.5f, .resonance = 0.35f, .sweep = 2.5f, .contour = {0.001f, 0.2f, 0, 0.1f}});
const Instrument BELL = tones({{0.5f, 0.4f, 5}, {1, 0.5f, 4, 1.4f, 0.6f, 0.6f}, {2, 0.3f, 2.5f}, {3.01f, 0.2f, 1.5f}, {4.2f, 0.14f, 0.9f},
    {6.8f, 0.06f, 0.4f}},
    {0.001f, 60, 0, 2}, 0.5f);
const Room HALL = {.seconds = 1.8f, .delay = 0.02f};

void roll(Effect& e, double from, double to, float gain) {   // a snare that grows
    for (double at = from; at < to; at += 0.055) e.hit(SNARE, at, gain * float(0.3 + 0.7 * (at - from) / (to - from)));
}
void blow(Effect& e, double at, float gain = 1) { e.hit(KICK, at, 0.9f * gain), e.hit(BIG_DRUM, at, 0.5f * gain), e.note(CRASH, at, 1, 0,
    0.4f * gain); }
void sparks(Effect& e, double at, double step, int count, float gain) {
    for (int i = 0; i < count; ++i) e.note(GLASS, at + step * i, 0.6, RISING[i], gain, 0, i % 2 ? 0.3f : -0.3f);
}

constexpr Recipe JINGLES[] = {
    {"game_start", 1.9, -18, [](Effect& e) {       // four steps up, and go
        e.line(BRASS, 0, 0.11, "d3+d4+a4:1 e3+e4+b4:1 a3+a4+e5:1 e3+b3+b4+e5+b5:6", 0.25f);
        for (const double at : {0., 0.11, 0.22}) e.hit(TOM, at, 0.5f);
        blow(e, 0.33, 0.8f);
        sparks(e, 0.38, 0.045, 8, 0.35f);
        e.room(0.3f, {.seconds = 1.2f, .delay = 0.015f});
    }},
    // Short, short, short, long: A A B E, over a bass that ends on the keynote.
    {"win", 3.6, -16, [](Effect& e) {
        e.line(BRASS, 0, 0.05, "a3+e4+a4:3 -:1 a3+e4+a4:3 -:1 b3+e4+b4:3 -:1 e2+a3+e4+b4+e5:30", 0.3f);
        for (const double at : {0., 0.2, 0.4}) e.hit(SNARE, at, 0.35f);
        blow(e, 0.6);
        sparks(e, 0.75, 0.1, 6, 0.5f);
        e.room(0.3f, HALL);
    }},
    {"win_zodiac", 5.6, -16, [](Effect& e) {         // the same tune, but larger
        e.line(LOW_BRASS, 0, 0.075, "a2+e3+a3:4 a2+e3+a3:4 b2+e3+b3:4 e2+b2+e3+b3:36", 0.35f);
        e.line(CHOIR, 0, 0.075, "a4+e5:8 b4+e5:4 b4+e5+b5:36", 0.25f);
        for (const double at : {0., 0.3, 0.6}) e.hit(BIG_DRUM, at, 0.9f);
        blow(e, 0.9);
        for (int i = 0; i < 4; ++i) e.note(BELL, 1.2 + 0.3 * i, 1.5, RISING[i] - 12, 0.5f);
        sparks(e, 2.1, 0.12, 8, 0.35f);
        e.room(0.45f, {.seconds = 3, .delay = 0.03f});
    }},
    {"lose", 3, -18, [](Effect& e) {               // the four notes fall, and the floor with them
        e.line(LANTERN_KEYS, 0, 0.11, "b4+e5:3 a4+e5:3 e4+b4:3 d4+a4:14", 0.5f);
        e.line(CELLO, 0, 0.11, "b3:3 a3:3 e3:3 d2+a2+d3:14", 0.22f);
        e.hit(BIG_DRUM, 0.99, 0.7f), e.hit(BIG_DRUM, 1.25, 0.3f);
        e.room(0.35f, {.seconds = 2.2f, .delay = 0.02f, .low = 200, .high = 3500});
    }},
    {"hull_breach", 2.4, -13, [](Effect& e) {      // metal gives way, an alarm wakes, and each of its calls is a blow
        const Instrument horn = analog({.wave = &SAW, .voices = 2, .detune = 10, .width = 0.4f, .level = {0.008f, 0.3f, 0.85f, 0.05f}, .cutoff = 1500,
            .follow = 0.4f, .resonance = 0.2f, .sweep = 1, .contour = {0.01f, 0.2f, 0.4f, 0.1f}, .drive = 2});
        const Instrument blow = drum({.from = 180, .to = 72, .fall = 0.05f, .ring = 0.4f, .noise = 0.4f, .low = 90, .high = 900, .rustle = 0.15f,
            .drive = 1.5f, .width = 0.3f});
        e.hit(drum({.from = 240, .to = 62, .fall = 0.05f, .ring = 0.7f, .noise = 1.1f, .low = 120, .high = 4500, .rustle = 0.35f, .room = 0.3f, .drive = 1.4f, .width = 0.8f}), 0, 1.4f);
        e.note(tones({{1, 0.6f, 1.5f, 1.41f, 3, 0.6f}, {2.76f, 0.3f, 0.8f}}), 0.02, 1, 45, 0.5f);
        for (int i = 0; i < 4; ++i) {
            e.hit(blow, 0.3 + 0.46 * i, 1.1f);
            e.line(horn, 0.3 + 0.46 * i, 0.02, "e4+b4:9 -:1 a4+e5:12", 0.24f);
        }
        e.room(0.2f, HALL);
    }},
    {"raid_win", 5.2, -16, [](Effect& e) {         // the tower falls
        roll(e, 0, 0.5, 0.35f);
        e.line(BRASS, 0, 0.125, "d4+a4:2 d4+a4:1 e4+b4:1 a4+e5:4 e4+b4:2 a4+e5:2 b4+e5+b5:18", 0.28f);
        e.line(LOW_BRASS, 0.5, 0.125, "a2+e3:4 b2+e3:4 e2+b2+e3:18", 0.35f);
        blow(e, 0.5, 0.8f), blow(e, 1, 0.6f), blow(e, 1.5);
        for (const double at : {2., 2.5, 3.}) e.hit(TOM, at, 0.5f), e.hit(TOM, at + 0.125, 0.35f);
        sparks(e, 1.7, 0.12, 8, 0.45f);
        e.line(CHOIR, 1.5, 0.125, "e4+b4+e5:18", 0.2f);
        e.room(0.35f, {.seconds = 2.4f, .delay = 0.025f});
    }},
    {"raid_fail", 4.2, -17, [](Effect& e) {        // the tower stands
        e.line(LOW_BRASS, 0, 0.15, "b2+e3+b3:3 a2+e3+a3:3 e2+b2+e3:3 d2+a2+d3:14", 0.4f);
        for (const double at : {0., 0.45, 0.9, 1.35}) e.hit(BIG_DRUM, at, 0.8f);
        e.hit(TOM, 2.1, 0.4f), e.hit(TOM, 2.25, 0.3f), e.hit(BIG_DRUM, 2.4, 0.6f);
        e.line(CHOIR, 1.35, 0.15, "d4+a4:14", 0.2f);
        e.room(0.4f, {.seconds = 2.8f, .delay = 0.03f, .low = 150, .high = 3500});
    }},

    // Stings that players choose for their victories
    {"sting_fanfare", 3.6, -16, [](Effect& e) {    // an arcade at night
        e.line(CHIP_PULSE, 0, 0.1, "a4:1 a4:1 a4:1 d5:3 a4:1 d5:1 e5:1 a5:3 b5:1 a5:12", 0.25f);
        e.line(BRASS, 0, 0.1, "e4:1 e4:1 e4:1 a4:3 e4:1 a4:1 b4:1 e5:3 e5:1 e4+a4+e5:12", 0.3f);
        e.line(ROUND_BASS, 0.3, 0.1, "d2:3 a2:3 e2:3 e2:1 a2:12", 0.5f);
        for (const double at : {0., 0.1, 0.2, 0.6, 0.7, 0.8, 1.2}) e.hit(SNARE, at, 0.3f);
        blow(e, 0.3, 0.6f), blow(e, 1.3);
        for (int i = 0; i < 12; ++i) e.note(CHIP, 1.35 + 0.06 * i, 0.05, RISING[i % 4] + 12.f * float(i / 4), 0.1f, 0, i % 2 ? 0.5f : -0.5f);
        e.room(0.25f, HALL);
    }},
    {"sting_coins", 3, -17, [](Effect& e) {        // a jar is poured out, slower and slower
        double at = 0;
        for (int i = 0; i < 26; ++i) {
            const float pitch = RISING[4 + int(3.99f * std::abs(e.dice()))] + (i % 3 ? 0.f : 12.f), pan = 0.7f * e.dice();
            e.note(XYLOPHONE, at, 0.4, pitch, 0.35f, 0, pan), e.hit(SPARK, at, 0.15f, pan);
            at += 0.035 + 0.0025 * i;
        }
        e.line(CHIP_PULSE, at, 0.08, "b5:1 e6:7", 0.3f);
        e.line(GLASS, at, 0.08, "b5:1 e6+b6:9", 0.7f);
        e.line(ROUND_BASS, at, 0.08, "b2:1 e2:8", 0.4f);
        e.room(0.25f, {.seconds = 1.2f, .delay = 0.012f});
    }},
    {"sting_synth", 3.6, -16, [](Effect& e) {      // chords whose filter opens slowly
        for (int i = 0; i < 16; ++i) {
            Note note{0, 0, RISING[i % 4] - 12 + 12.f * float(i / 8), 0.85f};
            note.bright = -2 + 0.2f * float(i);
            e.tape.add(OPENING(note, 0.09, e.dice), 0.09 * i, 0.5f, i % 2 ? 0.3f : -0.3f);
        }
        e.note(RISER, 0, 1.4, 0, 0.15f);
        for (int i = 0; i < 4; ++i) e.hit(KICK, 0.36 * i, 0.5f + 0.1f * float(i));
        blow(e, 1.44);
        e.line(HORIZON_LEAD, 1.44, 0.1, "e4+b4+e5+b5:13", 0.22f);
        e.line(NIGHT_BASS, 1.44, 0.1, "e2:13", 0.5f);
        echo(e.tape, 0.27, 0.35f, 0.2f);
        e.room(0.3f, HALL);
    }},
    {"sting_power", 3.8, -16, [](Effect& e) {      // an electric guitar on a stage
        const char* chords = "e2+b2+e3:2 e2+b2+e3:1 -:1 g2+d3+g3:2 a2+e3+a3:3 -:1 d3+a3+d4:2 e2+b2+e3+b3+e4:16";
        e.line(DRIVEN_LEAD, 0, 0.1, chords, 0.14f, -0.5f), e.line(DRIVEN_LEAD, 0.012, 0.1, chords, 0.14f, 0.5f);
        e.line(NIGHT_BASS, 0, 0.1, "e2:2 e2:1 -:1 g2:2 a2:3 -:1 d2:2 e2:16", 0.35f);
        for (const double at : {0., 0.4, 0.6, 1.}) e.hit(KICK, at, 0.8f);
        for (const double at : {0.2, 0.8, 1.1}) e.hit(SNARE, at, 0.6f);
        blow(e, 1.2);
        e.line(DRIVEN_LEAD, 1.3, 0.1, "b4:1 d5:1 e5:13", 0.12f);
        filter(e.tape, Pass::low, 7000);
        level(e.tape, {{1.3f, 0}, {2.8f, -9}});
        e.room(0.25f, HALL);
    }},
    {"sting_bells", 4.4, -17, [](Effect& e) {      // church bells in changing order
        e.line(BELL, 0, 0.14, "b5:1 a5:1 e5:1 d5:1 a5:1 b5:1 d5:1 e5:1 b5:1 a5:1 e5:1 d5:1 b5:10", 0.5f, 0.2f);
        e.line(BELL, 0, 0.14, "e4:6 a4:6 e3+b3+e4+b4:14", 0.5f, -0.2f);
        e.line(GLASS, 1.68, 0.14, "e6+b6:10", 0.3f);
        e.room(0.4f, {.seconds = 2.6f, .delay = 0.03f});
    }},

    // The campaign
    {"ep_sting_win", 4, -16, [](Effect& e) {     // heroes in a comic, last page
        roll(e, 0, 0.22, 0.3f);
        e.line(BRASS, 0.22, 0.1, "e4+b4:2 e4+b4:1 a4+e5:3 b4+e5+b5:2 a4+e5+a5:1 b4+e5+b5:16", 0.3f);
        e.line(LOW_BRASS, 0.22, 0.1, "e2+e3:3 a2+a3:3 b2+b3:3 e2+b2+e3:16", 0.35f);
        blow(e, 0.52, 0.6f), blow(e, 1.12);
        for (const double at : {0.82, 0.92, 1.02}) e.hit(SNARE, at, 0.5f);
        e.room(0.3f, HALL);
    }},
    {"ep_sting_lose", 3.2, -17, [](Effect& e) {
        e.line(LOW_BRASS, 0, 0.12, "e3+b3:2 d3+a3:2 b2+e3:2 a2+d3:1 -:1 e2+b2+e3:13", 0.4f);
        blow(e, 0, 0.5f), e.hit(BIG_DRUM, 0.96, 0.9f);
        e.line(BRASS, 0, 0.12, "b4:2 a4:2 e4:2 d4:1", 0.2f);
        e.room(0.35f, {.seconds = 2, .delay = 0.02f, .low = 150, .high = 3500});
    }},
    {"ep_sting_tbc", 4.6, -17, [](Effect& e) {     // a question, and no answer
        e.line(CELLO, 0, 0.1, "e3+b3:5 d3+a3:5 e2+b2:20", 0.3f);
        e.line(GLASS, 0.2, 0.2, "d5:1 e5:1 a5:1 b5:9", 0.6f);
        for (int i = 0; i < 10; ++i) e.hit(SOFT_KICK, 1 + 0.2 * i, 0.2f + 0.05f * float(i));
        e.note(RISER, 1, 1.9, 0, 0.25f);
        e.line(BRASS, 2.95, 0.1, "d3+a3+e4+b4:2", 0.35f);
        blow(e, 2.95, 0.8f);
        e.room(0.35f, {.seconds = 1.6f, .delay = 0.02f});
    }},
    {"ep_sting_next", 2.8, -17, [](Effect& e) {    // the page turns
        e.note(analog({.voices = 0, .noise = 0.6f, .level = {0.12f, 0.15f, 0, 0.05f}, .cutoff = 900, .follow = 0, .sweep = 3, .contour = {0.15f, 0.2f,
            0, 0.1f}}), 0, 0.1, 0, 0.35f);
        e.line(BRASS, 0.2, 0.09, "a3+e4+a4:1 -:1 a3+e4+a4:1 b3+e4+b4:2 e2+b3+e4+b4+e5:9", 0.3f);
        for (const double at : {0.2, 0.38, 0.47}) e.hit(SNARE, at, 0.45f);
        blow(e, 0.65, 0.7f);
        e.room(0.3f, {.seconds = 1.3f, .delay = 0.015f});
    }},
};
}

int main(int, char** arguments) { return make_effect(JINGLES, arguments); }
