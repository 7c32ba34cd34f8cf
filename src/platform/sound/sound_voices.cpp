#include "platform/sound/sound_voices.h"

namespace {

constexpr size_t AHEAD = 1 << 15;               // decoded frames of a long file: 0.7 s
constexpr float FULL_CHANGE_SECONDS = 0.005f;   // from silence to full volume

}

DecodedAhead::DecodedAhead(std::shared_ptr<const SoundData> sound, bool loop)
    : _sound(std::move(sound)), _loop(loop), _frames(AHEAD) {}

void DecodedAhead::fill() {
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

DecodedAhead::Result DecodedAhead::next(StereoFrame& frame) {
    const size_t read = _read.load(std::memory_order_relaxed);
    const bool ended = _ended.load(std::memory_order_acquire);   // first, so that the last frames aren't missed
    if (read == _written.load(std::memory_order_acquire)) return ended ? end : not_yet;
    frame = _frames[read % AHEAD];
    _read.store(read + 1, std::memory_order_release);
    return got;
}

bool Voice::fetch() {   // false: the decoder is late
    StereoFrame frame;
    if (ahead) {
        const auto result = ahead->next(frame);
        if (result == DecodedAhead::not_yet) return false;
        silence_after += result == DecodedAhead::end;
    } else {
        if (loop && next == sound->frames) next = 0;
        if (next < sound->frames) {
            const size_t at = size_t(next++) * size_t(sound->channels);
            frame = {
                float(sound->samples[at]) / 32768, float(sound->samples[at + size_t(sound->channels) - 1]) / 32768};
        } else ++silence_after;
    }
    std::rotate(around.begin(), around.begin() + 1, around.end());
    around[3] = frame;
    return true;
}

bool Voice::mix(SoundBlock& out, int rate) {   // false: nothing more will come
    const bool leaving = stopped.load(std::memory_order_relaxed), held = paused.load(std::memory_order_relaxed);
    const float target = leaving || held ? 0 : gain.load(std::memory_order_relaxed);
    if (!started) gain_now.now = target;   // no fading in, since the first sample of a knock counts
    const float most = 1 / (FULL_CHANGE_SECONDS * float(rate));
    const double step = double(sound->rate) / rate * double(pitch.load(std::memory_order_relaxed));
    int64_t played = 0;
    for (StereoFrame& frame : out) {
        if (gain_now.now == 0 && target == 0 && (leaving || held)) break;
        while (filled < 3) {
            if (!fetch()) return true;
            ++filled;
        }
        started = true;
        if (silence_after >= 3) return false;   // the last frame has been played
        const float t = float(part);
        const auto cubic = [t](float a, float b, float c, float d) {
            return b + t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a))) / 2;
        };
        const auto& [a, b, c, d] = around;
        const StereoFrame value =
            t == 0 ? b : StereoFrame{cubic(a.left, b.left, c.left, d.left), cubic(a.right, b.right, c.right, d.right)};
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
    if (on) cutoff += (wanted - cutoff) * 0.3f;   // a step of 20,000 Hz takes some milliseconds
    const float g = std::tan(TAU / 2 * cutoff / float(rate)), k = 1.41421356f, a = 1 / (1 + g * (g + k));
    const float most = 1 / (FULL_CHANGE_SECONDS * float(rate));
    for (StereoFrame& frame : sum) {
        // Two integrators, 12 dB an octave; stable while the cutoff moves.
        const StereoFrame high = frame + filter[1] * -1, band = (filter[0] + high * g) * a, low = filter[1] + band * g;
        filter[0] = band * 2 + filter[0] * -1;
        filter[1] = low * 2 + filter[1] * -1;
        const float wet = filter_now.toward(on ? 1 : 0, most);
        frame = low * wet + frame * (1 - wet);
    }
    for (StereoFrame& state : filter)
        if (state.peak() < 1e-15f) state = {};   // such tiny numbers are slow
}

void BusData::mix(SoundBlock& out, int rate) {
    quiet = touched ? 0 : quiet + 1;
    touched = false;
    if (quiet > int(HISTORY) / BLOCK) return;   // its spectrum is all silence by now
    const float most = 1 / (FULL_CHANGE_SECONDS * float(rate));
    const float side = pan.load(std::memory_order_relaxed);
    size_t at = heard.load(std::memory_order_relaxed);
    for (StereoFrame& frame : sum) {
        // Moves one side over to the other; both together stay equally loud
        if (const float p = pan_now.toward(side, most); p != 0) {
            const float a = std::abs(p), scale = 1 / std::sqrt(1 + a * a);
            float &near = p < 0 ? frame.left : frame.right, &far = p < 0 ? frame.right : frame.left;
            near = (near + a * far) * scale;
            far *= (1 - a) * scale;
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

void SoundLimiter::pass(SoundBlock& block) {
    constexpr float CEILING = 0.97f, RECOVERY = 0.002f;   // a block; full again after some 0.7 s
    const auto fitting = [](const SoundBlock& frames) {
        float peak = 0;
        for (const StereoFrame& frame : frames) peak = std::max(peak, frame.peak());
        return peak > CEILING ? CEILING / peak : 1;
    };
    const float from = gain, to = std::min({gain + RECOVERY, fitting(waiting), fitting(block)});
    for (int i = 0; i < BLOCK; ++i)
        waiting[size_t(i)] = waiting[size_t(i)] * (from + (to - from) * float(i + 1) / BLOCK);
    gain = to;
    std::swap(waiting, block);
}
