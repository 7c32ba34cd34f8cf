// Who does what: the main thread makes voices and buses, sets their atomic values and hands them over in a queue
// without locks. The mixer, called by the device's thread or by the clock, tells when it has let go of one; then the
// main thread frees it. A third thread decodes long files ahead; the browser has none, there the mixer does it too.
#include "platform/sound/audio.h"
#include "base/clock.h"
#include "base/frame.h"
#include "base/frame_loop.h"
#include "base/log.h"
#include "platform/system/files.h"
#include "platform/sound/sound_voices.h"
#include <SDL.h>
#include <condition_variable>
#include <deque>
#include <kiss_fft.h>
#include <mutex>
#include <thread>

namespace {

constexpr int CLOCK_RATE = 44100;
#ifdef __EMSCRIPTEN__
constexpr bool THREADS = false;   // the device calls between two frames, and not before the first key or click
constexpr int SAMPLES = 2048;
#else
constexpr bool THREADS = true;
constexpr int SAMPLES = 512;   // 12 ms, so that a key's sound comes at once
#endif

float to_gain(float db) { return db <= -80 ? 0 : std::pow(10.f, std::min(db, 24.f) / 20); }

struct Order {
    Voice* voice;
    BusData* bus;
    bool drop;
};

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
        if (!_device || (!THREADS && now_us() - _called > 500'000)) _follow_clock();
        if (!_device || !THREADS) std::erase_if(_long, is_over);   // nobody else decodes then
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
        wanted.samples = SAMPLES;
        wanted.userdata = this;
        wanted.callback = [](void* self, uint8_t* bytes, int size) {
            Mixer& mixer = *static_cast<Mixer*>(self);
            mixer._mix(reinterpret_cast<StereoFrame*>(bytes), size / int(sizeof(StereoFrame)));
            if (!THREADS) mixer._mixed_until = mixer._called = now_us();
        };
        _device = SDL_OpenAudioDevice(
            nullptr, 0, &wanted, &given, SDL_AUDIO_ALLOW_FREQUENCY_CHANGE | SDL_AUDIO_ALLOW_SAMPLES_CHANGE);
        _retry_us = now_us() + 3'000'000;
        if (!_device) {
            if (!_had_device) log_info("No sound device: %s", SDL_GetError());
            return;
        }
        _had_device = true;
        _rate = given.freq;
        if (THREADS) _decoder = std::thread([this] { _decode(); });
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
        if (THREADS) _decoder.join();
        _end = false;
    }
    static int _on_event(void* self, SDL_Event* event) {   // headphones come and go; any thread may tell
        const bool changed = event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED;
        if (changed && !event->adevice.iscapture) static_cast<Mixer*>(self)->_devices_changed = true;
        return 0;
    }
    void _look_for_device() {
        // A sound server that starts anew tells nobody
        const bool lost = _had_device && !_device && now_us() >= _retry_us;
        if ((!_devices_changed.exchange(false) && !lost) || !_opened) return;
        if (_device && SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED) return;
        _stop_device();
        _start_device();
    }
    void _hand_over() {
        while (!_orders.empty()) {
            const size_t written = _written.load(std::memory_order_relaxed);
            // The queue is full: the rest follows with the next frame
            if (written - _read.load(std::memory_order_acquire) == _queue.size()) return;
            _queue[written % _queue.size()] = _orders.front();
            _orders.pop_front();
            _written.store(written + 1, std::memory_order_release);
        }
    }
    void _follow_clock() {
        constexpr int64_t MOST_US = 1'000'000;   // after a stall the rest is left out
        const int64_t now = now_us();
        if (now < _mixed_until) _mixed_until = now;   // a test began, and set the clock back
        _mixed_until = std::max(_mixed_until, now - MOST_US);
        if (_voices.empty() && !_recording && _quiet_us > MOST_US) {
            _mixed_until = now;
            return;
        }
        const int64_t frames = (now - _mixed_until) * _rate / 1'000'000;
        _quiet_us = _voices.empty() ? _quiet_us + now - _mixed_until : 0;
        _mixed_until += frames * 1'000'000 / _rate;
        std::vector<StereoFrame> out(size_t(std::max<int64_t>(frames, 0)));
        _mix(out.data(), int(out.size()));
        constexpr size_t MOST_RECORDED = size_t(CLOCK_RATE) * 2 * 120;
        if (!_recording || _recorded.size() > MOST_RECORDED) return;
        for (const StereoFrame& frame : out) _recorded.insert(_recorded.end(), {frame.left, frame.right});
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

    void _mix(StereoFrame* out, int count) {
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
        const bool decodes = !_device || !THREADS;
        for (size_t i = 0; i < _mixed.size();) {
            Voice& voice = *_mixed[i];
            if (decodes && voice.ahead) voice.ahead->fill();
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
    bool _opened = false, _had_device = false;
    int64_t _retry_us = 0;
    std::atomic<bool> _devices_changed = false;
    bool _recording = false;
    std::vector<float> _recorded;
    int64_t _mixed_until = 0, _quiet_us = 2'000'000;
    int64_t _called = 0;   // without threads: when the device last asked for sound

    std::array<Order, 512> _queue{};
    std::atomic<size_t> _written = 0, _read = 0;

    std::mutex _decoding;   // the mixer never takes it
    std::condition_variable _wake;
    std::vector<std::shared_ptr<Voice>> _long;
    bool _end = false;
    std::thread _decoder;

    int _rate = CLOCK_RATE;   // members from here on belong to the mixer
    std::vector<Voice*> _mixed = with_room<Voice*>();
    std::vector<BusData*> _mixed_buses = with_room<BusData*>();
    SoundBlock _block{};
    int _left = 0;
    SoundLimiter _limiter;

    template <class T> static std::vector<T> with_room() {   // room for all: the mixer may not ask for memory
        std::vector<T> items;
        items.reserve(256);
        return items;
    }
};

Mixer& mixer() {
    static Mixer& only = *new Mixer;   // never destroyed, because players in other files may end later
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

constexpr int FFT = BusData::FFT;
constexpr float SPECTRUM_SECONDS = 0.12f;

void update_spectrum(BusData& bus, int rate) {
    static const kiss_fft_cfg plan = kiss_fft_alloc(FFT, 0, nullptr, nullptr);
    static const auto window = [] {
        std::array<float, FFT> values;
        // A full sine gives 1
        for (int i = 0; i < FFT; ++i) values[size_t(i)] = (1 - std::cos(TAU * float(i) / FFT)) * 2 / FFT;
        return values;
    }();
    constexpr int WINDOWS = 3;
    bus.spectrum = {frame_number(), {}};
    const size_t end = bus.heard.load(std::memory_order_acquire),
                 length = std::min(size_t(SPECTRUM_SECONDS * float(rate)), HISTORY - 1024);
    for (size_t part = 0; part < WINDOWS; ++part) {
        const size_t start = end - length + part * (length - FFT) / (WINDOWS - 1);
        std::array<kiss_fft_cpx, FFT> in, out;
        for (size_t i = 0; i < FFT; ++i) {
            const size_t at = (start + i) % HISTORY;
            in[i] = {bus.left[at].load(std::memory_order_relaxed) * window[i],
                bus.right[at].load(std::memory_order_relaxed) * window[i]};
        }
        kiss_fft(plan, in.data(), out.data());   // both at once: left as the real part, right as the imaginary one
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
    if (sound._data->file) _voice->ahead = std::make_unique<DecodedAhead>(sound._data, loop);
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
    const int64_t played =
        _voice->loop ? _voice->position % sound.frames : std::min<int64_t>(_voice->position, sound.frames);
    return int(double(sound.frames - played) * 1000 / sound.rate / double(_pitch));
}
float Player::at() const { return _voice ? float(double(_voice->position) / _voice->sound->rate) : 0; }
void Player::set_bus(Bus& bus) {
    _bus = bus._data;
    if (!_voice) return;
    _voice->bus.store(_bus.get(), std::memory_order_release);
    _voice->bus_held = _bus;   // the old bus is freed through the queue, so the mixer sees this change first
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
