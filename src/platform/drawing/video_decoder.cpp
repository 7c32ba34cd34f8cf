#include "platform/drawing/video_decoder.h"
#include "base/jobs.h"
#include "platform/system/files.h"
#include "platform/sound/sound_files.h"
#include <algorithm>
#include <array>
#include <cstring>
#include <theora/theoradec.h>

namespace {

class Pages {   // of all streams in a file, from its start
public:
    explicit Pages(const std::string& file) : _file(file) { ogg_sync_init(&_sync); }
    ~Pages() { ogg_sync_clear(&_sync); }
    Pages(const Pages&) = delete;
    Pages& operator=(const Pages&) = delete;

    bool next(ogg_page& page) {
        for (int result; (result = ogg_sync_pageout(&_sync, &page)) != 1;) {
            if (result < 0) continue;   // bytes were skipped; more pages may be there already
            const size_t part = std::min(_file.size() - _at, size_t(1 << 16));
            if (part == 0) return false;
            std::memcpy(ogg_sync_buffer(&_sync, long(part)), _file.data() + _at, part);
            ogg_sync_wrote(&_sync, long(part));
            _at += part;
        }
        return true;
    }

private:
    const std::string& _file;
    size_t _at = 0;
    ogg_sync_state _sync{};
};

bool begins(ogg_page& page, std::string_view mark) {
    return ogg_page_bos(&page) && page.body_len >= long(mark.size())
        && std::memcmp(page.body, mark.data(), mark.size()) == 0;
}

// The sound alone, as a file of its own: the library for sound files loses its way among pictures.
std::string sound_of(const std::string& file) {
    Pages pages(file);
    std::string sound;
    std::optional<int> stream;
    for (ogg_page page; pages.next(page);) {
        if (!stream && begins(page, "\x01vorbis")) stream = ogg_page_serialno(&page);
        if (stream != ogg_page_serialno(&page)) continue;
        sound.append(reinterpret_cast<const char*>(page.header), size_t(page.header_len));
        sound.append(reinterpret_cast<const char*>(page.body), size_t(page.body_len));
    }
    return sound;
}

}

// One pass over the file: the stream of pictures in it and the state of the decoder.
struct TheoraData {
    explicit TheoraData(std::string bytes) : file(std::move(bytes)) { start(); }
    ~TheoraData() { end(); }

    const std::string file;
    std::optional<Pages> pages;
    ogg_stream_state stream{};
    th_info info{};
    th_comment comment{};
    th_setup_info* setup = nullptr;
    th_dec_ctx* decoder = nullptr;
    bool found = false;   // the stream of pictures
    int64_t frames = 0;

    void start();
    void end();
    bool next_packet(ogg_packet& packet);
    bool read_headers();
};

void TheoraData::start() {
    constexpr uint32_t LARGEST = 4096;   // a side, in pixels
    pages.emplace(file);
    frames = 0;
    found = false;
    th_info_init(&info);
    th_comment_init(&comment);
    const auto fits = [](uint32_t from, uint32_t size, uint32_t all) {
        return size > 0 && all <= LARGEST && from + size <= all;
    };
    const bool works = read_headers() && fits(info.pic_x, info.pic_width, info.frame_width)
                    && fits(info.pic_y, info.pic_height, info.frame_height) && info.fps_numerator > 0
                    && info.fps_denominator > 0;
    if (works) decoder = th_decode_alloc(&info, setup);
}

void TheoraData::end() {
    th_decode_free(std::exchange(decoder, nullptr));
    th_setup_free(std::exchange(setup, nullptr));
    th_comment_clear(&comment);
    th_info_clear(&info);
    if (found) ogg_stream_clear(&stream);
}

bool TheoraData::next_packet(ogg_packet& packet) {
    while (true) {
        const int result = found ? ogg_stream_packetout(&stream, &packet) : 0;
        if (result == 1) return true;
        if (result < 0) continue;   // a damaged place: goes on with what follows
        ogg_page page;
        if (!pages->next(page)) return false;
        if (!found) found = begins(page, "\x80theora") && ogg_stream_init(&stream, ogg_page_serialno(&page)) == 0;
        if (found) ogg_stream_pagein(&stream, &page);   // takes only its own pages
    }
}

bool TheoraData::read_headers() {
    ogg_packet packet;
    for (int headers = 0; headers < 3; ++headers)
        if (!next_packet(packet) || th_decode_headerin(&info, &comment, &setup, &packet) <= 0) return false;
    return true;
}

namespace {

void convert(const th_ycbcr_buffer& from, const th_info& info, Pixels& to) {
    constexpr auto clamped = [](int value) { return uint8_t(std::clamp(value >> 16, 0, 255)); };
    const int across = info.pixel_fmt == TH_PF_444 ? 0 : 1, down = info.pixel_fmt == TH_PF_420 ? 1 : 0;
    to.width = int(info.pic_width);
    to.height = int(info.pic_height);
    to.rgba.resize(size_t(to.width) * size_t(to.height) * 4);
    uint8_t* out = to.rgba.data();
    for (int row = 0; row < to.height; ++row) {
        const int y = row + int(info.pic_y), x = int(info.pic_x);
        const uint8_t* light = from[0].data + ptrdiff_t(y) * from[0].stride;
        const uint8_t* blue = from[1].data + ptrdiff_t(y >> down) * from[1].stride;
        const uint8_t* red = from[2].data + ptrdiff_t(y >> down) * from[2].stride;
        for (int i = x; i < x + to.width; ++i, out += 4) {
            // 16.16 fixed point
            const int l = (light[i] - 16) * 76309 + 32768, b = blue[i >> across] - 128, r = red[i >> across] - 128;
            out[0] = clamped(l + r * 104597);
            out[1] = clamped(l - r * 53279 - b * 25675);
            out[2] = clamped(l + b * 132201);
            out[3] = 255;
        }
    }
}

}

