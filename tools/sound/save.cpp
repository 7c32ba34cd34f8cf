// Saves tapes as files.
#include "synth.h"
#include <algorithm>
#include <cmath>
#include <fstream>
#include <lame/lame.h>
#include <stdexcept>
#include <vorbis/vorbisenc.h>

void write_wav(const std::vector<int16_t>& samples, uint32_t channels, uint32_t rate, std::ostream& file) {
    const uint32_t size = uint32_t(samples.size() * 2), frame = channels * 2;
    const uint32_t head[] = {0x46464952, size + 36, 0x45564157, 0x20746d66, 16, channels << 16 | 1, rate, rate * frame, 0x100000 | frame, 0x61746164, size};
    file.write(reinterpret_cast<const char*>(head), sizeof head);
    file.write(reinterpret_cast<const char*>(samples.data()), size);
}

namespace {
void save_wav(const Tape& tape, std::ostream& file) {
    std::vector<int16_t> samples;
    Dice dice;
    for (size_t i = 0; i < tape.left.size(); ++i)
        for (float sample : {tape.left[i], tape.right[i]})   // a little noise hides the steps of 16 bits
            samples.push_back(int16_t(std::lround(std::clamp(sample * 32767 + (dice() + dice()) * 0.5f, -32767.f, 32767.f))));
    write_wav(samples, 2, RATE, file);
}
}

void write_ogg(const Tape& tape, std::ostream& file) {
    constexpr size_t PART = 4096;
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state encoder;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, RATE, 0.4f)) throw std::runtime_error("no Vorbis encoder");
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&encoder, &info);
    vorbis_block_init(&encoder, &block);
    ogg_stream_init(&stream, 1);

    ogg_page page;
    const auto write_page = [&] {
        file.write(reinterpret_cast<const char*>(page.header), page.header_len);
        file.write(reinterpret_cast<const char*>(page.body), page.body_len);
    };
    ogg_packet heads[3];
    vorbis_analysis_headerout(&encoder, &comment, &heads[0], &heads[1], &heads[2]);
    for (auto& head : heads) ogg_stream_packetin(&stream, &head);
    while (ogg_stream_flush(&stream, &page)) write_page();   // sound begins on a page of its own

    for (size_t start = 0, count = 1; count; start += count) {   // the last part is empty and ends the sound
        count = std::min(PART, tape.left.size() - start);
        if (count) {
            float** parts = vorbis_analysis_buffer(&encoder, int(count));
            std::copy_n(&tape.left[start], count, parts[0]), std::copy_n(&tape.right[start], count, parts[1]);
        }
        vorbis_analysis_wrote(&encoder, int(count));
        while (vorbis_analysis_blockout(&encoder, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&encoder, &packet);) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) write_page();
            }
        }
    }
    while (ogg_stream_flush(&stream, &page)) write_page();

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
}

namespace {
void save_mp3(const Tape& tape, std::ostream& file) {
    lame_t encoder = lame_init();
    lame_set_in_samplerate(encoder, RATE);
    lame_set_VBR(encoder, vbr_mtrh);
    lame_set_VBR_quality(encoder, 2);
    if (lame_init_params(encoder) < 0) throw std::runtime_error("no MP3 encoder");
    const int size = int(tape.left.size());
    std::vector<unsigned char> bytes(size_t(size) * 2 + 20000);
    int written = lame_encode_buffer_ieee_float(encoder, tape.left.data(), tape.right.data(), size, bytes.data(), int(bytes.size()));
    written += lame_encode_flush(encoder, bytes.data() + written, int(bytes.size()) - written);
    file.write(reinterpret_cast<const char*>(bytes.data()), written);
    // This header goes into the first frame. It tells players which silence the encoder has added.
    const size_t head = lame_get_lametag_frame(encoder, bytes.data(), bytes.size());
    file.seekp(0);
    file.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(head));
    lame_close(encoder);
}
}

void save(const Tape& tape, const std::string& path) {
    std::ofstream file(path, std::ios::binary);
    (path.ends_with(".ogg") ? write_ogg : path.ends_with(".mp3") ? save_mp3 : save_wav)(tape, file);
    if (!file.flush()) throw std::runtime_error("cannot write " + path);
}
