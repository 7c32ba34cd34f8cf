// Composes and renders music and effects ahead of time: the same program always gives the same samples.
// Programs in this folder take a sound's path, such as audio/sfx/lock.wav, and the name of the file to write.
// Pitches are MIDI numbers (60 is C4), times in music are beats, bars count from 1.
// A loop is a ring of tape: notes, echoes and filters that pass its end go on at its start, so it has no seam.
#pragma once
#include <cstdint>
#include <functional>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

constexpr int RATE = 44100;

struct Dice {                                      // chance that comes out the same every time
    uint32_t state = 1;
    float operator()();                            // -1 to 1
};

struct Tape {
    std::vector<float> left, right;
    int bars = 0;                                  // above 0: a ring; in effects, seconds count as bars

    explicit Tape(double seconds = 0, int bars = 0);
    double bar(size_t sample) const { return bars ? 1 + double(sample) * bars / double(left.size()) : double(sample) / RATE; }
    void add(const Tape&, double seconds = 0, float gain = 1, float pan = 0);   // a ring goes on at its start
};

class Curve {                                      // a value that moves: {{1, 0}, {9, 2}} climbs from bar 1 to bar 9
public:
    Curve(float always = 0) : _points{{1, always}} {}
    Curve(std::initializer_list<std::pair<float, float>> points) : _points(points) {}
    float at(double bar, int bars) const;          // in a ring it returns from the last point to the first

private:
    std::vector<std::pair<float, float>> _points;
};

// ---- Instruments

struct Note {
    double beat, beats;
    float pitch, force = 0.8f;                     // force: 0 to 1
    float from = 0;                                // the pitch before it, for instruments that glide
    float bright = 0;                              // octaves by which filters open
};
using Notes = std::vector<Note>;
using Instrument = std::function<Tape(const Note&, double seconds, Dice&)>;   // seconds until the key is let go

class Wave {                                       // one period of a tone, without aliasing at any pitch
public:
    explicit Wave(std::function<double(int)> level) : _level(std::move(level)) {}   // level of each harmonic, from 1 on
    const float* turn(double hertz) const;         // 2048 samples and the first again
private:
    std::function<double(int)> _level;
    mutable std::vector<std::vector<float>> _turns = std::vector<std::vector<float>>(28);   // by pitch, a third of an octave apart; made when needed
};
extern const Wave SINE, SAW, SQUARE, PULSE, REED;

struct Envelope {                                  // seconds, but `sustain`: the level while the key is held
    float attack = 0.005f, decay = 0.3f, sustain = 0.7f, release = 0.2f;
    float at(double time, double held) const;
};

struct Analog {                                    // oscillators, a filter of 24 dB an octave, two envelopes
    const Wave* wave = &SAW;
    int voices = 1;                                // copies, spread over `detune` cents and over the stereo field
    float detune = 12, width = 0.7f;
    float sub = 0, noise = 0;                      // a sine that strengthens the lowest harmonic; breath
    Envelope level = {};
    float cutoff = 2000, follow = 0.5f, resonance = 0.1f;   // Hz at C4; share of the pitch that the filter follows
    float sweep = 0;                               // octaves that `contour` opens the filter
    Envelope contour = {};
    float drive = 0, vibrato = 0, glide = 0;       // vibrato in semitones, glide in seconds
};
Instrument analog(const Analog&);

struct Tone {                                      // a fading sine, bent by a second one (frequency modulation)
    float ratio, level, fade;                      // fade: seconds at C4, higher notes are shorter
    float by = 0, depth = 0, depth_fade = 1;
};
Instrument tones(std::vector<Tone>, const Envelope& = {0.001f, 60, 0, 0.15f}, float width = 0.3f);

struct String { float ring = 3, bright = 0.5f, place = 0.2f, release = 0.1f; };   // place: where it is plucked, 0 to 0.5
Instrument plucked(const String&);

struct Drum {
    float from = 0, to = 0, fall = 0.03f, ring = 0.2f;       // a falling tone: Hz, Hz, seconds, seconds
    float noise = 0, low = 300, high = 9000, rustle = 0.1f;  // noise: level, band in Hz, seconds
    float metal = 0;                               // clashing tones in the same band
    float room = 0;                                // length of a big room's echo, which is cut off
    float drive = 0, width = 0;
};
Instrument drum(const Drum&);

// ---- Work on a tape

