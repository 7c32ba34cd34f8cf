// The house band: every track picks its players here first, so that all of them sound like one game.
#pragma once
#include "synth.h"

// Drums
const Instrument KICK = drum({.from = 230, .to = 50, .fall = 0.022f, .ring = 0.34f, .noise = 0.9f, .low = 1300, .high = 7000,
    .rustle = 0.018f, .drive = 0.6f});
const Instrument SOFT_KICK = drum({.from = 120, .to = 54, .fall = 0.02f, .ring = 0.32f, .noise = 0.3f, .low = 400,
    .high = 2500, .rustle = 0.02f});
const Instrument SNARE = drum({.from = 290, .to = 188, .fall = 0.015f, .ring = 0.13f, .noise = 1.5f, .low = 1100,
    .high = 8500, .rustle = 0.18f, .room = 0.22f, .drive = 0.4f, .width = 0.5f});
const Instrument BRUSH = drum({.from = 240, .to = 200, .fall = 0.02f, .ring = 0.07f, .noise = 0.45f, .low = 700, .high = 6000,
    .rustle = 0.16f, .width = 0.5f});
const Instrument HAT = drum({.noise = 0.5f, .low = 7000, .high = 12000, .rustle = 0.06f, .metal = 0.5f, .width = 0.3f});
const Instrument OPEN_HAT = drum({.noise = 0.5f, .low = 6500, .high = 12000, .rustle = 0.26f, .metal = 0.5f, .width = 0.4f});
const Instrument TOM = drum({.from = 190, .to = 98, .fall = 0.045f, .ring = 0.36f, .noise = 0.25f, .low = 500, .high = 5000,
    .rustle = 0.05f, .room = 0.24f, .drive = 0.4f, .width = 0.5f});
const Instrument CRASH = drum({.noise = 0.6f, .low = 3500, .high = 11000, .rustle = 2.4f, .metal = 0.2f, .width = 1});
const Instrument SHAKER = drum({.noise = 0.5f, .low = 4500, .high = 10000, .rustle = 0.06f, .width = 0.4f});
const Instrument RIM = drum({.from = 900, .to = 430, .fall = 0.004f, .ring = 0.05f, .noise = 0.4f, .low = 1500, .high = 7000,
    .rustle = 0.025f});
const Instrument CLAP = drum({.noise = 1, .low = 900, .high = 5500, .rustle = 0.13f, .room = 0.16f, .width = 0.7f});
const Instrument WOOD = drum({.from = 1250, .to = 880, .fall = 0.004f, .ring = 0.07f, .noise = 0.2f, .low = 1500,
    .high = 6000, .rustle = 0.01f});
const Instrument BIG_DRUM = drum({.from = 135, .to = 64, .fall = 0.05f, .ring = 0.8f, .noise = 0.4f, .low = 200, .high = 2500,
    .rustle = 0.09f, .drive = 0.4f, .width = 0.4f});
const Instrument RISER = analog({.voices = 0, .noise = 0.8f, .level = {4, 1, 1, 0.12f}, .cutoff = 500, .follow = 0,
    .resonance = 0.5f, .sweep = 4, .contour = {4, 1, 1, 0.1f}});

// Low
const Instrument NIGHT_BASS = analog({.wave = &SAW, .voices = 2, .detune = 7, .width = 0.15f, .sub = 0.5f,
    .level = {0.003f, 0.35f, 0.6f, 0.05f}, .cutoff = 520, .follow = 0.3f, .resonance = 0.3f, .sweep = 3.2f,
    .contour = {0.002f, 0.2f, 0.12f, 0.08f}, .drive = 0.7f});
const Instrument ROUND_BASS = analog({.wave = &REED, .sub = 0.35f, .level = {0.012f, 1.4f, 0.6f, 0.25f}, .cutoff = 700,
    .follow = 0.3f, .sweep = 1.6f, .contour = {0.003f, 0.3f, 0.1f, 0.1f}, .drive = 0.5f, .glide = 0.05f});
const Instrument ACID_BASS = analog({.wave = &SAW, .level = {0.002f, 0.4f, 0.5f, 0.04f}, .cutoff = 330, .follow = 0.3f,
    .resonance = 0.82f, .sweep = 3.4f, .contour = {0.002f, 0.2f, 0, 0.05f}, .drive = 1.2f, .glide = 0.06f});

// Middle
const Instrument WARM_PAD = analog({.wave = &SAW, .voices = 5, .detune = 20, .width = 0.95f, .level = {0.5f, 2, 0.85f, 1.2f},
    .cutoff = 1100, .follow = 0.3f, .resonance = 0.1f, .sweep = 0.9f, .contour = {0.9f, 2.5f, 0.4f, 0.8f}});
const Instrument CHOIR = analog({.wave = &SAW, .voices = 5, .detune = 24, .width = 0.9f, .noise = 0.05f,
    .level = {0.35f, 1, 0.9f, 0.9f}, .cutoff = 3500, .follow = 0, .vibrato = 0.1f});
