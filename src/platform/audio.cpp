// Who does what: the main thread makes voices and buses, sets their atomic values and hands them over in a queue
// without locks. The mixer, called by the device's thread or by the clock, owns all other values of what it was
// given, and tells when it has let go of it; then the main thread frees it. A third thread decodes long files ahead.
#include "platform/audio.h"
#include "base/clock.h"
#include "base/frame.h"
#include "base/log.h"
#include "platform/files.h"
#include "platform/sound_files.h"
#include <SDL.h>
#include <algorithm>
#include <array>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <kiss_fft.h>
#include <mutex>
#include <thread>

namespace {

constexpr int BLOCK = 64;                          // frames mixed at once
constexpr int CLOCK_RATE = 44100;
constexpr size_t AHEAD = 1 << 15;                  // decoded frames of a long file: 0.7 s
constexpr size_t HISTORY = 1 << 13;                // frames that a spectrum can look back
constexpr int FFT = 2048;
constexpr float SPECTRUM_SECONDS = 0.12f;
constexpr float FULL_CHANGE_SECONDS = 0.005f;      // from silence to full volume

struct Frame {
    float left = 0, right = 0;
    Frame operator+(Frame o) const { return {left + o.left, right + o.right}; }
    Frame operator*(float k) const { return {left * k, right * k}; }
    float peak() const { return std::max(std::abs(left), std::abs(right)); }
};
using Block = std::array<Frame, BLOCK>;

float to_gain(float db) { return db <= -80 ? 0 : std::pow(10.f, std::min(db, 24.f) / 20); }

struct Gliding {                                   // follows a value without jumps
    float now = 1;
    float toward(float target, float most) { return now += std::clamp(target - now, -most, most); }
};

// Decoded by one thread, played by another.
class Ahead {
public:
    Ahead(std::shared_ptr<const SoundData> sound, bool loop) : _sound(std::move(sound)), _loop(loop), _frames(AHEAD) {}

    void fill() {
        if (_ended) return;
        size_t written = _written.load(std::memory_order_relaxed);
        if (written - _read.load(std::memory_order_acquire) > AHEAD / 2) return;
        if (!_reader) _reader = open_sound_reader(*_sound);
        while (size_t room = AHEAD - (written - _read.load(std::memory_order_acquire))) {
            const size_t at = written % AHEAD;
            room = std::min({room, AHEAD - at, size_t(4096)});
            const int got = _reader->read(&_frames[at].left, int(room));
            if (got > 0) {
                _since_start += got;
                _written.store(written += size_t(got), std::memory_order_release);
            } else if (_loop && _since_start > 0 && _reader->rewind()) _since_start = 0;
            else {
                _ended.store(true, std::memory_order_release);
                return;
            }
        }
    }
    enum Result { got, end, not_yet };
    Result next(Frame& frame) {
        const size_t read = _read.load(std::memory_order_relaxed);
        const bool ended = _ended.load(std::memory_order_acquire);   // before looking how much there is
        if (read == _written.load(std::memory_order_acquire)) return ended ? end : not_yet;
        frame = _frames[read % AHEAD];
        _read.store(read + 1, std::memory_order_release);
        return got;
    }

private:
    std::shared_ptr<const SoundData> _sound;
    const bool _loop;
    std::unique_ptr<SoundReader> _reader;
    int64_t _since_start = 0;
    std::vector<Frame> _frames;
    std::atomic<size_t> _written = 0, _read = 0;
    std::atomic<bool> _ended = false;
};

}

struct BusData {
    std::shared_ptr<BusData> into;
    std::atomic<float> gain = 1, pan = 0, low_pass = 0;
    std::atomic<bool> let_go = false;
    bool going = false;                            // the main thread's

    Block sum{};                                   // from here on the mixer's
    bool touched = false;
    int quiet = 0;                                 // blocks without a voice
    Gliding gain_now, pan_now{0}, filter_now{0};
    float cutoff = 0;
    std::array<Frame, 2> filter{};

    std::array<std::atomic<float>, HISTORY> left{}, right{};   // written by the mixer, read for spectra
    std::atomic<size_t> heard = 0;

    struct Spectrum { int64_t frame = -1; std::array<Vec2, FFT / 2 + 1> bins{}; } spectrum;   // the main thread's

