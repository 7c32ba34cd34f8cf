#include "platform/sound/sound_files.h"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <mpg123.h>
#include <optional>
#include <vorbis/vorbisfile.h>

namespace {

#ifdef __EMSCRIPTEN__
constexpr int LONGEST_SHORT = 1;   // seconds; decoding more at once would hold up a frame
#else
constexpr int LONGEST_SHORT = 12;   // seconds that are kept as samples
#endif
constexpr int HIGHEST_RATE = 400'000;   // samples a second; more is a lie that would take all memory

// A file in memory as the libraries want to read it.
struct Bytes {
    std::shared_ptr<const std::string> file;
    int64_t at = 0;

    size_t read(void* to, size_t most) {
        const size_t count = std::min(most, file->size() - size_t(at));
        std::memcpy(to, file->data() + at, count);
        at += int64_t(count);
        return count;
    }
    int64_t seek(int64_t offset, int whence) {
        const int64_t to = offset + (whence == SEEK_CUR ? at : whence == SEEK_END ? int64_t(file->size()) : 0);
        return to < 0 || to > int64_t(file->size()) ? -1 : at = to;
    }
};

class Reader : public SoundReader {
public:
    int rate = 0, channels = 0;
    int64_t frames = 0;   // 0: the file is unreadable
};

class OggReader : public Reader {
public:
    explicit OggReader(std::shared_ptr<const std::string> file) : _bytes{std::move(file)} {
        const ov_callbacks calls = {
            [](void* to, size_t size, size_t count, void* self) {
                return size ? static_cast<Bytes*>(self)->read(to, size * count) / size : 0;
            },
            [](void* self, ogg_int64_t offset, int whence) {
                return static_cast<Bytes*>(self)->seek(offset, whence) < 0 ? -1 : 0;
            },
            nullptr,
            [](void* self) { return long(static_cast<Bytes*>(self)->at); },
        };
        _open = ov_open_callbacks(&_bytes, &_ogg, nullptr, 0, calls) == 0;
        if (!_open) return;
        const vorbis_info* info = ov_info(&_ogg, 0);
        const ogg_int64_t total = ov_pcm_total(&_ogg, -1);
        if (!info || info->rate < 1000 || info->rate > HIGHEST_RATE || info->channels < 1 || total <= 0) return;
        rate = int(info->rate);
        channels = std::min(info->channels, 2);
        frames = total;
    }
    ~OggReader() override {
        if (_open) ov_clear(&_ogg);
    }
    int read(float* stereo, int count) override {
        float** parts = nullptr;
        long got = 0;
        for (int holes = 0; holes < 100; ++holes) {   // a damaged place is skipped
            got = ov_read_float(&_ogg, &parts, count, nullptr);
            if (got != OV_HOLE) break;
        }
        const vorbis_info* info = ov_info(&_ogg, -1);
        if (got <= 0 || !info) return 0;
        const float *left = parts[0], *right = parts[info->channels > 1 ? 1 : 0];
        for (long i = 0; i < got; ++i) {
            stereo[2 * i] = left[i];
            stereo[2 * i + 1] = right[i];
        }
        return int(got);
    }
    bool rewind() override { return ov_pcm_seek(&_ogg, 0) == 0; }

private:
    Bytes _bytes;
    OggVorbis_File _ogg{};
    bool _open = false;
};

class Mp3Reader : public Reader {
public:
    explicit Mp3Reader(std::shared_ptr<const std::string> file)
        : _bytes{std::move(file)}, _mp3(mpg123_new(nullptr, nullptr)) {
        if (!_mp3) return;
        mpg123_param(
            _mp3, MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_GAPLESS | MPG123_FORCE_STEREO | MPG123_FORCE_FLOAT, 0);
        mpg123_replace_reader_handle(
            _mp3,
            [](void* self, void* to, size_t count) { return ssize_t(static_cast<Bytes*>(self)->read(to, count)); },
            [](void* self, off_t offset, int whence) { return off_t(static_cast<Bytes*>(self)->seek(offset, whence)); },
            nullptr);
        long found_rate = 0;
        int found_channels = 0, encoding = 0;
        if (mpg123_open_handle(_mp3, &_bytes) != MPG123_OK
            || mpg123_getformat(_mp3, &found_rate, &found_channels, &encoding) != MPG123_OK)
            return;
        mpg123_format_none(_mp3);
        mpg123_format(_mp3, found_rate, MPG123_STEREO, MPG123_ENC_FLOAT_32);
        if (mpg123_scan(_mp3) != MPG123_OK || mpg123_length(_mp3) <= 0) return;
        rate = int(found_rate);
        channels = 2;
        frames = mpg123_length(_mp3);
    }
    ~Mp3Reader() override { mpg123_delete(_mp3); }
    int read(float* stereo, int count) override {
        size_t done = 0;
        int state = MPG123_NEW_FORMAT;
        while (state == MPG123_NEW_FORMAT && done == 0)
            state =
                mpg123_read(_mp3, reinterpret_cast<unsigned char*>(stereo), size_t(count) * 2 * sizeof(float), &done);
        return int(done / (2 * sizeof(float)));
    }
    bool rewind() override { return mpg123_seek(_mp3, 0, SEEK_SET) == 0; }

private:
    Bytes _bytes;
    mpg123_handle* _mp3;
};

int16_t to_sample(float value) { return int16_t(std::lrint(std::clamp(value, -1.f, 1.f) * 32767)); }

std::unique_ptr<Reader> open_reader(const std::shared_ptr<const std::string>& file) {
    if (file->starts_with("OggS")) return std::make_unique<OggReader>(file);
    return std::make_unique<Mp3Reader>(file);
}

// Cuts the silence that MP3 encoders put before a sound, up to a frame and a half, where the file doesn't tell how
// much that is.
void cut_padding(SoundData& sound, std::string_view file) {
    const std::string_view head = file.substr(0, 16384);
    if (file.starts_with("OggS") || head.find("Info") != head.npos || head.find("Xing") != head.npos) return;
    constexpr int64_t MOST = 1152 + 529;
    int loudest = 0;
    for (const int sample : sound.samples) loudest = std::max(loudest, std::abs(sample));
    const int silence = loudest / 64;   // MP3 puts a faint echo before a knock; that counts as silence, too
    const auto silent = [&](int64_t frame) {
        const int16_t* at = &sound.samples[size_t(frame * 2)];
        return std::abs(at[0]) <= silence && std::abs(at[1]) <= silence;
    };
    int64_t cut = 0;
    while (cut < std::min(MOST, sound.frames - 1) && silent(cut)) ++cut;
    sound.samples.erase(sound.samples.begin(), sound.samples.begin() + cut * 2);
    sound.frames -= cut;
}

std::shared_ptr<const SoundData> read_compressed(std::string bytes) {
    const auto file = std::make_shared<const std::string>(std::move(bytes));
    const auto reader = open_reader(file);
    if (reader->frames == 0) return nullptr;
    auto sound = std::make_shared<SoundData>(SoundData{reader->rate, 2, reader->frames});
    if (reader->frames > int64_t(reader->rate) * LONGEST_SHORT) {
        sound->file = file;
        return sound;
    }
    std::vector<float> part(4096 * 2);
    sound->samples.reserve(size_t(reader->frames) * 2);
    while (const int got = reader->read(part.data(), 4096)) {
        if (int64_t(sound->samples.size() / 2) > reader->frames) break;
        std::transform(part.begin(), part.begin() + got * 2, std::back_inserter(sound->samples), to_sample);
    }
    sound->frames = int64_t(sound->samples.size() / 2);
    if (sound->frames == 0) return nullptr;
    cut_padding(*sound, *file);
    return sound;
}

uint32_t number_at(std::string_view bytes, size_t at, size_t length) {
    uint32_t value = 0;
    for (size_t i = 0; i < length; ++i) value |= uint32_t(uint8_t(bytes[at + i])) << (8 * i);
    return value;
}

struct WavFormat {
    int kind = 0, channels = 0, rate = 0, bits = 0;

