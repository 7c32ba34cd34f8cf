// Players that come in only for some themes, and small arts that several tracks use.
#pragma once
#include "instruments.h"
#include <algorithm>

// The game's name in sound, as it ends a section: in half a bar, or over a whole one.
const std::string NAME = "-:8 b5:2 a5:2 e5:2 d5:2 |", SLOW_NAME = "b5:4 a5:4 e5:4 d5:4 |";

// Drums
const Instrument CHIP_KICK = drum({.from = 400, .to = 52, .fall = 0.025f, .ring = 0.2f, .noise = 0.3f, .low = 900, .high = 5000,
    .rustle = 0.012f, .drive = 1});
const Instrument CHIP_SNARE = drum({.from = 330, .to = 180, .fall = 0.01f, .ring = 0.07f, .noise = 1, .low = 900, .high = 7500,
    .rustle = 0.14f});
const Instrument CHIP_HAT = drum({.noise = 0.7f, .low = 6500, .high = 11500, .rustle = 0.035f});
const Instrument PAPER = drum({.noise = 0.8f, .low = 1400, .high = 7000, .rustle = 0.09f, .width = 0.6f});
const Instrument SCISSORS = drum({.noise = 0.35f, .low = 4200, .high = 11000, .rustle = 0.07f, .metal = 0.5f, .width = 0.3f});
const Instrument HAND_DRUM = drum({.from = 300, .to = 190, .fall = 0.02f, .ring = 0.2f, .noise = 0.35f, .low = 500, .high = 4500,
    .rustle = 0.03f});
const Instrument WATER_DROP = drum({.from = 620, .to = 1180, .fall = 0.035f, .ring = 0.13f});
const Instrument GONG = tones({{1, 0.6f, 7, 1.41f, 1.6f, 5}, {2.41f, 0.2f, 5, 1.13f, 0.8f, 3}}, {0.02f, 60, 0, 3}, 0.7f);

// Low
const Instrument SLAP_BASS = analog({.wave = &SAW, .sub = 0.45f, .level = {0.001f, 0.3f, 0.4f, 0.04f}, .cutoff = 480, .follow = 0.3f,
    .resonance = 0.4f, .sweep = 4.2f, .contour = {0.001f, 0.08f, 0.06f, 0.05f}, .drive = 0.8f});
const Instrument CHIP_BASS = analog({.wave = &SQUARE, .sub = 0.3f, .level = {0.001f, 0.2f, 0.65f, 0.02f}, .cutoff = 1500, .follow = 0.2f});
const Instrument UPRIGHT = tones({{1, 0.9f, 3}, {2, 0.35f, 1.6f}, {3, 0.16f, 0.8f}, {1, 0.2f, 0.1f, 2.3f, 3, 0.08f}}, {0.004f, 60, 0, 0.12f}, 0);
const Instrument DEEP_BASS = analog({.wave = &REED, .sub = 0.6f, .level = {0.01f, 1, 0.8f, 0.12f}, .cutoff = 330, .follow = 0.3f, .sweep = 1.4f,
    .contour = {0.003f, 0.25f, 0.1f, 0.1f}, .drive = 0.4f, .glide = 0.05f});

// Middle and high
const Instrument CHIP_ARPEGGIO = analog({.wave = &PULSE, .level = {0.001f, 0.1f, 0.8f, 0.004f}, .cutoff = 7000, .follow = 0});
const Instrument STRINGS = analog({.wave = &SAW, .voices = 5, .detune = 16, .width = 0.8f, .level = {0.035f, 0.4f, 0.75f, 0.14f}, .cutoff = 1900,
    .follow = 0.4f, .sweep = 0.7f, .contour = {0.03f, 0.3f, 0.3f, 0.1f}});
const Instrument BRIGHT_SAWS = analog({.wave = &SAW, .voices = 7, .detune = 26, .width = 0.9f, .level = {0.004f, 0.5f, 0.7f, 0.18f},
    .cutoff = 2600,
    .follow = 0.4f, .resonance = 0.1f, .sweep = 1.3f, .contour = {0.004f, 0.3f, 0.3f, 0.1f}});
const Instrument REED_PIPE = analog({.wave = &REED, .noise = 0.03f, .level = {0.025f, 0.4f, 0.75f, 0.09f}, .cutoff = 1700, .follow = 0.6f,
    .sweep = 0.8f,
    .contour = {0.03f, 0.3f, 0.4f, 0.1f}, .vibrato = 0.12f, .glide = 0.04f});
const Instrument MUSIC_BOX = tones({{1, 0.6f, 2.2f}, {2.76f, 0.1f, 0.5f}, {5.4f, 0.16f, 0.25f}, {2, 0.28f, 1.4f}, {4, 0.1f, 0.8f}},
    {0.001f, 60, 0, 1.2f}, 0.4f);

// The same notes elsewhere: from one bar to the next, so many semitones higher.
inline Notes moved(const Notes& notes, float semitones, double from_beat = 0, double to_beat = 1e9) {
    Notes result;
    for (Note note : notes)
        if (note.beat >= from_beat - 0.01 && note.beat < to_beat - 0.01) note.pitch += semitones, result.push_back(note);
    return result;
}

// Chords as old sound chips play them: one voice runs through the tones, so fast that they melt together.
inline Notes rolled(const Notes& chords, double step = 1 / 12.) {
    Notes result;
    for (size_t i = 0, next; i < chords.size(); i = next) {
        for (next = i; next < chords.size() && chords[next].beat == chords[i].beat;) ++next;
        for (int turn = 0; turn * step < chords[i].beats - 0.001; ++turn) {
            Note note = chords[i + size_t(turn) % (next - i)];
            note.beat += turn * step, note.beats = step;
            result.push_back(note);
        }
    }
    return result;
}

// What a choir sings: "ah". The same bells colour any rich sound.
inline void sing(Tape& tape) {
    filter(tape, Pass::bell, 650, 0.6f, 9), filter(tape, Pass::bell, 1080, 0.6f, 8), filter(tape, Pass::bell, 2900, 0.6f, 7);
}

inline Notes later(Notes notes, double beats) {
    for (Note& note : notes) note.beat += beats;
    return notes;
}

// Rain behind the window, for as long as the note lasts.
const Instrument RAIN = analog({.voices = 0, .noise = 0.6f, .level = {3, 1, 1, 3}, .cutoff = 6500, .follow = 0, .resonance = 0.1f});

// For chords on players that glide: each voice would start at the pitch of another.
inline Instrument steady(const Instrument& player) {
    return [player](Note note, double seconds, Dice& dice) {
        note.from = 0;
        return player(note, seconds, dice);
    };
}

// The carpet under a quiet track: held chords without lows. `light` opens and closes their filter (Hz).
inline void lay_carpet(Song& song, const Plan& plan, const Curve& light, float lufs, const Instrument& player = WARM_PAD) {
    Tape carpet = song.play("carpet", song.chords(plan, 57, 77, 3), steady(player));
    filter(carpet, Pass::high, 240);
    filter(carpet, Pass::bell, 480, 0, -5);
    filter(carpet, Pass::low, light);
    chorus(carpet);
    song.mix(carpet, lufs, 0.55f);
}
