// Instruments, and filters and effects for tapes.
#include "synth.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <malloc.h>
#include <numbers>

namespace {
constexpr double PI = std::numbers::pi;
constexpr int BLOCK = 16;                          // samples between two updates of envelopes and vibrato
constexpr int TURN_BITS = 11, TURN = 1 << TURN_BITS;
#ifdef M_MMAP_THRESHOLD                            // freed memory is kept for the next notes
[[maybe_unused]] const int KEEP_MEMORY = mallopt(M_MMAP_THRESHOLD, 1 << 25) & mallopt(M_TRIM_THRESHOLD, 1 << 30);
#endif

double to_hertz(double pitch) { return 440 * std::exp2((pitch - 69) / 12); }
float to_gain(float db) { return std::pow(10.f, db / 20); }
float soft(float x) { x = std::clamp(x, -3.f, 3.f); return x * (27 + x * x) / (27 + 9 * x * x); }
float fade_out(double share) { return share >= 1 ? 0 : float((1 - share) * (1 - share) * (1 - share)); }
double whole_turns(const Tape& tape, double hertz) {   // the nearest frequency that fits a ring
    const double seconds = double(tape.left.size()) / RATE;
    return tape.bars ? std::max(1., std::round(hertz * seconds)) / seconds : hertz;
}
float edge(const Tape& tape, size_t at) { return std::min({1.f, float(at) / 16, float(tape.left.size() - at) / 400}); }
uint32_t to_phase(double turns) { return uint32_t(int64_t(turns * 4294967296.0)); }   // whole turns drop out

float read(const float* turn, uint32_t phase) {   // phase: 2^32 is a whole turn
    const uint32_t at = phase >> (32 - TURN_BITS);
    const float between = float(phase & ((1u << (32 - TURN_BITS)) - 1)) * (1.f / (1u << (32 - TURN_BITS)));
    return turn[at] + (turn[at + 1] - turn[at]) * between;
}

float sine(double turns) { static const float* turn = SINE.turn(100); return read(turn, to_phase(turns)); }

// Calls `step` for each sample. For a ring it first runs through the end, so that echoes go on at the start.
template <class Step> void each(Tape& tape, Step step) {
    const long size = long(tape.left.size());
    for (long i = tape.bars ? -std::min(size, 12L * RATE) : 0; i < size; ++i) {
        const long at = i < 0 ? i + size : i;
        float left = tape.left[at], right = tape.right[at];
        step(left, right, at);
        if (i >= 0) tape.left[at] = left, tape.right[at] = right;
    }
}

class Line {                                       // a delay that is written and then read
public:
    explicit Line(double samples) : _samples(std::bit_ceil(size_t(samples) + 3)), _mask(_samples.size() - 1) {}
    void write(float sample) { _samples[++_at & _mask] = sample; }
    float read(float back) const {
        const size_t whole = size_t(back);
        const float near = _samples[(_at - whole) & _mask], far = _samples[(_at - whole - 1) & _mask];
        return near + (far - near) * (back - float(whole));
    }
private:
    std::vector<float> _samples;
    size_t _mask, _at = 0;
};
}

float Dice::operator()() {
    state ^= state << 13, state ^= state >> 17, state ^= state << 5;
    return float(int32_t(state)) * (1.f / 2147483648.f);
}

Tape::Tape(double seconds, int bars) : left(size_t(std::lround(seconds * RATE))), right(left.size()), bars(bars) {}

void Tape::add(const Tape& other, double seconds, float gain, float pan) {
    const long size = long(left.size());
    long at = std::lround(seconds * RATE);
    if (bars) at = (at % size + size) % size;
    const float gain_left = gain * std::min(1.f, 1 - pan), gain_right = gain * std::min(1.f, 1 + pan);
    for (size_t i = 0; i < other.left.size(); ++i, ++at) {
        if (at >= size) { if (!bars) break; at -= size; }
        if (at < 0) continue;
        left[at] += other.left[i] * gain_left, right[at] += other.right[i] * gain_right;
    }
}

