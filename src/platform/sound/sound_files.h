// Reads sound files: short ones as samples, long ones piece by piece.
#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class SoundReader {   // of a long file; used by one thread at a time
public:
    virtual ~SoundReader() = default;
    virtual int read(float* stereo, int frames) = 0;   // as many as there are; 0 at the end
    virtual bool rewind() = 0;                         // false when the file can't be read again
};

struct SoundData {
    int rate = 44100, channels = 1;
    int64_t frames = 0;
    std::vector<int16_t> samples{};              // of a short sound
    std::shared_ptr<const std::string> file{};   // of a long sound
};

std::shared_ptr<const SoundData> read_sound(std::string file);   // null when the file is no sound
std::unique_ptr<SoundReader> open_sound_reader(const SoundData&);
