// An Ogg file with pictures (Theora) and their sound (Vorbis), the same on every machine.
#pragma once
#include <memory>

#include "cel.h"
#include "synth.h"

constexpr int FILM_W = 1280, FILM_H = 720, FPS = 12;

class Reel {
public:
    Reel();
    ~Reel();
    Reel(const Reel&) = delete;
    Reel& operator=(const Reel&) = delete;
    void add(const Cel& frame);
    void save(const Tape& sound, const std::string& path);   // once, when all frames are there

private:
    struct Encoder;
    std::unique_ptr<Encoder> _encoder;
    std::vector<uint32_t> _last;   // the last frame, not encoded yet: it may be the film's end, and Theora must know
    void _encode(bool last);
};