float Curve::at(double bar, int bars) const {
    const auto first = _points.begin(), end = _points.end();
    const auto next = std::find_if(first, end, [&](auto& point) { return point.first > bar; });
    const auto last = next == first ? end[-1] : next[-1], then = next == end ? *first : *next;
    const bool across = next == first || next == end;
    if (across && !bars) return next == first ? then.second : last.second;
    const double length = then.first - last.first + (across ? bars : 0), since = bar - last.first + (next == first ? bars : 0);
    return std::lerp(last.second, then.second, float(since / length));
}

// ---- Instruments

static const std::vector<double>& round_once() {   // a sine
    static const std::vector<double> samples = [] {
        std::vector<double> samples(TURN);
        for (int i = 0; i < TURN; ++i) samples[i] = std::sin(2 * PI * i / TURN);
        return samples;
    }();
    return samples;
}

const float* Wave::turn(double hertz) const {
    const int step = std::clamp(int(std::ceil(std::log2(std::max(hertz, 1.) / 25) * 3)), 0, int(_turns.size()) - 1);
    auto& turn = _turns[step];
    if (!turn.empty()) return turn.data();
    const double highest = 25 * std::exp2(step / 3.);   // the highest pitch that uses this turn
    const auto& sine = round_once();
    turn.resize(TURN + 1);
    for (int harmonic = 1; harmonic <= std::clamp(17000 / highest, 1., 500.); ++harmonic)
        if (const double height = _level(harmonic))
            for (int i = 0; i <= TURN; ++i) turn[i] += float(height * sine[i * harmonic % TURN]);
    return turn.data();
}
const Wave SINE([](int n) { return n == 1 ? 1. : 0; });
const Wave SAW([](int n) { return 0.6 / n; });
const Wave SQUARE([](int n) { return n % 2 ? 0.9 / n : 0; });
const Wave PULSE([](int n) { return 0.9 / n * std::sin(PI * n * 0.22); });
const Wave REED([](int n) { return 0.7 / n / (1 + std::pow(n / 7., 2)) * (n % 2 ? 1 : 0.45); });

float Envelope::at(double time, double held) const {
    const double pressed = std::min(time, held);
    const float level = pressed < attack ? float(pressed / attack) : sustain + (1 - sustain) * fade_out((pressed - attack) / decay);
    return time <= held ? level : level * fade_out((time - held) / release);
}