VideoDecoder::VideoDecoder(std::string file) : _data(std::make_unique<TheoraData>(std::move(file))) {}
VideoDecoder::~VideoDecoder() = default;
bool VideoDecoder::works() const { return _data->decoder != nullptr; }

std::optional<VideoDecoder::Frame> VideoDecoder::next() {
    ogg_packet packet;
    th_ycbcr_buffer planes;
    while (works() && _data->next_packet(packet)) {
        const int result = th_decode_packetin(_data->decoder, &packet, nullptr);
        if (result != 0 && result != TH_DUPFRAME) continue;
        if (th_decode_ycbcr_out(_data->decoder, planes) != 0) continue;
        Frame frame;
        convert(planes, _data->info, frame.pixels);
        const double length = double(_data->info.fps_denominator) / _data->info.fps_numerator;
        frame.from = double(_data->frames++) * length;
        frame.until = frame.from + length;
        return frame;
    }
    return {};
}

void VideoDecoder::rewind() {
    _data->end();
    _data->start();
}

// Playing in time. A job decodes some pictures ahead; while it runs, nothing else touches the film.

struct VideoFeed::Film {
    std::string path;
    std::unique_ptr<VideoDecoder> decoder{};
    Sound sound{};
    bool any = false;   // a picture since the start of the round
};
struct VideoFeed::Step {
    VideoDecoder::Frame frame{};
    bool first = false;   // of a round
    bool last = false;    // no picture: the film is over
};

VideoFeed::VideoFeed() : _each_frame(each_frame(this, [this](float seconds) { _advance(seconds); })) {
    _each_frame.stop();
}

void VideoFeed::play(std::string_view path) {
    stop();
    _film = std::make_shared<Film>(Film{std::string(path)});
    _paused = false;
    _time = 0;
    _each_frame.start();
    _decode();
}

void VideoFeed::stop() {
    _film = nullptr;
    _ahead.clear();
    _started = _ended = _decoding = false;
    _player.stop();
    _job.stop();
    _each_frame.stop();
}

void VideoFeed::set_paused(bool paused) {
    _paused = paused;
    _player.set_paused(paused);
}
void VideoFeed::set_loop(bool loop) { _loop = loop; }
void VideoFeed::set_bus(Bus& bus) { _player.set_bus(bus); }

const Pixels& VideoFeed::picture() const {
    static const Pixels none;
    return _shown ? _shown->frame.pixels : none;
}

VideoFeed::Steps VideoFeed::_decode_some(Film& film, bool loop) {   // in a job
    constexpr int COUNT = 4;
    if (!film.decoder) {
        std::string file = read_file(film.path).value_or("");
        film.sound._data = read_sound(sound_of(file));
        film.decoder = std::make_unique<VideoDecoder>(std::move(file));
    }
    Steps steps;
    while (steps.size() < COUNT) {
        auto frame = film.decoder->next();
        if (!frame && loop && film.any) {
            film.decoder->rewind();
            film.any = false;
            continue;
        }
        steps.push_back(std::make_shared<Step>());
        steps.back()->last = !frame;
        if (!frame) break;
        steps.back()->first = !std::exchange(film.any, true);
        steps.back()->frame = std::move(*frame);
    }
    return steps;
}

void VideoFeed::_decode() {
    constexpr size_t ENOUGH = 5;
    if (_decoding || _ended || _ahead.size() >= ENOUGH) return;
    _decoding = true;
    _job = run_job(
        this, [film = _film, loop = _loop] { return _decode_some(*film, loop); },
        [this](const Steps& steps) {
            _decoding = false;
            _ended = steps.back()->last;
            _ahead.insert(_ahead.end(), steps.begin(), steps.end());
        });
}

void VideoFeed::_advance(float seconds) {
    constexpr double MOST_APART = 0.05;   // between sound and picture; less is no reason to jump
    if (_paused) return;
    if (_started) _time += double(seconds);
    if (const double heard = double(_player.at()); _player.playing() && std::abs(heard - _time) > MOST_APART)
        _time = heard;
    const auto before = _shown;
    while (!_ahead.empty()) {
        const auto next = _ahead.front();
        const bool new_round = next->first || next->last;
        if (_started && _time < (new_round ? _shown->frame.until : next->frame.from)) break;
        if (next->last) return _finish();
        _ahead.pop_front();
        if (new_round) {
            _time = _started ? _time - _shown->frame.until : 0;
            _player.play(_film->sound);
        }
        _started = true;
        _shown = next;
    }
    _decode();
    if (_shown != before) changed.emit();
}

void VideoFeed::_finish() {
    stop();
    finished.emit();
}
