// A WAV file of one steady tone: the spectrum then tells whether it plays.
#pragma once
#include "base/geometry.h"
#include <cmath>
#include <string>

inline std::string tone(float hz, float seconds = 1) {
    const auto number = [](uint32_t value, size_t length) {
        return std::string(reinterpret_cast<const char*>(&value), length);
    };
    std::string samples;
    for (int i = 0; i < int(seconds * 44100); ++i)
        samples += number(uint32_t(int(std::sin(TAU * hz * float(i) / 44100) * 20000)), 2);
    const uint32_t size = uint32_t(samples.size());
    return "RIFF" + number(size + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(44100, 4)
         + number(88200, 4) + number(2, 2) + number(16, 2) + "data" + number(size, 4) + samples;
}