    void mix(Block& out, int rate);
    void filter_block(int rate);
};

struct Voice {
    std::shared_ptr<const SoundData> sound;
    bool loop = false;
    std::shared_ptr<BusData> bus_held{};           // the main thread's
    std::unique_ptr<Ahead> ahead{};                // of a long file

    std::atomic<BusData*> bus = nullptr;
    std::atomic<float> gain = 1, pitch = 1;
    std::atomic<bool> stopped = false, paused = false, over = false;
    std::atomic<int64_t> position = 0;             // frames played since the start

    int64_t next = 0;                              // from here on the mixer's
    int silence_after = 0;                         // frames that were asked for behind the end
    int filled = 0;
    double part = 0;                               // between the second and the third of `around`
    std::array<Frame, 4> around{};
    Gliding gain_now;
    bool started = false;

    bool fetch();
    bool mix(Block& out, int rate);
};

bool Voice::fetch() {                              // false: the decoder is late
    Frame frame;
    if (ahead) {
        const auto result = ahead->next(frame);
        if (result == Ahead::not_yet) return false;
        silence_after += result == Ahead::end;
    } else {
        if (loop && next == sound->frames) next = 0;
        if (next < sound->frames) {
            const size_t at = size_t(next++) * size_t(sound->channels);
            frame = {float(sound->samples[at]) / 32768, float(sound->samples[at + size_t(sound->channels) - 1]) / 32768};
        } else ++silence_after;
    }
    std::rotate(around.begin(), around.begin() + 1, around.end());
    around[3] = frame;
    return true;
}

bool Voice::mix(Block& out, int rate) {            // false: nothing more will come
    const bool leaving = stopped.load(std::memory_order_relaxed), held = paused.load(std::memory_order_relaxed);
    const float target = leaving || held ? 0 : gain.load(std::memory_order_relaxed);
    if (!started) gain_now.now = target;           // the first sample of a knock counts
    const float most = 1 / (FULL_CHANGE_SECONDS * float(rate));
    const double step = double(sound->rate) / rate * double(pitch.load(std::memory_order_relaxed));
    int64_t played = 0;
    for (Frame& frame : out) {
        if (gain_now.now == 0 && target == 0 && (leaving || held)) break;
        while (filled < 3) {
            if (!fetch()) return true;
            ++filled;
        }
        started = true;
        if (silence_after >= 3) return false;      // the last frame has been played
        const float t = float(part);
        const auto cubic = [t](float a, float b, float c, float d) {
            return b + t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a))) / 2;
        };
        const auto& [a, b, c, d] = around;
        const Frame value = t == 0 ? b : Frame{cubic(a.left, b.left, c.left, d.left), cubic(a.right, b.right, c.right, d.right)};
        frame = frame + value * gain_now.toward(target, most);
        for (part += step; part >= 1; part -= 1) {
            if (!fetch()) {
                part = 0;
                break;
            }
            ++played;
        }
    }
    position.fetch_add(played, std::memory_order_relaxed);
    return !(leaving && gain_now.now == 0);
}

void BusData::filter_block(int rate) {
    const float wanted = low_pass.load(std::memory_order_relaxed), highest = 0.45f * float(rate);
    const bool on = wanted > 0 && wanted < highest;
    if (!on && filter_now.now == 0) return;
    if (filter_now.now == 0) {
        filter = {};
        cutoff = wanted;
    }
    if (on) cutoff += (wanted - cutoff) * 0.3f;    // a step of 20,000 Hz takes some milliseconds
    const float g = std::tan(TAU / 2 * cutoff / float(rate)), k = 1.41421356f, a = 1 / (1 + g * (g + k));
    const float most = 1 / (FULL_CHANGE_SECONDS * float(rate));
    for (Frame& frame : sum) {
        // Two integrators, 12 dB an octave; stable while the cutoff moves.
        const Frame high = frame + filter[1] * -1, band = (filter[0] + high * g) * a, low = filter[1] + band * g;
        filter[0] = band * 2 + filter[0] * -1;
        filter[1] = low * 2 + filter[1] * -1;
        const float wet = filter_now.toward(on ? 1 : 0, most);
        frame = low * wet + frame * (1 - wet);
    }
    for (Frame& state : filter)
        if (state.peak() < 1e-15f) state = {};     // such tiny numbers are slow
}