Instrument analog(const Analog& patch) {
    return [patch](const Note& note, double held, Dice& dice) {
        if (patch.level.sustain == 0) held = std::min<double>(held, patch.level.attack + patch.level.decay);
        Tape out(held + patch.level.release);
        struct Copy { uint32_t phase; double tune; float left, right; };
        std::vector<Copy> copies;
        for (int i = 0; i < patch.voices; ++i) {
            const double place = patch.voices > 1 ? 2. * i / (patch.voices - 1) - 1 : 0;
            const float side = float(i % 2 ? -place : place) * patch.width, gain = 1 / std::sqrt(float(patch.voices));
            const double cents = (place / 2 + 0.15 * dice()) * patch.detune;   // uneven distances, or they would throb
            copies.push_back({to_phase(dice()), std::exp2(cents / 1200), gain * std::sqrt(1 - side), gain * std::sqrt(1 + side)});
        }
        Filter first, second;
        const double hand = 5.1 + 0.4 * dice();
        double ground = 0;
        float level = 0;
        for (size_t start = 0; start < out.left.size(); start += BLOCK) {
            const double time = double(start) / RATE, trembling = std::clamp((time - 0.25) * 3, 0., 1.);
            const double slide = patch.glide && note.from ? (note.from - note.pitch) * std::exp(-4 * time / patch.glide) : 0;
            const double pitch = note.pitch + slide + patch.vibrato * trembling * sine(hand * time);
            const double hertz = to_hertz(pitch);
            const float opened = patch.sweep * patch.contour.at(time, held) * (0.4f + 0.6f * note.force);
            const float octaves = patch.follow * float(pitch - 60) / 12 + opened + note.bright + (note.force - 0.8f) * 1.5f;
            const float cutoff = std::clamp(patch.cutoff * std::exp2(octaves), 30.f, 17000.f);
            first.set(Pass::low, cutoff), second.set(Pass::low, cutoff, patch.resonance);
            const float* turn = patch.wave->turn(hertz);
            float left[BLOCK] = {}, right[BLOCK] = {};
            for (auto& copy : copies) {
                const uint32_t step = to_phase(hertz * copy.tune / RATE);
                for (int i = 0; i < BLOCK; ++i, copy.phase += step) {
                    const float sample = read(turn, copy.phase);
                    left[i] += sample * copy.left, right[i] += sample * copy.right;
                }
            }
            const float next = patch.level.at(time + double(BLOCK) / RATE, held), step = (next - level) / BLOCK;
            for (size_t i = 0; i < BLOCK && start + i < out.left.size(); ++i, level += step, ground += hertz / RATE) {
                const float below = patch.sub ? patch.sub * sine(ground) : 0, breath = patch.noise ? patch.noise * dice() : 0;
                float l = left[i] + breath, r = right[i] + breath;
                first(l, r), second(l, r);
                l += below, r += below;
                if (patch.drive) l = soft(l * (1 + patch.drive)), r = soft(r * (1 + patch.drive));
                out.left[start + i] = l * level * note.force, out.right[start + i] = r * level * note.force;
            }
            level = next;
        }
        return out;
    };
}

Instrument tones(std::vector<Tone> parts, const Envelope& envelope, float width) {
    return [=](const Note& note, double held, Dice& dice) {
        const double hertz = to_hertz(note.pitch), shorter = std::exp2((60 - note.pitch) / 30);
        // Factor for each sample.
        const auto fading = [&](float seconds) { return std::exp(-6.9 / (seconds * shorter * RATE)); };
        double longest = 0;
        for (const auto& tone : parts) longest = std::max(longest, tone.fade * shorter);
        Tape out(std::min(held + envelope.release, longest));
        int index = 0;
        for (const auto& tone : parts) {
            const float side = width * (index++ % 2 ? 1.f : -1.f) * 0.5f;
            if (hertz * tone.ratio > 16000) continue;
            double phase = 0, by = 0.25 * dice();
            const double step = hertz * tone.ratio * (1 + 0.0003 * dice()) / RATE, by_step = hertz * tone.by / RATE;
            const double less = fading(tone.fade), less_depth = fading(tone.depth_fade);
            double level = tone.level * std::pow(note.force, 1 + 0.35 * std::log2(std::max(tone.ratio, 1.f)));
            double depth = tone.depth * std::pow(note.force, 1.5) * std::exp2(note.bright) / (2 * PI);
            for (size_t i = 0; i < out.left.size(); ++i, phase += step, by += by_step) {
                const float sample = float(level) * sine(phase + (depth > 1e-5 ? depth * sine(by) : 0));
                out.left[i] += sample * (1 - side), out.right[i] += sample * (1 + side);
                level *= less, depth *= less_depth;
            }
        }
        for (size_t i = 0; i < out.left.size(); ++i) {
            const double time = double(i) / RATE;
            const float level = envelope.at(time, held) * edge(out, i);
            out.left[i] *= level, out.right[i] *= level;
        }
        return out;
    };
}