enum class Pass { low, high, bell, shelf };         // shelf: everything above
class Filter {                                     // 12 dB an octave, both sides at once
public:
    void set(Pass, float hertz, float resonance = 0, float db = 0);   // resonance: 0 flat, near 1 it rings
    void operator()(float& left, float& right) { left = _pass(left, 0), right = _pass(right, 1); }
    float operator()(float sample) { return _pass(sample, 0); }
private:
    float _pass(float sample, int side) {
        float &c1 = _state[side][0], &c2 = _state[side][1];
        const float v3 = sample + 1e-15f - c2, v1 = _a1 * c1 + _a2 * v3, v2 = c2 + _a2 * c1 + _a3 * v3;
        c1 = 2 * v1 - c1, c2 = 2 * v2 - c2;
        return _m0 * sample + _m1 * v1 + _m2 * v2;
    }
    float _a1 = 1, _a2 = 0, _a3 = 0, _m0 = 1, _m1 = 0, _m2 = 0, _state[2][2] = {};
};

void filter(Tape&, Pass, const Curve& hertz, float resonance = 0, float db = 0);
void level(Tape&, const Curve& db);
void drive(Tape&, float amount);                   // soft clipping that keeps quiet parts as loud as they are
void chorus(Tape&, float depth_ms = 3, float hertz = 0.6f, float share = 0.5f);
void echo(Tape&, double seconds, float feedback, float share, float low = 300, float high = 5000);   // left, right, left
void limit(Tape&, float ceiling_db);               // looks ahead, so nothing clips and nothing clicks

struct Room { float seconds = 2, delay = 0.02f, low = 200, high = 6000; };   // low, high: the band that echoes
Tape reverb(const Tape&, const Room&);             // the echo alone

float loudness(const Tape&);                       // LUFS, pauses left out
void to_loudness(Tape&, float lufs, float ceiling_db = -3);
void save(const Tape&, const std::string& path);   // .wav, .ogg or .mp3
void write_ogg(const Tape&, std::ostream&);
void write_wav(const std::vector<int16_t>& samples, uint32_t channels, uint32_t rate, std::ostream&);

// ---- Music as data

// Each row is a text for the bars from its number on. The text repeats until the next row.
using Plan = std::vector<std::pair<int, std::string>>;

struct Chord {
    double beat, beats;
    int root, bass;                                // pitch classes
    int steps[7];                                  // semitones above the root of the degrees 1 to 7
    std::vector<int> tones;                        // pitch classes, the most characteristic ones first
};

class Song {
public:
    // Chords: one word a bar, "Em9 Cmaj7 G/B Am7,D" (the comma splits a bar). Sharps: the key signature.
    Song(double beats_per_minute, int bars, int sharps, const Plan& chords, int beats_a_bar = 4);

    // Steps are sixteenths: '.' is a pause, '-' holds the note before, blanks are free. Forces are 1 to 9.
    Notes tune(const Plan&) const;                 // "e4:6 f#4:2 -:8", each row once; "!" accents, "," softens
    Notes figure(const Plan&, int lowest) const;   // degrees of the chord, 8 to f above the octave; '<' and '>' lead
                                                   // into the next root from above and below
    // Forces; '=' lets tones of the chord before sound on. Each voice moves to the nearest tone.
    Notes chords(const Plan&, int low, int high, int voices) const;
    Notes beats(const Plan&) const;                // forces

    Tape play(const std::string& part, const Notes&, const Instrument&, const Curve& bright = 0);
    void duck(Tape&, const Notes& kicks, float depth, double seconds = 0.25) const;
    void mix(const Tape&, float lufs, float room = 0, float pan = 0);   // by measured loudness; room: share that echoes
    // Masters and saves the song. If the environment has SCORE, the notes go to the file of that name, for the check.
    void finish(const std::string& path, float lufs, const Room&);

    double seconds(double beat) const { return beat * 60 / _tempo; }
    double swing = 0, loose = 0.004;               // share of a sixteenth; seconds of human inaccuracy
    Curve dynamics;                                // dB, for the whole band

private:
    const Chord& _chord(double beat) const;
    using Step = std::function<void(double beat, double beats, char sign)>;
    void _each_step(const Plan&, const Step&) const;

    double _tempo;
    int _bars, _sharps, _meter;
    std::vector<Chord> _chords;
    Tape _sum, _room;
    std::ostringstream _score;
    Dice _dice;
};
