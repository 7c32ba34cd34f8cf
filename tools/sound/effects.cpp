// What a round sounds like: pieces, rows, special blocks, balls, attacks.
#include "effect.h"

namespace {
const Instrument TICK = drum({.noise = 0.5f, .low = 2500, .high = 9000, .rustle = 0.012f, .width = 0.2f});
const Instrument SLIDE = analog({.wave = &SQUARE, .level = {0.003f, 0.32f, 0, 0.1f}, .cutoff = 1600, .follow = 0.5f, .sweep = 1,
    .contour = {0.002f, 0.25f, 0, 0.1f}, .glide = 0.8f});
const Instrument WIND = analog({.voices = 0, .noise = 0.6f, .level = {0.05f, 0.3f, 0, 0.1f}, .cutoff = 900, .follow = 0, .resonance = 0.4f,
    .sweep = 3, .contour = {0.18f, 0.2f, 0, 0.1f}});
const Instrument GUST = analog({.voices = 0, .noise = 0.7f, .level = {0.16f, 0.35f, 0, 0.15f}, .cutoff = 350, .follow = 0, .resonance = 0.5f,
    .sweep = 3.6f, .contour = {0.2f, 0.35f, 0, 0.15f}});
const Instrument ZAP = analog({.wave = &SAW, .voices = 2, .detune = 14, .width = 0.4f, .level = {0.001f, 0.16f, 0, 0.05f}, .cutoff = 3500,
    .follow = 0.4f, .resonance = 0.3f, .glide = 0.16f});
const Instrument SINKING = analog({.wave = &SAW, .voices = 4, .detune = 30, .width = 0.9f, .sub = 0.6f, .level = {0.01f, 0.9f, 0, 0.2f},
    .cutoff = 260, .follow = 0.2f, .resonance = 0.35f, .sweep = 3.5f, .contour = {0.001f, 0.6f, 0, 0.2f}, .drive = 0.6f, .glide = 2.2f});
const Instrument PEBBLE = drum({.from = 700, .to = 330, .fall = 0.006f, .ring = 0.05f, .noise = 0.6f, .low = 900, .high = 5000, .rustle = 0.03f,
    .width = 0.4f});
const Instrument SLAM = drum({.from = 260, .to = 62, .fall = 0.02f, .ring = 0.26f, .noise = 1, .low = 300, .high = 4500, .rustle = 0.07f,
    .drive = 0.9f, .width = 0.4f});
const Instrument BOOM = drum({.from = 190, .to = 38, .fall = 0.06f, .ring = 0.8f, .noise = 1.4f, .low = 90, .high = 3800, .rustle = 0.6f,
    .room = 0.5f, .drive = 1.4f, .width = 0.8f});
const Instrument BODY = drum({.from = 160, .to = 68, .fall = 0.09f, .ring = 0.75f, .noise = 0.5f, .low = 80, .high = 700, .rustle = 0.4f,
    .drive = 1.6f, .width = 0.3f});
const Instrument RUMBLE = analog({.voices = 0, .noise = 1, .level = {0.05f, 0.9f, 0, 0.2f}, .cutoff = 130, .follow = 0, .resonance = 0.4f,
    .sweep = 1.5f, .contour = {0.1f, 0.7f, 0, 0.2f}, .drive = 1.5f});
const Instrument LOW_FIFTHS = analog({.wave = &SAW, .voices = 3, .detune = 12, .width = 0.6f, .sub = 0.4f, .level = {0.01f, 0.5f, 0.3f, 0.2f},
    .cutoff = 260, .follow = 0.3f, .sweep = 1.5f, .contour = {0.01f, 0.12f, 0, 0.1f}, .drive = 0.4f});
const Instrument BENT = tones({{1, 0.7f, 0.7f, 0.5f, 5, 0.5f}, {1.5f, 0.3f, 0.5f, 0.25f, 7, 0.4f}}, {0.004f, 60, 0, 0.3f}, 0.8f);

// Many hits that become rarer.
void scatter(Effect& e, const Instrument& instrument, double from, double to, int count, float gain) {
    for (int i = 0; i < count; ++i) {
        const double share = 0.5 + 0.5 * double(e.dice());
        e.hit(instrument, from + (to - from) * share * share, gain * (1 - 0.7f * float(share)), 0.8f * e.dice());
    }
}

constexpr Recipe EFFECTS[] = {
    {"move", 0.07, -33, [](Effect& e) {
        e.hit(TICK, 0, 0.35f);
        e.hit(drum({.from = 980, .to = 760, .fall = 0.006f, .ring = 0.04f}), 0, 0.5f);
    }},
    {"rotate", 0.11, -29, [](Effect& e) {          // a light click that rises
        e.hit(TICK, 0, 0.7f);
        e.hit(drum({.from = 520, .to = 1150, .fall = 0.018f, .ring = 0.06f}), 0.002, 0.5f);
    }},
    {"lock", 0.2, -27, [](Effect& e) {             // a stone on a board
        e.hit(drum({.from = 420, .to = 165, .fall = 0.008f, .ring = 0.09f, .noise = 0.8f, .low = 600, .high = 4500, .rustle = 0.025f, .width = 0.2f}),
            0);
        e.hit(drum({.from = 1900, .to = 1500, .fall = 0.01f, .ring = 0.03f}), 0, 0.25f);
        e.room(0.08f, {.seconds = 0.3f, .delay = 0.004f});
    }},
    {"drop", 0.36, -23, [](Effect& e) {            // a rush of air, then a heavy landing
        e.note(WIND, 0, 0.05, 0, 0.5f);
        e.hit(drum({.from = 240, .to = 58, .fall = 0.022f, .ring = 0.2f, .noise = 0.9f, .low = 350, .high = 5000, .rustle = 0.05f, .drive = 0.8f,
            .width = 0.3f}), 0.012);
        e.room(0.1f, {.seconds = 0.4f, .delay = 0.005f});
    }},
    {"line_clear", 0.95, -21, [](Effect& e) {      // a row turns to light: everything rises, nothing rests
        e.note(WIND, 0, 0.35, 0, 0.8f);
        e.hit(TICK, 0, 0.8f);
        for (int i = 0; i < 4; ++i) e.note(SLIDE, 0.035 * i, 0.35, 84 + 5.f * float(i), 0.3f, 65 + 5.f * float(i));
        e.hit(drum({.from = 300, .to = 110, .fall = 0.02f, .ring = 0.14f}), 0, 0.3f);
        e.room(0.35f, {.seconds = 0.9f, .delay = 0.01f});
    }},
    {"four_lines", 2.2, -16, [](Effect& e) {       // the reward: a blow, open fifths and, once "Quad!" is said, sparks that climb
        e.hit(drum({.from = 260, .to = 46, .fall = 0.03f, .ring = 0.5f, .noise = 0.8f, .low = 250, .high = 6000, .rustle = 0.12f, .room = 0.3f,
            .drive = 0.9f, .width = 0.7f}), 0);
        e.note(CRASH, 0, 1, 0, 0.2f);
        e.line(LOW_FIFTHS, 0.01, 0.55, "e2+b2+e3:1", 0.5f);
        for (int i = 0; i < 8; ++i) e.note(GLASS, 0.6 + 0.055 * i, 0.5, RISING[i], 0.32f);
        echo(e.tape, 0.165, 0.35f, 0.25f);
        e.room(0.35f, {.seconds = 1.4f, .delay = 0.015f});
    }},
    {"thud", 0.6, -16, [](Effect& e) {             // rows arrive from below
        e.hit(drum({.from = 130, .to = 41, .fall = 0.05f, .ring = 0.42f, .noise = 1.2f, .low = 120, .high = 1500, .rustle = 0.16f, .drive = 1.2f,
            .width = 0.5f}), 0);
        e.hit(drum({.from = 350, .to = 150, .fall = 0.01f, .ring = 0.08f, .noise = 0.7f, .low = 900, .high = 4000, .rustle = 0.03f}), 0.03, 0.4f);
        e.room(0.12f, {.seconds = 0.6f, .delay = 0.01f, .low = 120, .high = 2500});
    }},
    {"levelup", 1.3, -20, [](Effect& e) {
        e.line(BRASS, 0, 0.07, "d4+a4:1 e4+b4:1 a4+e5:1 b4+e5+b5:5", 0.25f);
        e.line(GLASS, 0.21, 0.06, "e5:1 b5:1 e6:1 b6:5", 0.5f);
        e.room(0.3f, {.seconds = 1.1f, .delay = 0.015f});
    }},
    {"message", 0.9, -25, [](Effect& e) {          // two drops of glass, a fourth apart
        e.note(GLASS, 0, 0.1, 83, 0.5f), e.note(GLASS, 0.085, 0.3, 88, 0.6f);
        e.room(0.2f, {.seconds = 0.8f, .delay = 0.01f});
    }},
    {"special", 0.5, -22, [](Effect& e) {          // an electric charge jumps over
        for (int i = 0; i < 3; ++i) e.note(SLIDE, 0.03 * i, 0.2, 92 + 4.f * float(i), 0.35f, 62 + 7.f * float(i), 0.4f * float(i - 1));
        scatter(e, SPARK, 0, 0.2, 7, 0.4f);
        e.hit(PEBBLE, 0, 0.5f);
        e.room(0.2f, {.seconds = 0.6f, .delay = 0.008f});
    }},
    {"attack", 0.6, -21, [](Effect& e) {           // something heavy is thrown through the air
        e.note(GUST, 0, 0.1, 0, 0.9f);
        e.note(ZAP, 0.02, 0.2, 50, 0.4f, 80);
        e.hit(SLAM, 0.09, 0.8f);
        e.room(0.15f, {.seconds = 0.5f, .delay = 0.008f});
    }},

    // Special blocks
    {"spec_crash", 1.5, -17, [](Effect& e) {
        e.hit(BOOM, 0);
        e.hit(SLAM, 0, 0.7f);
        scatter(e, PEBBLE, 0.05, 0.9, 26, 0.6f);
        e.room(0.2f, {.seconds = 1.2f, .delay = 0.01f, .low = 100, .high = 4000});
    }},
    {"spec_thud", 0.8, -19, [](Effect& e) {        // everything falls into place, faster and faster
        for (const double at : {0., 0.13, 0.22, 0.28}) e.hit(PEBBLE, at, 0.5f, float(at * 4 - 0.5));
        e.hit(SLAM, 0.33);
        e.room(0.15f, {.seconds = 0.5f, .delay = 0.006f});
    }},
    {"spec_whoosh", 1, -20, [](Effect& e) {        // two fields fly past each other
        Effect there(1), back(1);
        there.note(GUST, 0, 0.3, 0, 1), back.note(GUST, 0.14, 0.3, 0, 1);
        there.note(SLIDE, 0.05, 0.4, 86, 0.3f, 57), back.note(SLIDE, 0.19, 0.4, 57, 0.3f, 86);
        for (size_t i = 0; i < e.tape.left.size(); ++i) {
            const float share = std::min(1.f, float(i) / (0.6f * RATE));
            e.tape.left[i] = there.tape.left[i] * (1 - share) + back.tape.left[i] * share;
            e.tape.right[i] = there.tape.right[i] * share + back.tape.right[i] * (1 - share);
        }
        e.room(0.25f, {.seconds = 0.8f, .delay = 0.01f});
    }},
    {"spec_chime", 1.6, -21, [](Effect& e) {       // a shield closes
        e.note(WIND, 0, 0.2, 0, 0.25f);
        e.line(GLASS, 0, 0.045, "d5+a5:1 e5+b5:1 d6+a6:12", 0.5f);
        e.line(CHOIR, 0.02, 0.05, "d4+a4+d5:7", 0.15f);
        e.room(0.4f, {.seconds = 1.5f, .delay = 0.01f});
    }},
    {"spec_rumble", 1.2, -18, [](Effect& e) {
        e.note(RUMBLE, 0, 0.7, 0, 1);
        for (int i = 0; i < 9; ++i) e.hit(BIG_DRUM, 0.085 * i, 0.5f * (1 - 0.09f * float(i)), i % 2 ? 0.4f : -0.4f);
        scatter(e, PEBBLE, 0.05, 0.8, 14, 0.35f);
        e.room(0.12f, {.seconds = 0.7f, .delay = 0.01f, .low = 100, .high = 3000});
    }},
    {"spec_sweep", 0.9, -21, [](Effect& e) {       // swept clean: one stroke, then a glint
        e.note(GUST, 0, 0.25, 0, 1);
        for (int i = 0; i < 6; ++i) e.hit(SPARK, 0.08 + 0.04 * i, 0.3f, -0.75f + 0.3f * float(i));
        e.line(GLASS, 0.32, 0.05, "b6:1 e7:5", 0.25f);
        e.room(0.3f, {.seconds = 0.8f, .delay = 0.01f});
    }},
    {"spec_dark", 1.4, -19, [](Effect& e) {        // the lights go out
        e.hit(drum({.from = 900, .to = 120, .fall = 0.01f, .ring = 0.08f, .noise = 0.6f, .low = 800, .high = 6000, .rustle = 0.03f}), 0, 0.6f);
        e.note(SINKING, 0.01, 0.9, 28, 0.8f, 57);
        e.note(SINKING, 0.01, 0.9, 35, 0.5f, 64);
        e.room(0.25f, {.seconds = 1.2f, .delay = 0.01f, .low = 100, .high = 2500});
    }},
    {"spec_stone", 0.8, -20, [](Effect& e) {       // a slab is pushed and sets
        e.note(analog({.voices = 0, .noise = 1, .level = {0.03f, 0.3f, 0, 0.03f}, .cutoff = 700, .follow = 0, .resonance = 0.3f, .drive = 1}), 0,
            0.17, 0, 0.4f);
        scatter(e, PEBBLE, 0, 0.2, 10, 0.35f);
        e.hit(SLAM, 0.2);
        e.hit(PEBBLE, 0.2, 0.8f);
        e.room(0.12f, {.seconds = 0.5f, .delay = 0.006f});
    }},
    {"spec_blip", 0.4, -23, [](Effect& e) {
        e.line(CHIP_PULSE, 0, 0.04, "a4:1 e5:1 b5:2", 0.5f);
        e.hit(TICK, 0, 0.5f);
        e.room(0.2f, {.seconds = 0.5f, .delay = 0.008f});
    }},
    {"spec_warp", 1, -21, [](Effect& e) {          // shapes melt
        for (int i = 0; i < 5; ++i) e.note(BENT, 0.07 * i, 0.3, 57 + 7.f * float(i % 3) - 2.f * float(i), 0.6f, 0, i % 2 ? 0.5f : -0.5f);
        e.note(ZAP, 0, 0.3, 76, 0.25f, 45), e.note(ZAP, 0.18, 0.3, 45, 0.25f, 76);
        chorus(e.tape, 8, 5, 0.7f);
        e.room(0.3f, {.seconds = 0.9f, .delay = 0.01f});
    }},

    // Balls
    {"orbit_shot", 0.2, -26, [](Effect& e) {
        e.note(ZAP, 0, 0.08, 62, 0.7f, 98);
        e.hit(TICK, 0, 0.5f);
    }},
    {"orbit_pickup", 0.6, -24, [](Effect& e) {
        e.line(CHIP, 0, 0.05, "a5:1 e6:2", 0.22f);
        e.line(GLASS, 0, 0.05, "a5:1 e6:5", 0.6f);
        e.room(0.2f, {.seconds = 0.5f, .delay = 0.008f});
    }},

    // Ways in which an attack flies to its victim
    {"arc_lightning", 0.7, -22, [](Effect& e) {
        const Instrument buzz = analog({.wave = &SAW, .voices = 3, .detune = 60, .width = 0.9f, .noise = 0.5f, .level = {0.001f, 0.1f, 0.3f, 0.12f},
            .cutoff = 3000, .follow = 0, .resonance = 0.5f, .drive = 3});
        for (const double at : {0., 0.05, 0.13}) e.note(buzz, at, 0.04, 40, 0.35f, 0, at > 0 ? 0.4f : -0.4f);
        scatter(e, SPARK, 0, 0.45, 24, 0.9f);
        e.hit(SLAM, 0, 0.4f);
        e.room(0.2f, {.seconds = 0.7f, .delay = 0.01f});
    }},
    {"arc_comet", 1.1, -22, [](Effect& e) {
        e.note(GUST, 0, 0.4, 0, 1);
        e.note(analog({.wave = &SINE, .voices = 2, .detune = 20, .width = 0.8f, .noise = 0.1f, .level = {0.1f, 0.6f, 0, 0.2f},
            .cutoff = 6000, .glide = 2}), 0, 0.6, 64, 0.4f, 93);
        scatter(e, SPARK, 0.1, 0.8, 16, 0.3f);
        e.hit(SLAM, 0.42, 0.6f);
        e.room(0.3f, {.seconds = 1, .delay = 0.01f});
    }},
    {"arc_ribbon", 1, -23, [](Effect& e) {         // a ribbon of silk
        for (int i = 0; i < 8; ++i) e.note(HARP, 0.035 * i, 0.3, RISING[i], 0.5f, 0, -0.7f + 0.2f * float(i));
        e.note(WIND, 0.02, 0.3, 0, 0.35f);
        e.room(0.35f, {.seconds = 1, .delay = 0.01f});
    }},
    {"arc_hearts", 1.1, -23, [](Effect& e) {       // a heart beats, and two glasses touch
        e.hit(SOFT_KICK, 0, 0.7f), e.hit(SOFT_KICK, 0.14, 0.9f);
        e.line(GLASS, 0.14, 0.07, "d5+a5:2 a5+e6:6", 0.5f);
        e.room(0.3f, {.seconds = 1, .delay = 0.01f});
    }},

    // The campaign
    {"ep_laser_blue", 0.5, -20, [](Effect& e) {
        for (const float side : {-0.5f, 0.5f}) e.note(ZAP, side > 0 ? 0.012 : 0, 0.2, 57, 0.6f, 100 + side, side);
        e.hit(SPARK, 0, 0.6f);
        e.room(0.2f, {.seconds = 0.5f, .delay = 0.01f});
    }},
    {"ep_laser_red", 0.6, -20, [](Effect& e) {     // heavier, and it burns
        for (const float side : {-0.5f, 0.5f}) e.note(ZAP, side > 0 ? 0.012 : 0, 0.25, 38, 0.7f, 84 + side, side);
        e.hit(SLAM, 0, 0.6f);
        e.note(WIND, 0.03, 0.2, 0, 0.4f);
        drive(e.tape, 2);
        e.room(0.2f, {.seconds = 0.5f, .delay = 0.01f});
    }},
    {"ep_boom", 2.4, -14, [](Effect& e) {          // a crack, a body that is felt, and what rains down
        e.hit(SLAM, 0), e.hit(BOOM, 0.012), e.hit(BOOM, 0.13, 0.6f, 0.5f), e.note(CRASH, 0, 1, 0, 0.35f);
        for (const double at : {0.01, 0.16, 0.38}) e.hit(BODY, at, 0.8f - float(at));
        e.note(RUMBLE, 0.05, 1.5, 0, 0.9f);
        
        scatter(e, PEBBLE, 0.25, 2, 40, 0.35f);
        drive(e.tape, 1.2f);
        e.room(0.25f, {.seconds = 1.8f, .delay = 0.02f, .low = 90, .high = 3500});
    }},
    {"ep_radio", 0.45, -25, [](Effect& e) {        // a channel opens
        e.hit(TICK, 0, 1), e.hit(TICK, 0.3, 0.7f);
        e.note(analog({.voices = 0, .noise = 1, .level = {0.002f, 0.2f, 0.5f, 0.02f}, .cutoff = 2600, .follow = 0}), 0.01, 0.26, 0, 0.35f);
        e.note(CHIP, 0.09, 0.07, 81, 0.15f), e.note(CHIP, 0.18, 0.07, 88, 0.15f);
        filter(e.tape, Pass::high, 500), filter(e.tape, Pass::low, 3200), filter(e.tape, Pass::bell, 1400, 0.4f, 5);
        drive(e.tape, 3);
    }},
    {"ep_clank", 0.7, -23, [](Effect& e) {         // iron against iron
        const Instrument iron = tones({{1, 0.6f, 0.6f, 1.41f, 1.5f, 0.1f}, {2.76f, 0.4f, 0.4f}, {5.4f, 0.25f, 0.25f}, {8.9f, 0.12f, 0.12f}});
        e.note(iron, 0, 0.5, 62.4f, 0.8f), e.note(iron, 0.006, 0.5, 68.7f, 0.4f);
        e.hit(PEBBLE, 0, 0.8f);
        e.room(0.2f, {.seconds = 0.7f, .delay = 0.01f});
    }},
    {"ep_type", 0.05, -32, [](Effect& e) {
        e.hit(TICK, 0, 0.6f);
        e.hit(drum({.from = 1700, .to = 1300, .fall = 0.004f, .ring = 0.02f}), 0, 0.3f);
    }},
    {"ep_scuff", 0.25, -29, [](Effect& e) {        // a shoe on concrete
        e.note(analog({.voices = 0, .noise = 1, .level = {0.03f, 0.09f, 0, 0.04f}, .cutoff = 1500, .follow = 0, .resonance = 0.2f, .sweep = 1,
            .contour = {0.05f, 0.08f, 0, 0.05f}}), 0, 0.12, 0, 0.7f);
        e.hit(drum({.from = 180, .to = 95, .fall = 0.01f, .ring = 0.07f}), 0.02, 0.4f);
        e.room(0.1f, {.seconds = 0.3f, .delay = 0.004f});
    }},
};
}

int main(int, char** arguments) { return make_effect(EFFECTS, arguments); }