void BusData::mix(Block& out, int rate) {
    quiet = touched ? 0 : quiet + 1;
    touched = false;
    if (quiet > int(HISTORY) / BLOCK) return;      // its spectrum is all silence by now
    const float most = 1 / (FULL_CHANGE_SECONDS * float(rate));
    const float side = pan.load(std::memory_order_relaxed);
    size_t at = heard.load(std::memory_order_relaxed);
    for (Frame& frame : sum) {
        if (const float p = pan_now.toward(side, most); p != 0) {   // one side moves over to the other, equally loud in all
            const float a = std::abs(p), scale = 1 / std::sqrt(1 + a * a);
            frame = p < 0 ? Frame{frame.left + a * frame.right, (1 - a) * frame.right} * scale : Frame{(1 - a) * frame.left, frame.right + a * frame.left} * scale;
        }
        left[at % HISTORY].store(frame.left, std::memory_order_relaxed);
        right[at % HISTORY].store(frame.right, std::memory_order_relaxed);
        ++at;
    }
    heard.store(at, std::memory_order_release);
    filter_block(rate);
    const float loud = gain.load(std::memory_order_relaxed);
    for (int i = 0; i < BLOCK; ++i) out[size_t(i)] = out[size_t(i)] + sum[size_t(i)] * gain_now.toward(loud, most);
    sum = {};
}

namespace {

// The output never exceeds full scale: each block's gain is known before the block before it has ended.
struct Limiter {
    Block waiting{};
    float gain = 1;

    void pass(Block& block) {
        constexpr float CEILING = 0.97f, RECOVERY = 0.002f;   // a block; full again after some 0.7 s
        const auto fitting = [](const Block& frames) {
            float peak = 0;
            for (const Frame& frame : frames) peak = std::max(peak, frame.peak());
            return peak > CEILING ? CEILING / peak : 1;
        };
        const float from = gain, to = std::min({gain + RECOVERY, fitting(waiting), fitting(block)});
        for (int i = 0; i < BLOCK; ++i) waiting[size_t(i)] = waiting[size_t(i)] * (from + (to - from) * float(i + 1) / BLOCK);
        gain = to;
        std::swap(waiting, block);
    }
};

struct Order { Voice* voice; BusData* bus; bool drop; };

class Mixer {
public:
    // For the main thread