Instrument plucked(const String& string) {
    return [string](const Note& note, double held, Dice& dice) {
        Tape out(std::min<double>(held + string.release, string.ring * 1.2));
        const double period = RATE / to_hertz(note.pitch);
        const float damping = std::clamp(0.5f - 0.45f * string.bright * std::exp2(note.bright), 0.02f, 0.5f);
        const size_t length = size_t(period - damping - 0.1);
        const float rest = float(period - damping - double(length)), tuning = (1 - rest) / (1 + rest);
        const float keep = float(std::pow(0.001, period / RATE / (string.ring * std::exp2((60 - note.pitch) / 24))));
        std::vector<float> wire(length), pluck(length);
        Filter finger;
        finger.set(Pass::low, std::min(15000.f, (1500 + 9000 * string.bright) * note.force * std::exp2(note.bright)));
        for (auto& sample : pluck) sample = finger(dice());
        const size_t place = size_t(double(length) * string.place);
        float mean = 0;
        for (size_t i = 0; i < length; ++i) mean += wire[i] = pluck[i] - pluck[(i + length - place) % length];
        for (auto& sample : wire) sample -= mean / float(length);
        float before = 0, in = 0, tuned = 0;
        for (size_t i = 0, at = 0; i < out.left.size(); ++i, at = at + 1 < length ? at + 1 : 0) {
            const float sample = keep * ((1 - damping) * wire[at] + damping * before);
            before = wire[at];
            // An all-pass filter adds the fraction of a sample that the wire's length lacks.
            tuned = tuning * (sample - tuned) + in, in = sample;
            wire[at] = tuned;
            const float released = float((double(i) / RATE - held) / string.release);
            out.left[i] = out.right[i] = tuned * note.force * edge(out, i) * fade_out(std::max(released, 0.f));
        }
        return out;
    };
}

Instrument drum(const Drum& patch) {
    return [patch](const Note& note, double, Dice& dice) {
        const float room = patch.room * (0.4f + 0.6f * note.force);
        Tape out(std::max({patch.to ? patch.ring : 0, patch.rustle, room ? room + 0.05f : 0}) + 0.001);
        Filter bottom, top, walls;
        bottom.set(Pass::high, patch.low, 0.2f), walls.set(Pass::low, 4500);
        top.set(Pass::low, std::min(17000.f, patch.high * (0.5f + 0.6f * note.force)));
        double phase = 0;
        const double higher = std::exp2(note.pitch / 12), place = 1 + 0.04 * dice();   // no two strokes on metal are alike
        for (size_t i = 0; i < out.left.size(); ++i) {
            const double time = double(i) / RATE;
            phase += higher * (patch.to + (patch.from - patch.to) * std::exp(-time / patch.fall)) / RATE;
            const float tone = patch.to ? float(std::sin(2 * PI * phase)) * fade_out(time / patch.ring) : 0;
            const double struck = time * place;
            const float clash = patch.metal ? sine(7219 * struck + 1.6 * sine(541.3 * struck) + 1.1 * sine(803.9 * struck)) : 0;
            const float middle = dice(), apart[2] = {dice(), dice()}, fade = fade_out(time / patch.rustle);
            const float hall = room ? 0.3f * patch.noise * float(std::clamp((room - time) / 0.04, 0., 1.) * std::min(1., time / 0.01)) : 0;
            float sides[2], echoes[2];
            for (int side : {0, 1}) {
                sides[side] = patch.noise * std::lerp(middle, apart[side], patch.width) + patch.metal * clash;
                echoes[side] = hall * apart[side];
            }
            bottom(sides[0], sides[1]), top(sides[0], sides[1]), walls(echoes[0], echoes[1]);
            for (int side : {0, 1}) {
                float sample = tone + sides[side] * fade + echoes[side];
                if (patch.drive) sample = soft(sample * (1 + patch.drive)) / (1 + patch.drive * 0.4f);
                (side ? out.right : out.left)[i] = sample * note.force * edge(out, i);
            }
        }
        return out;
    };
}

// ---- Work on a tape

