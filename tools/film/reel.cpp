#include "reel.h"

#include <algorithm>
#include <cstring>
#include <fstream>
#include <stdexcept>

#include <theora/theoraenc.h>

namespace {

struct Page {
    double time;   // when the page's content ends; negative: a header
    std::string bytes;
};
std::string bytes_of(const ogg_page& page) {
    return std::string(reinterpret_cast<const char*>(page.header), size_t(page.header_len))
         + std::string(reinterpret_cast<const char*>(page.body), size_t(page.body_len));
}
constexpr double FIRST = -2, HEAD = -1;   // the first header of each stream comes before all other headers

std::vector<Page> pages_of(const Tape& sound) {
    std::ostringstream out;
    write_ogg(sound, out);
    const std::string file = out.str();
    ogg_sync_state sync;
    ogg_sync_init(&sync);
    std::memcpy(ogg_sync_buffer(&sync, long(file.size())), file.data(), file.size());
    ogg_sync_wrote(&sync, long(file.size()));
    std::vector<Page> pages;
    for (ogg_page page; ogg_sync_pageout(&sync, &page) == 1;) {
        const auto samples = ogg_page_granulepos(&page);
        pages.push_back({pages.empty() ? FIRST : samples > 0 ? double(samples) / RATE : HEAD, bytes_of(page)});
    }
    ogg_sync_clear(&sync);
    return pages;
}

}   // namespace

struct Reel::Encoder {
    th_enc_ctx* theora = nullptr;
    ogg_stream_state stream{};
    std::vector<Page> pages;
    std::array<std::vector<uint8_t>, 3> planes{std::vector<uint8_t>(FILM_W * FILM_H),
        std::vector<uint8_t>(FILM_W * FILM_H / 4), std::vector<uint8_t>(FILM_W * FILM_H / 4)};

    Encoder() {
        th_info info;
        th_info_init(&info);
        info.frame_width = info.pic_width = FILM_W, info.frame_height = info.pic_height = FILM_H;
        info.fps_numerator = FPS, info.fps_denominator = 1;
        info.colorspace = TH_CS_UNSPECIFIED, info.pixel_fmt = TH_PF_420;
        info.quality = 15, info.keyframe_granule_shift = 6;
        theora = th_encode_alloc(&info);
        th_info_clear(&info);
        if (!theora) throw std::runtime_error("no Theora encoder");
        // Flat parts need finer steps, or dark skies show squares. The rest can do with coarser ones
        th_quant_info measures = TH_VP31_QUANT_INFO;
        for (auto& scale : measures.dc_scale) scale /= 2;
        for (auto& scale : measures.ac_scale) scale = uint16_t(scale * 5 / 2);
        th_encode_ctl(theora, TH_ENCCTL_SET_QUANT_PARAMS, &measures, sizeof measures);
        int speed = 0;
        th_encode_ctl(theora, TH_ENCCTL_GET_SPLEVEL_MAX, &speed, sizeof speed);
        th_encode_ctl(theora, TH_ENCCTL_SET_SPLEVEL, &speed, sizeof speed);
        ogg_stream_init(&stream, 2);
        th_comment comment;
        th_comment_init(&comment);
        ogg_packet packet;
        while (th_encode_flushheader(theora, &comment, &packet) > 0) {
            ogg_stream_packetin(&stream, &packet);
            if (pages.empty()) take_pages(FIRST, true);
        }
        take_pages(HEAD, true);
        th_comment_clear(&comment);
    }
    ~Encoder() { th_encode_free(theora), ogg_stream_clear(&stream); }

    void take_pages(double time, bool all = false) {
        for (ogg_page page; (all ? ogg_stream_flush : ogg_stream_pageout)(&stream, &page);) {
            if (const auto last = ogg_page_granulepos(&page); time >= 0 && last >= 0)
                time = th_granule_time(theora, last);
            else if (time >= 0) time = pages.back().time;   // a page that only continues a large picture
            pages.push_back({time, bytes_of(page)});
        }
    }
};

Reel::Reel() : _encoder(std::make_unique<Encoder>()) {}
Reel::~Reel() = default;

void Reel::add(const Cel& frame) {
    if (!_last.empty()) _encode(false);
    _last = frame.px;
}

void Reel::_encode(bool last) {
    const std::array all{_encoder->planes[0].data(), _encoder->planes[1].data(), _encoder->planes[2].data()};
    const auto [light, blue, red] = all;
    const auto channel = [](uint32_t c, int i) { return int(c >> 8 * i & 255); };
    for (int y = 0; y < FILM_H; y += 2) {
        const uint32_t* row = &_last[size_t(y * FILM_W)];
        for (int i = 0; i < 2 * FILM_W; ++i) {
            const uint32_t c = row[i];
            light[size_t(y * FILM_W + i)] =
                uint8_t((66 * channel(c, 0) + 129 * channel(c, 1) + 25 * channel(c, 2) + 4224) >> 8);
        }
        for (int x = 0; x < FILM_W; x += 2) {
            const uint32_t c[]{row[x], row[x + 1], row[x + FILM_W], row[x + FILM_W + 1]};
            int sum[3]{};
            for (int i = 0; i < 3; ++i)
                sum[i] = channel(c[0], i) + channel(c[1], i) + channel(c[2], i) + channel(c[3], i);
            const size_t at = size_t(y / 2 * (FILM_W / 2) + x / 2);
            blue[at] = uint8_t((-38 * sum[0] - 74 * sum[1] + 112 * sum[2] + 131584) >> 10);
            red[at] = uint8_t((112 * sum[0] - 94 * sum[1] - 18 * sum[2] + 131584) >> 10);
        }
    }
    th_ycbcr_buffer planes{{FILM_W, FILM_H, FILM_W, light}, {FILM_W / 2, FILM_H / 2, FILM_W / 2, blue},
        {FILM_W / 2, FILM_H / 2, FILM_W / 2, red}};
    th_encode_ycbcr_in(_encoder->theora, planes);
    for (ogg_packet packet; th_encode_packetout(_encoder->theora, last, &packet) > 0;)
        ogg_stream_packetin(&_encoder->stream, &packet);
    _encoder->take_pages(0, last);
}

void Reel::save(const Tape& sound, const std::string& path) {
    _encode(true);
    std::vector<Page> pages = std::move(_encoder->pages);
    for (Page& page : pages_of(sound)) pages.push_back(std::move(page));
    std::ranges::stable_sort(pages, {}, &Page::time);
    std::ofstream file(path, std::ios::binary);
    for (const Page& page : pages) file << page.bytes;
    if (!file.flush()) throw std::runtime_error("cannot write " + path);
}