    void add(std::shared_ptr<Voice> voice) {
        constexpr size_t MOST_VOICES = 200;
        if (_voices.size() >= MOST_VOICES) {
            voice->over = true;
            return;
        }
        _orders.push_back({voice.get(), nullptr, false});
        if (voice->ahead) {
            const std::lock_guard guard(_decoding);
            _long.push_back(voice);
            _wake.notify_one();
        }
        _voices.push_back(std::move(voice));
        _hand_over();
    }
    void add(std::shared_ptr<BusData> bus) {
        _orders.push_back({nullptr, bus.get(), false});
        _buses.push_back(std::move(bus));
        _hand_over();
    }
    void poll() {
        _look_for_device();
        const auto is_over = [](const auto& voice) { return voice->over.load(std::memory_order_acquire); };
        if (!_device) {
            _follow_clock();
            std::erase_if(_long, is_over);         // nobody else decodes then
        }
        std::erase_if(_voices, is_over);
        for (const auto& bus : _buses)
            if (bus.use_count() == 1 && !std::exchange(bus->going, true)) _orders.push_back({nullptr, bus.get(), true});
        std::erase_if(_buses, [](const auto& bus) { return bus->let_go.load(std::memory_order_acquire); });
        _hand_over();
    }
    void open() {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
            log_info("No sound: %s", SDL_GetError());
            return;
        }
        SDL_AddEventWatch(_on_event, this);
        _opened = true;
        _start_device();
    }
    void close() {
        if (!std::exchange(_opened, false)) return;
        SDL_DelEventWatch(_on_event, this);
        _stop_device();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    std::vector<float> take() {
        _recording = true;
        return std::exchange(_recorded, {});
    }
    int rate() const { return _rate; }

private:
    void _start_device() {
        SDL_AudioSpec wanted{}, given{};
        wanted.freq = CLOCK_RATE;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 2;
        wanted.samples = 512;                      // 12 ms: keys are answered by sounds
        wanted.userdata = this;
        wanted.callback = [](void* self, uint8_t* bytes, int size) {
            static_cast<Mixer*>(self)->_mix(reinterpret_cast<Frame*>(bytes), size / int(sizeof(Frame)));
        };
        _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, SDL_AUDIO_ALLOW_FREQUENCY_CHANGE | SDL_AUDIO_ALLOW_SAMPLES_CHANGE);
        if (!_device) {
            log_info("No sound device: %s", SDL_GetError());
            return;
        }
        _rate = given.freq;
        _decoder = std::thread([this] { _decode(); });
        SDL_PauseAudioDevice(_device, 0);
    }
    void _stop_device() {
        if (!_device) return;
        SDL_CloseAudioDevice(_device);
        _device = 0;
        _rate = CLOCK_RATE;
        _mixed_until = now_us();
        {
            const std::lock_guard guard(_decoding);
            _end = true;
            _wake.notify_one();
        }
        _decoder.join();
        _end = false;
    }
    static int _on_event(void* self, SDL_Event* event) {   // headphones come and go; any thread may tell
        if ((event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED) && !event->adevice.iscapture) static_cast<Mixer*>(self)->_devices_changed = true;
        return 0;
    }
    void _look_for_device() {
        if (!_devices_changed.exchange(false) || !_opened) return;
        if (_device && SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED) return;
        _stop_device();
        _start_device();
    }
    void _hand_over() {
        while (!_orders.empty()) {
            const size_t written = _written.load(std::memory_order_relaxed);
            if (written - _read.load(std::memory_order_acquire) == _queue.size()) return;   // the rest with the next frame
            _queue[written % _queue.size()] = _orders.front();
            _orders.pop_front();
            _written.store(written + 1, std::memory_order_release);
        }
    }
    void _follow_clock() {
        constexpr int64_t MOST_US = 1'000'000;     // after a stall the rest is left out
        const int64_t now = now_us();
        if (now < _mixed_until) _mixed_until = now;   // a test began
        _mixed_until = std::max(_mixed_until, now - MOST_US);
        if (_voices.empty() && !_recording && _quiet_us > MOST_US) {
            _mixed_until = now;
            return;
        }
        const int64_t frames = (now - _mixed_until) * CLOCK_RATE / 1'000'000;
        _quiet_us = _voices.empty() ? _quiet_us + now - _mixed_until : 0;
        _mixed_until += frames * 1'000'000 / CLOCK_RATE;
        std::vector<Frame> out(size_t(std::max<int64_t>(frames, 0)));
        _mix(out.data(), int(out.size()));
        constexpr size_t MOST_RECORDED = size_t(CLOCK_RATE) * 2 * 120;
        if (!_recording || _recorded.size() > MOST_RECORDED) return;
        for (const Frame& frame : out) _recorded.insert(_recorded.end(), {frame.left, frame.right});
    }

    // For the thread that decodes

    void _decode() {
        std::unique_lock guard(_decoding);
        while (!_end) {
            const auto all = _long;
            guard.unlock();
            for (const auto& voice : all)
                if (!voice->over) voice->ahead->fill();
            guard.lock();
            std::erase_if(_long, [](const auto& voice) { return voice->over.load(); });
            if (_long.empty()) _wake.wait(guard, [this] { return _end || !_long.empty(); });
            else if (_long.size() == all.size()) _wake.wait_for(guard, std::chrono::milliseconds(50));
        }
    }

    // For whoever mixes