void Filter::set(Pass pass, float hertz, float resonance, float db) {
    const float height = std::pow(10.f, db / 40), bent = float(std::tan(PI * std::min(hertz, RATE * 0.45f) / RATE));
    const float g = pass == Pass::shelf ? bent * std::sqrt(height) : bent;
    const float flat = 1.4142f * (1 - std::min(resonance, 0.97f)), k = pass == Pass::bell ? flat / height : flat;
    _a1 = 1 / (1 + g * (g + k)), _a2 = g * _a1, _a3 = g * _a2;
    switch (pass) {
        case Pass::low: _m0 = 0, _m1 = 0, _m2 = 1; break;
        case Pass::high: _m0 = 1, _m1 = -k, _m2 = -1; break;
        case Pass::bell: _m0 = 1, _m1 = k * (height * height - 1), _m2 = 0; break;
        case Pass::shelf: _m0 = height * height, _m1 = k * (1 - height) * height, _m2 = 1 - height * height; break;
    }
}

void filter(Tape& tape, Pass pass, const Curve& hertz, float resonance, float db) {
    Filter filter;
    each(tape, [&](float& l, float& r, long at) {
        if (at % 64 == 0) filter.set(pass, hertz.at(tape.bar(at), tape.bars), resonance, db);
        filter(l, r);
    });
}

void level(Tape& tape, const Curve& db) {
    each(tape, [&, gain = 1.f](float& l, float& r, long at) mutable {
        if (at % 64 == 0) gain = to_gain(db.at(tape.bar(at), tape.bars));
        l *= gain, r *= gain;
    });
}

void drive(Tape& tape, float amount) {
    each(tape, [&](float& l, float& r, long) { l = soft(l * amount) / amount, r = soft(r * amount) / amount; });
}

void chorus(Tape& tape, float depth_ms, float hertz, float share) {
    const float depth = depth_ms * RATE / 2000;
    const double turns = whole_turns(tape, hertz);
    Line left(depth * 2 + 400), right(depth * 2 + 400);
    each(tape, [&](float& l, float& r, long at) {
        left.write(l), right.write(r);
        const double turn = turns * double(at) / RATE;
        l = l * (1 - share * 0.3f) + share * left.read(depth * (1 + sine(turn)) + 350);
        r = r * (1 - share * 0.3f) + share * right.read(depth * (1 + sine(turn + 0.3)) + 350);
    });
}

void echo(Tape& tape, double seconds, float feedback, float share, float low, float high) {
    Line left(seconds * RATE), right(seconds * RATE);
    Filter bottom, top;
    bottom.set(Pass::high, low), top.set(Pass::low, high);
    each(tape, [&](float& l, float& r, long) {
        const float first = left.read(seconds * RATE - 1), second = right.read(seconds * RATE - 1);
        left.write(top(bottom((l + r) * 0.5f + second * feedback))), right.write(first);
        l += first * share, r += second * share;
    });
}

void limit(Tape& tape, float ceiling_db) {
    const float ceiling = to_gain(ceiling_db), recovery = 1 - std::exp(-1 / (0.08f * RATE)), ramp = 1 / (0.004f * RATE);
    const long size = long(tape.left.size());
    std::vector<float> gain(size);
    for (long i = 0; i < size; ++i) gain[i] = std::min(1.f, ceiling / std::max({std::abs(tape.left[i]), std::abs(tape.right[i]), 1e-9f}));
    float now = 1;                                 // twice around, so that a ring's end and start agree
    for (long i = 0; i < 2 * size; ++i) gain[i % size] = now = std::min(gain[i % size], now + (1 - now) * recovery);
    for (long i = 2 * size; i-- > 0;) gain[i % size] = now = std::min(gain[i % size], now + ramp);
    for (long i = 0; i < size; ++i) tape.left[i] *= gain[i], tape.right[i] *= gain[i];
}