    explicit WavFormat(std::string_view chunk) {
        const auto number = [chunk](size_t at, size_t length) { return int(number_at(chunk, at, length)); };
        kind = number(0, 2);
        channels = number(2, 2);
        rate = number(4, 4);
        bits = number(14, 2);
        if (kind == 0xfffe && chunk.size() >= 26) kind = number(24, 2);   // the extended format has the kind further on
    }
    bool works() const {
        const bool whole = kind == 1 && (bits == 8 || bits == 16 || bits == 24 || bits == 32);
        return (whole || (kind == 3 && bits == 32)) && channels >= 1 && channels <= 32 && rate >= 1000
            && rate <= HIGHEST_RATE;
    }
    int16_t sample(std::string_view data, size_t at) const {
        if (kind == 3) {
            float value;
            std::memcpy(&value, data.data() + at, sizeof value);
            return to_sample(std::isfinite(value) ? value : 0);
        }
        if (bits == 8) return int16_t((uint8_t(data[at]) - 128) * 256);
        return int16_t(number_at(data, at + size_t(bits / 8) - 2, 2));
    }
};

std::shared_ptr<const SoundData> read_wav(std::string_view file) {
    std::optional<WavFormat> format;
    for (size_t at = 12; at + 8 <= file.size();) {
        const std::string_view name = file.substr(at, 4);
        const size_t length = number_at(file, at + 4, 4);
        // A recorder that was cut off leaves a length too large
        const std::string_view chunk = file.substr(at + 8, length);
        if (name == "fmt " && chunk.size() >= 16) format.emplace(chunk);
        if (name == "data" && format && format->works()) {
            const size_t width = size_t(format->bits / 8), step = width * size_t(format->channels),
                         count = chunk.size() / step;
            if (count == 0) return nullptr;
            auto sound =
                std::make_shared<SoundData>(SoundData{format->rate, std::min(format->channels, 2), int64_t(count)});
            sound->samples.reserve(count * size_t(sound->channels));
            for (size_t i = 0; i < count; ++i)
                for (size_t channel = 0; channel < size_t(sound->channels); ++channel)
                    sound->samples.push_back(format->sample(chunk, i * step + channel * width));
            return sound;
        }
        if (chunk.size() < length) break;
        at += 8 + length + length % 2;
    }
    return nullptr;
}

}

std::shared_ptr<const SoundData> read_sound(std::string file) {
    if (file.size() < 16) return nullptr;
    if (file.starts_with("RIFF") && std::string_view(file).substr(8, 4) == "WAVE") return read_wav(file);
    return read_compressed(std::move(file));
}

std::unique_ptr<SoundReader> open_sound_reader(const SoundData& sound) { return open_reader(sound.file); }