    void _mix(Frame* out, int count) {
        while (count > 0) {
            if (_left == 0) {
                _mix_block();
                _left = BLOCK;
            }
            const int now = std::min(count, _left);
            std::copy_n(_block.begin() + (BLOCK - _left), now, out);
            out += now;
            count -= now;
            _left -= now;
        }
    }
    void _mix_block() {
        _take_orders();
        _block = {};
        const bool by_clock = !_device;
        for (size_t i = 0; i < _mixed.size();) {
            Voice& voice = *_mixed[i];
            if (by_clock && voice.ahead) voice.ahead->fill();
            BusData* bus = voice.bus.load(std::memory_order_acquire);
            if (bus) bus->touched = true;
            if (voice.mix(bus ? bus->sum : _block, _rate)) {
                ++i;
                continue;
            }
            _mixed[i] = _mixed.back();
            _mixed.pop_back();
            voice.over.store(true, std::memory_order_release);   // from here on it may be gone
        }
        for (size_t i = _mixed_buses.size(); i-- > 0;) {   // a bus is always younger than the one it leads into
            BusData& bus = *_mixed_buses[i];
            if (bus.into && (bus.touched || bus.quiet < int(HISTORY) / BLOCK)) bus.into->touched = true;
            bus.mix(bus.into ? bus.into->sum : _block, _rate);
        }
        _limiter.pass(_block);
    }
    void _take_orders() {
        size_t read = _read.load(std::memory_order_relaxed);
        for (; read != _written.load(std::memory_order_acquire); _read.store(++read, std::memory_order_release)) {
            const Order order = _queue[read % _queue.size()];
            if (order.voice) _mixed.push_back(order.voice);
            else if (!order.drop) _mixed_buses.push_back(order.bus);
            else {
                std::erase(_mixed_buses, order.bus);
                order.bus->let_go.store(true, std::memory_order_release);
            }
        }
    }

    std::vector<std::shared_ptr<Voice>> _voices;   // the main thread's, as all down to _quiet_us
    std::vector<std::shared_ptr<BusData>> _buses;
    std::deque<Order> _orders;
    SDL_AudioDeviceID _device = 0;
    bool _opened = false;
    std::atomic<bool> _devices_changed = false;
    bool _recording = false;
    std::vector<float> _recorded;
    int64_t _mixed_until = 0, _quiet_us = 2'000'000;

    std::array<Order, 512> _queue{};
    std::atomic<size_t> _written = 0, _read = 0;

    std::mutex _decoding;                          // the mixer never takes it
    std::condition_variable _wake;
    std::vector<std::shared_ptr<Voice>> _long;
    bool _end = false;
    std::thread _decoder;

    int _rate = CLOCK_RATE;                        // from here on the mixer's
    std::vector<Voice*> _mixed = with_room<Voice*>();
    std::vector<BusData*> _mixed_buses = with_room<BusData*>();
    Block _block{};
    int _left = 0;
    Limiter _limiter;

    template <class T> static std::vector<T> with_room() {   // it must not ask for memory later
        std::vector<T> items;
        items.reserve(256);
        return items;
    }
};

Mixer& mixer() {
    static Mixer& only = *new Mixer;               // players of other files may end after it would
    return only;
}
Owner program;
const Wait polling = each_poll(&program, [] { mixer().poll(); });

}

Sound::Sound(std::span<const int16_t> samples, int rate) {
    if (samples.empty() || rate <= 0) return;
    _data = std::make_shared<SoundData>(SoundData{rate, 1, int64_t(samples.size()), {samples.begin(), samples.end()}});
}
float Sound::seconds() const { return _data ? float(double(_data->frames) / _data->rate) : 0; }

Sound load_sound(std::string_view path) {
    Sound sound;
    if (auto file = read_file(path)) {
        sound._data = read_sound(std::move(*file));
        if (!sound) log_warning("%s is no sound", path);
    }
    return sound;
}

Bus::Bus(Bus* into) : _data(std::make_shared<BusData>()) {
    if (into) _data->into = into->_data;
    mixer().add(_data);
}
void Bus::set_db(float db) { _data->gain = to_gain(db); }
void Bus::set_pan(float pan) { _data->pan = std::clamp(pan, -1.f, 1.f); }
void Bus::set_low_pass(float hz) { _data->low_pass = hz; }