Tape reverb(const Tape& dry, const Room& room) {
    constexpr int LINES = 8;
    constexpr float LENGTHS[LINES] = {1433, 1601, 1867, 2053, 2251, 2399, 2687, 2903}, SPREAD[] = {149, 211, 319, 431};
    const float size = std::clamp(0.6f + room.seconds * 0.25f, 0.6f, 1.7f);
    std::vector<Line> lines, spread[2], wait(2, Line(room.delay * RATE));
    float keep[LINES], dull[LINES] = {};
    double turns[LINES];
    for (int i = 0; i < LINES; ++i) {
        lines.emplace_back(LENGTHS[i] * size + 40);
        keep[i] = float(std::pow(10, -3 * LENGTHS[i] * size / RATE / room.seconds) / std::sqrt(LINES));
        turns[i] = whole_turns(dry, 0.31 + 0.07 * i);
    }
    for (int side : {0, 1})
        for (double length : SPREAD) spread[side].emplace_back(length + side * 17);
    Filter bottom;
    bottom.set(Pass::high, room.low);
    const float damping = 1 - std::exp(-2 * float(PI) * room.high / RATE);
    Tape wet = dry;
    each(wet, [&](float& l, float& r, long at) {
        float in[2] = {l, r};
        bottom(in[0], in[1]);
        for (int side : {0, 1}) {
            wait[side].write(in[side]);
            in[side] = wait[side].read(room.delay * RATE);
            for (size_t i = 0; i < spread[side].size(); ++i) {   // all-passes blur the first echoes
                const float old = spread[side][i].read(SPREAD[i] + side * 17 - 1), next = in[side] + old * 0.6f;
                spread[side][i].write(next), in[side] = old - next * 0.6f;
            }
        }
        float sound[LINES];
        for (int i = 0; i < LINES; ++i) {
            const float drift = 12 * (1 + sine(turns[i] * double(at) / RATE));
            dull[i] += (lines[i].read(LENGTHS[i] * size + drift) - dull[i]) * damping;
            sound[i] = dull[i];
        }
        l = sound[0] - sound[2] + sound[4] - sound[6] + 0.5f * (sound[1] - sound[5]);
        r = sound[1] - sound[3] + sound[5] - sound[7] + 0.5f * (sound[2] - sound[6]);
        for (int half : {1, 2, 4})                 // every line feeds every other (a Hadamard matrix)
            for (int i = 0; i < LINES; ++i)
                if (!(i & half)) { const float a = sound[i], b = sound[i + half]; sound[i] = a + b, sound[i + half] = a - b; }
        for (int i = 0; i < LINES; ++i) lines[i].write(sound[i] * keep[i] + in[i % 2] * 0.28f);
    });
    return wet;
}

float loudness(const Tape& tape) {                 // after ITU-R BS.1770
    const size_t size = tape.left.size(), tenth = RATE / 10;
    std::vector<double> blocks(size / tenth + 1);  // 0.4 s each, a new one every 0.1 s
    Filter head, low;
    head.set(Pass::shelf, 1682, 0, 4), low.set(Pass::high, 38, -0.414f);
    for (size_t start = 0; start < size; start += tenth) {
        double power = 0;
        for (size_t i = start; i < std::min(start + tenth, size); ++i) {
            float l = tape.left[i], r = tape.right[i];
            head(l, r), low(l, r);
            power += l * l + r * r;
        }
        for (size_t i = 0; i < 4 && i <= start / tenth; ++i) blocks[start / tenth - i] += power / double(4 * tenth);
    }
    const auto mean_above = [&](double gate) {
        double sum = 0, count = 1e-9;
        for (double block : blocks) if (block > gate) sum += block, ++count;
        return sum / count + 1e-12;
    };
    // Leaves out pauses: parts below -70 LUFS, then parts 10 below the mean.
    return float(-0.691 + 10 * std::log10(mean_above(mean_above(1.17e-7) / 10)));
}

void to_loudness(Tape& tape, float lufs, float ceiling_db) {
    for (int i = 0; i < 2; ++i) {                  // limiting takes a little away again
        const float gain = to_gain(lufs - loudness(tape));
        for (auto* side : {&tape.left, &tape.right}) for (auto& sample : *side) sample *= gain;
        limit(tape, ceiling_db);
    }
}
