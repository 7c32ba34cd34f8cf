// The sounds that the game makes itself: of special blocks without a file, clicks and pings.
#include "core/audio.h"
#include <cmath>

namespace {

constexpr int RATE = 44100;
constexpr double PI = 3.14159265358979, TURN = 2 * PI;

struct Moment {            // one sample of a sound
    double t = 0, u = 0;   // t: seconds since the start; u: the same as a part of the whole length
    double phase = 0;
    Random random;

    double tone(double hz) const { return std::sin(TURN * hz * t); }
    double glide(double hz) { return std::sin(phase += TURN * hz / RATE); }   // its pitch may change without a jump
    double noise() { return random.real(-1, 1); }
    double fade(double speed) const { return std::exp(-speed * t); }
};
using Wave = double (*)(Moment&);
struct Recipe {
    std::string_view kind;
    double seconds;
    Wave wave;
};

double note(double hz, double t) { return std::sin(TURN * hz * t); }

const Recipe CUES[] = {
    {"crash", 0.42, [](Moment& m) { return (0.7 * m.noise() + 0.6 * m.tone(70)) * m.fade(9); }},
    {"thud", 0.28,
        [](Moment& m) {
            const double knock = m.t < 0.006 ? 0.5 * m.noise() * (1 - m.t / 0.006) : 0;
            return (m.tone(90) + 0.6 * m.tone(55)) * m.fade(22) + knock;
        }},
    {"whoosh", 0.34,
        [](Moment& m) {
            return (0.5 * m.glide(1400 - 1100 * std::abs(2 * m.u - 1)) + 0.15 * m.noise()) * std::sin(PI * m.u);
        }},
    {"chime", 0.42,
        [](Moment& m) { return (0.5 * m.tone(1046.5) + 0.35 * m.tone(1568) + 0.15 * m.tone(2093)) * m.fade(6); }},
    {"rumble", 0.42,
        [](Moment& m) { return (0.7 * m.tone(48) + 0.4 * m.noise()) * m.fade(5) * (0.7 + 0.3 * m.tone(18)); }},
    {"sweep", 0.34, [](Moment& m) { return (0.5 * m.noise() + 0.3 * m.glide(1800 * (1 - 0.7 * m.u))) * m.fade(8); }},
    {"dark", 0.34, [](Moment& m) { return 0.7 * m.glide(300 * (1 - 0.6 * m.u)) * m.fade(4); }},
    {"stone", 0.28, [](Moment& m) { return (m.tone(120) + 0.8 * m.noise()) * m.fade(26); }},
    {"blip", 0.28, [](Moment& m) { return 0.6 * m.tone(m.u < 0.5 ? 660 : 990) * m.fade(20); }},
    {"warp", 0.42, [](Moment& m) { return 0.6 * std::sin(TURN * 440 * m.t + 300 * m.tone(40)) * m.fade(5); }},
    {"orbit_shot", 0.13,
        [](Moment& m) {
            const double tone = m.glide(1900 * std::pow(1 - m.u, 2.2) + 220), edge = tone > 0 ? 0.18
                                                                                   : tone < 0 ? -0.18
                                                                                              : 0;
            const double hiss = m.t < 0.005 ? 0.35 * m.noise() * (1 - m.t / 0.005) : 0;
            return (0.55 * tone + edge) * m.fade(26) + hiss;
        }},
    {"orbit_pickup", 0.26,
        [](Moment& m) {
            const bool first = m.u < 0.42;
            const double hz = first ? 880 : 1318.51, t = first ? m.t : m.t - 0.42 * 0.26;
            return (0.5 * note(hz, t) + 0.18 * note(2 * hz, t) + 0.07 * note(3 * hz, t)) * std::exp(-13 * t);
        }},
    {"", 0.28, [](Moment& m) { return m.tone(440) * m.fade(12); }},   // any other
};

double two_notes(const Moment& m, double first_hz, double second_hz) {
    const bool first = m.t < 0.035;
    const double t = first ? m.t : m.t - 0.035;
    return note(first ? first_hz : second_hz, t) * std::exp(-90 * t);
}

const Recipe CLICKS[] = {
    {"move", 0.03, [](Moment& m) { return (0.7 * m.tone(2400) + 0.2 * m.tone(4800)) * m.fade(170); }},
    {"select", 0.13,
        [](Moment& m) {
            const bool first = m.t < 0.05;
            const double hz = first ? 988 : 1480, t = first ? m.t : m.t - 0.05;
            return (0.75 * note(hz, t) + 0.12 * note(2 * hz, t)) * std::exp(-38 * t);
        }},
    {"tab", 0.07, [](Moment& m) { return m.glide(1320 + 440 * m.u) * m.fade(55); }},
    {"back", 0.1, [](Moment& m) { return m.glide(880 - 380 * m.u) * m.fade(30); }},
    {"toggle_on", 0.08, [](Moment& m) { return two_notes(m, 1500, 2000); }},
    {"toggle_off", 0.08, [](Moment& m) { return two_notes(m, 2000, 1500); }},
    {"", 0.025, [](Moment& m) { return m.tone(3200) * m.fade(220); }},   // "hover"
};

double ping(const Moment& m, double hz) {
    return (0.6 * m.tone(hz) + 0.3 * m.tone(1.5 * hz) + 0.1 * m.tone(2 * hz)) * m.fade(17);
}

const Recipe PINGS[] = {
    {"pm", 0.22, [](Moment& m) { return ping(m, 1318.51); }},
    {"join", 0.22, [](Moment& m) { return ping(m, 783.99); }},
    {"", 0.22, [](Moment& m) { return ping(m, 987.77); }},   // "mention"
};

template <size_t N> Sound make(const Recipe (&recipes)[N], std::string_view kind, double attack, double scale) {
    const Recipe* recipe =
        std::find_if(std::begin(recipes), std::end(recipes) - 1, [&](auto& recipe) { return recipe.kind == kind; });
    uint64_t seed = 0;   // a kind always sounds the same
    for (const char c : kind) seed = seed * 31 + uint8_t(c);
    Moment moment{.random = Random(seed)};
    std::vector<int16_t> samples(size_t(recipe->seconds * RATE + 0.001));
    for (size_t i = 0; i < samples.size(); ++i) {
        moment.t = double(i) / RATE;
        moment.u = moment.t / recipe->seconds;
        const double value = recipe->wave(moment) * std::min(moment.t / attack, 1.0) * scale;
        samples[i] = int16_t(std::clamp(value, -1.0, 1.0) * 32767);
    }
    return Sound(samples);
}

}

Sound make_cue(std::string_view kind) { return make(CUES, kind, 0.004, 0.5); }
Sound make_click(std::string_view kind) { return make(CLICKS, kind, 0.002, 0.6); }
Sound make_ping(std::string_view kind) { return make(PINGS, kind, 0.004, 0.5); }