namespace {

void update_spectrum(BusData& bus, int rate) {
    static const kiss_fft_cfg plan = kiss_fft_alloc(FFT, 0, nullptr, nullptr);
    static const auto window = [] {
        std::array<float, FFT> values;
        for (int i = 0; i < FFT; ++i) values[size_t(i)] = (1 - std::cos(TAU * float(i) / FFT)) * 2 / FFT;   // a full sine gives 1
        return values;
    }();
    constexpr int WINDOWS = 3;
    bus.spectrum = {frame_number(), {}};
    const size_t end = bus.heard.load(std::memory_order_acquire), length = std::min(size_t(SPECTRUM_SECONDS * float(rate)), HISTORY - 1024);
    for (size_t part = 0; part < WINDOWS; ++part) {
        const size_t start = end - length + part * (length - FFT) / (WINDOWS - 1);
        std::array<kiss_fft_cpx, FFT> in, out;
        for (size_t i = 0; i < FFT; ++i) {
            const size_t at = (start + i) % HISTORY;
            in[i] = {bus.left[at].load(std::memory_order_relaxed) * window[i], bus.right[at].load(std::memory_order_relaxed) * window[i]};
        }
        kiss_fft(plan, in.data(), out.data());     // both at once: left as the real part, right as the imaginary one
        for (size_t i = 0; i <= FFT / 2; ++i) {
            const auto &a = out[i], &b = out[(FFT - i) % FFT];
            Vec2& bin = bus.spectrum.bins[i];
            bin.x = std::max(bin.x, std::hypot(a.r + b.r, a.i - b.i) / 2);
            bin.y = std::max(bin.y, std::hypot(a.i + b.i, b.r - a.r) / 2);
        }
    }
}

}

Vec2 Bus::peak(float low_hz, float high_hz) const {
    const int rate = mixer().rate();
    if (_data->spectrum.frame != frame_number()) update_spectrum(*_data, rate);
    const auto bin = [rate](float hz) { return std::clamp(int(std::lround(hz * FFT / float(rate))), 0, FFT / 2); };
    Vec2 peak;
    for (int i = bin(low_hz); i <= bin(high_hz); ++i) {
        peak.x = std::max(peak.x, _data->spectrum.bins[size_t(i)].x);
        peak.y = std::max(peak.y, _data->spectrum.bins[size_t(i)].y);
    }
    return peak;
}

Player& Player::operator=(Player&& other) {
    stop();
    _voice = std::move(other._voice);
    _bus = std::move(other._bus);
    _db = other._db;
    _pitch = other._pitch;
    return *this;
}

void Player::_start(const Sound& sound, bool loop) {
    stop();
    if (!sound) return;
    _voice = std::make_shared<Voice>();
    _voice->sound = sound._data;
    _voice->loop = loop;
    _voice->bus_held = _bus;
    if (sound._data->file) _voice->ahead = std::make_unique<Ahead>(sound._data, loop);
    _voice->bus = _bus.get();
    _voice->gain = to_gain(_db);
    _voice->pitch = _pitch;
    mixer().add(_voice);
}
void Player::play(const Sound& sound) { _start(sound, false); }
void Player::loop(const Sound& sound) { _start(sound, true); }
void Player::stop() {
    if (_voice) _voice->stopped = true;
    _voice = nullptr;
}
void Player::set_paused(bool paused) {
    if (_voice) _voice->paused = paused;
}
bool Player::playing() const { return _voice && !_voice->over; }
int Player::remaining_ms() const {
    if (!playing()) return 0;
    const SoundData& sound = *_voice->sound;
    const int64_t played = _voice->loop ? _voice->position % sound.frames : std::min<int64_t>(_voice->position, sound.frames);
    return int(double(sound.frames - played) * 1000 / sound.rate / double(_pitch));
}
float Player::at() const { return _voice ? float(double(_voice->position) / _voice->sound->rate) : 0; }
void Player::set_bus(Bus& bus) {
    _bus = bus._data;
    if (!_voice) return;
    _voice->bus.store(_bus.get(), std::memory_order_release);
    _voice->bus_held = _bus;                       // the old one is let go of behind this in the queue
}
void Player::set_db(float db) {
    _db = db;
    if (_voice) _voice->gain = to_gain(db);
}
void Player::set_pitch(float pitch) {
    _pitch = std::clamp(pitch, 0.01f, 16.f);
    if (_voice) _voice->pitch = _pitch;
}

void open_sound() { mixer().open(); }
void close_sound() { mixer().close(); }
std::vector<float> take_sound() { return mixer().take(); }
