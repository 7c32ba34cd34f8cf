// What makes sound, block by block: voices play into buses, buses into others. Atomic values are set by the main
// thread at any time; all others belong to whoever mixes, who never waits and asks for no memory.
#pragma once
#include "base/geometry.h"
#include "platform/sound/sound_files.h"
#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>

constexpr int BLOCK = 64;             // frames mixed at once
constexpr size_t HISTORY = 1 << 13;   // frames that a spectrum can look back

struct StereoFrame {
    float left = 0, right = 0;
    StereoFrame operator+(StereoFrame o) const { return {left + o.left, right + o.right}; }
    StereoFrame operator*(float k) const { return {left * k, right * k}; }
    float peak() const { return std::max(std::abs(left), std::abs(right)); }
};
using SoundBlock = std::array<StereoFrame, BLOCK>;

struct GlidingValue {   // follows a value without jumps
    float now = 1;
    float toward(float target, float most) { return now += std::clamp(target - now, -most, most); }
};

// Decoded by one thread, played by another.
class DecodedAhead {
public:
    DecodedAhead(std::shared_ptr<const SoundData> sound, bool loop);
    void fill();   // called by the decoding thread

    enum Result { got, end, not_yet };
    Result next(StereoFrame& frame);   // called by the playing thread

private:
    std::shared_ptr<const SoundData> _sound;
    const bool _loop;
    std::unique_ptr<SoundReader> _reader;
    int64_t _since_start = 0;
    std::vector<StereoFrame> _frames;
    std::atomic<size_t> _written = 0, _read = 0;
    std::atomic<bool> _ended = false;
};

struct BusData {
    static constexpr int FFT = 2048;

    std::shared_ptr<BusData> into;
    std::atomic<float> gain = 1, pan = 0, low_pass = 0;
    std::atomic<bool> let_go = false;
    bool going = false;   // the main thread's

    SoundBlock sum{};   // members from here on belong to the mixer
    bool touched = false;
    int quiet = 0;   // blocks without a voice
    GlidingValue gain_now, pan_now{0}, filter_now{0};
    float cutoff = 0;
    std::array<StereoFrame, 2> filter{};

    std::array<std::atomic<float>, HISTORY> left{}, right{};   // written by the mixer, read for spectra
    std::atomic<size_t> heard = 0;

    // the main thread's
    struct Spectrum {
        int64_t frame = -1;
        std::array<Vec2, FFT / 2 + 1> bins{};
    } spectrum;

    void mix(SoundBlock& out, int rate);
    void filter_block(int rate);
};

struct Voice {
    std::shared_ptr<const SoundData> sound;
    bool loop = false;
    std::shared_ptr<BusData> bus_held{};     // the main thread's
    std::unique_ptr<DecodedAhead> ahead{};   // of a long file

    std::atomic<BusData*> bus = nullptr;
    std::atomic<float> gain = 1, pitch = 1;
    std::atomic<bool> stopped = false, paused = false, over = false;
    std::atomic<int64_t> position = 0;   // frames played since the start

    int64_t next = 0;        // members from here on belong to the mixer
    int silence_after = 0;   // frames that were asked for behind the end
    int filled = 0;
    double part = 0;   // between the second and the third of `around`
    std::array<StereoFrame, 4> around{};
    GlidingValue gain_now;
    bool started = false;

    bool fetch();
    bool mix(SoundBlock& out, int rate);
};

// The output never exceeds full scale: each block's gain is known before the block before it has ended.
struct SoundLimiter {
    SoundBlock waiting{};
    float gain = 1;

    void pass(SoundBlock& block);
};
