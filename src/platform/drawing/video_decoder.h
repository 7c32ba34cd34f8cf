// Ogg Theora films with their sound. The control `Video` shows what VideoFeed hands out.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "platform/sound/audio.h"
#include "platform/drawing/picture.h"
#include <deque>
#include <optional>

class VideoDecoder {   // picture by picture; knows no clock and no sound. Works in jobs
public:
    explicit VideoDecoder(std::string file);   // the film's bytes
    ~VideoDecoder();
    VideoDecoder(const VideoDecoder&) = delete;
    VideoDecoder& operator=(const VideoDecoder&) = delete;

    // seconds
    struct Frame {
        Pixels pixels;
        double from = 0, until = 0;
    };
    bool works() const;
    std::optional<Frame> next();   // nothing at the end, or where the rest is damaged
    void rewind();

private:
    std::unique_ptr<struct TheoraData> _data;
};

class VideoFeed : public Owner {   // a film in time with its sound, decoded ahead
public:
    VideoFeed();
    void play(std::string_view path);   // from the start, in place of the present one
    void stop();                        // silent; the last picture stays
    void set_paused(bool);
    void set_loop(bool);
    void set_bus(Bus&);
    bool playing() const { return _film != nullptr; }

    const Pixels& picture() const;   // the present one; empty before the first
    Signal<> changed;                // there is a new picture
    Signal<> finished;               // in a later frame; for a missing or damaged file too. May play the next film

private:
    struct Film;
    struct Step;
    using Steps = std::vector<std::shared_ptr<Step>>;
    static Steps _decode_some(Film&, bool loop);
    void _decode();
    void _advance(float seconds);
    void _finish();

    std::shared_ptr<Film> _film;
    std::deque<std::shared_ptr<Step>> _ahead;
    std::shared_ptr<Step> _shown;
    Player _player;
    double _time = 0;   // in the present round
    bool _paused = false, _loop = false;
    bool _started = false, _decoding = false, _ended = false;   // ended: nothing is left to decode
    Wait _each_frame, _job;
};