const Instrument BRASS = analog({.wave = &SAW, .voices = 3, .detune = 14, .width = 0.8f, .level = {0.012f, 0.5f, 0.6f, 0.16f},
    .cutoff = 700, .follow = 0.4f, .resonance = 0.12f, .sweep = 2.2f, .contour = {0.035f, 0.35f, 0.25f, 0.15f}});
const Instrument GLINT = analog({.wave = &PULSE, .voices = 2, .detune = 9, .width = 0.7f, .level = {0.002f, 0.3f, 0, 0.1f},
    .cutoff = 900, .follow = 0.6f, .resonance = 0.3f, .sweep = 2.4f, .contour = {0.001f, 0.15f, 0, 0.1f}});
const Instrument LANTERN_KEYS = tones({{1, 0.7f, 5, 1, 2.2f, 2.6f}, {1.001f, 0.3f, 4, 3, 1.1f, 1.4f},
    {1, 0.3f, 2.5f, 7, 0.8f, 0.6f}, {1, 0.15f, 1.5f, 14, 0.9f, 0.3f}}, {0.001f, 60, 0, 0.3f}, 0.5f);
const Instrument FELT_PIANO = tones({{1, 0.8f, 6}, {2.002f, 0.3f, 4}, {3.006f, 0.14f, 2.6f}, {4.014f, 0.07f, 1.7f},
    {5.03f, 0.035f, 1.1f}, {1, 0.12f, 0.08f, 2.7f, 2, 0.1f}}, {0.003f, 60, 0, 0.35f}, 0.3f);
const Instrument MARIMBA = tones({{1, 0.9f, 1}, {3.93f, 0.28f, 0.28f}, {9.2f, 0.1f, 0.1f}}, {0.001f, 60, 0, 0.5f});
const Instrument XYLOPHONE = tones({{1, 0.7f, 0.5f}, {3, 0.4f, 0.3f}, {6.1f, 0.18f, 0.12f}}, {0.001f, 60, 0, 0.4f});
const Instrument NYLON = plucked({.ring = 2.2f, .bright = 0.38f, .place = 0.27f, .release = 0.15f});
const Instrument LONG_STRING = plucked({.ring = 4, .bright = 0.75f, .place = 0.08f, .release = 1.5f});
const Instrument HARP = plucked({.ring = 3.2f, .bright = 0.5f, .place = 0.32f, .release = 1.2f});
const Instrument MUTED = plucked({.ring = 1.1f, .bright = 0.5f, .place = 0.22f, .release = 0.1f});
const Instrument CELLO = analog({.wave = &SAW, .voices = 3, .detune = 9, .width = 0.4f, .level = {0.09f, 1, 0.85f, 0.3f},
    .cutoff = 900, .follow = 0.4f, .sweep = 0.8f, .contour = {0.15f, 1, 0.5f, 0.3f}, .vibrato = 0.14f, .glide = 0.05f});

// High
const Instrument HORIZON_LEAD = analog({.wave = &SAW, .voices = 3, .detune = 11, .width = 0.45f,
    .level = {0.012f, 0.6f, 0.75f, 0.22f}, .cutoff = 2000, .follow = 0.5f, .resonance = 0.12f, .sweep = 1.1f,
    .contour = {0.02f, 0.5f, 0.35f, 0.2f}, .drive = 0.15f, .vibrato = 0.18f, .glide = 0.07f});
const Instrument DRIVEN_LEAD = analog({.wave = &SAW, .voices = 2, .detune = 6, .width = 0.3f,
    .level = {0.006f, 1, 0.85f, 0.1f}, .cutoff = 1400, .follow = 0.5f, .sweep = 0.8f, .contour = {0.01f, 0.4f, 0.5f, 0.1f},
    .drive = 5, .vibrato = 0.25f, .glide = 0.06f});
const Instrument CHIP = analog({.wave = &SQUARE, .level = {0.001f, 0.15f, 0.7f, 0.02f}, .cutoff = 12000, .follow = 0,
    .vibrato = 0.12f});
const Instrument CHIP_PULSE = analog({.wave = &PULSE, .level = {0.001f, 0.15f, 0.7f, 0.02f}, .cutoff = 12000, .follow = 0,
    .vibrato = 0.12f});
const Instrument BREATH = analog({.wave = &REED, .noise = 0.12f, .level = {0.09f, 1, 0.8f, 0.35f}, .cutoff = 1000,
    .follow = 0.8f, .sweep = 0.8f, .contour = {0.12f, 0.8f, 0.4f, 0.3f}, .vibrato = 0.16f, .glide = 0.06f});
const Instrument GLASS = tones({{1, 0.7f, 2.8f, 3.5f, 0.9f, 0.9f}, {2, 0.25f, 1.6f, 7, 0.4f, 0.4f}, {4.02f, 0.08f, 0.8f}},
    {0.001f, 60, 0, 0.9f}, 0.6f);
