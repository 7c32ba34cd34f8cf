#include "cel.h"

#include <cstdio>
#include <stdexcept>

#include <jpeglib.h>
#include <png.h>
#include <ft2build.h>
#include FT_FREETYPE_H

#include "files.h"

namespace {

// Two of a colour's four channels at once: multiplied by up to 256, each stays within 16 bits.
constexpr uint32_t PAIR = 0x00ff00ff;
uint32_t times(uint32_t c, uint32_t k) { return ((c & PAIR) * k >> 8 & PAIR) | ((c >> 8 & PAIR) * k & ~PAIR); }
uint32_t over(uint32_t top, uint32_t under) {
    const uint32_t a = top >> 24;
    return a == 255 ? top : top + times(under, 256 - a - (a >> 7));
}
uint32_t between(const uint32_t* row, size_t next, uint32_t x, uint32_t y) {   // a blend of four pixels; x, y: 0 to 255
    const uint32_t p = row[0], q = row[1], r = row[next], s = row[next + 1];
    if (((p ^ q) | (p ^ r) | (p ^ s)) == 0) return p;   // common, since drawings are flat
    const uint32_t d = x * y >> 8, c = y - d, b = x - d, a = 256 - b - c - d;
    return (((p & PAIR) * a + (q & PAIR) * b + (r & PAIR) * c + (s & PAIR) * d) >> 8 & PAIR)
         | (((p >> 8 & PAIR) * a + (q >> 8 & PAIR) * b + (r >> 8 & PAIR) * c + (s >> 8 & PAIR) * d) & ~PAIR);
}

uint32_t to_px(Col c) {
    static const std::vector<uint8_t> screen = [] {
        std::vector<uint8_t> table(4097);
        for (size_t i = 0; i < table.size(); ++i) table[i] = uint8_t(255 * to_screen(float(i) / 4096) + 0.5f);
        return table;
    }();
    if (c.a <= 0) return 0;
    const float back = 1 / std::max(c.a, 1e-4f);
    const auto level = [&](float v) { return uint32_t(float(screen[size_t(clamp01(v * back) * 4096)]) * c.a + 0.5f); };
    return level(c.r) | level(c.g) << 8 | level(c.b) << 16 | uint32_t(c.a * 255 + 0.5f) << 24;
}

}   // namespace

Cel::Cel(const Image& image, V2 at) {
    int left = image.w, top = image.h, right = 0, bottom = 0;
    for (int y = 0; y < image.h; ++y)
        for (int x = 0; x < image.w; ++x)
            if (image.at(x, y).a > 0)
                left = std::min(left, x), right = std::max(right, x + 1), top = std::min(top, y), bottom = y + 1;
    if (left >= right) return;
    *this = Cel(right - left + 2, bottom - top + 2);   // a clear border smooths its edges when it is turned
    origin = at - V2{float(left - 1), float(top - 1)};
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x)
            px[size_t(y - top + 1) * size_t(w) + size_t(x - left + 1)] = to_px(image.at(x, y));
}

Cel::Cel(Sketch& sketch, V2 at) {
    V2 corner;
    const Image drawn = sketch.finish(corner);
    *this = Cel(drawn, at - corner);
}

void Cel::lay(Cel& to, const Place& at, float strength) const {
    const float area = at.x.x * at.y.y - at.x.y * at.y.x;
    if (w < 2 || std::fabs(area) < 1e-4f || strength <= 0) return;
    float left = 1e9f, right = -1e9f, top = 1e9f, bottom = -1e9f;
    for (const V2 c : {V2{0, 0}, V2{float(w), 0}, V2{0, float(h)}, V2{float(w), float(h)}}) {
        const V2 p = at(c - origin);
        left = std::min(left, p.x), right = std::max(right, p.x), top = std::min(top, p.y),
        bottom = std::max(bottom, p.y);
    }
    const int x0 = std::max(0, int(left)), x1 = std::min(to.w, int(right) + 1), y0 = std::max(0, int(top)),
              y1 = std::min(to.h, int(bottom) + 1);
    // Steps in this cel for one pixel of `to`
    const V2 right_step{at.y.y / area, -at.x.y / area}, down_step{-at.y.x / area, at.x.x / area};
    const uint32_t k = uint32_t(clamp01(strength) * 256);
    const auto fixed = [](float v) { return int(std::lround(v * 65536)); };
    const int dx = fixed(right_step.x), dy = fixed(right_step.y);
    // A cel that is neither turned nor scaled is copied in whole pixels, which is faster and sharper
    const bool as_drawn = dx == 65536 && dy == 0 && fixed(down_step.y) == 65536;
    for (int y = y0; y < y1; ++y) {
        const V2 d = V2{float(x0) + 0.5f, float(y) + 0.5f} - at.o;
        const V2 from = origin + right_step * d.x + down_step * d.y - V2{0.5f, 0.5f};
        int sx = fixed(from.x), sy = fixed(from.y);
        if (as_drawn) sx = (sx + 32768) & ~65535, sy = (sy + 32768) & ~65535;
        uint32_t* out = &to.px[size_t(y) * size_t(to.w) + size_t(x0)];
        const auto outside = [&](int i) {
            return uint32_t((sx + i * dx) >> 16) >= uint32_t(w - 1) || uint32_t((sy + i * dy) >> 16) >= uint32_t(h - 1);
        };
        int first = 0, count = x1 - x0;
        while (first < count && outside(first)) ++first;
        while (first < count && outside(count - 1)) --count;
        sx += first * dx, sy += first * dy, out += first;
        for (int i = first; i < count; ++i, ++out, sx += dx, sy += dy) {
            const int ix = sx >> 16, iy = sy >> 16;
            const uint32_t* seen = &px[size_t(iy) * size_t(w) + size_t(ix)];
            uint32_t c = as_drawn ? *seen : between(seen, size_t(w), uint32_t(sx) >> 8 & 255, uint32_t(sy) >> 8 & 255);
            if (c == 0) continue;
            if (k < 256) c = times(c, k);
            *out = over(c, *out);
        }
    }
}

Cel Cel::part(int left, int top, int width, int height) const {
    Cel out(width, height);
    for (int y = 0; y < height; ++y) {
        const uint32_t* row = &px[size_t(std::clamp(top + y, 0, h - 1)) * size_t(w)];
        for (int x = 0; x < width; ++x)
            out.px[size_t(y) * size_t(width) + size_t(x)] = row[std::clamp(left + x, 0, w - 1)];
    }
    out.origin = {float(width) / 2, float(height) / 2};
    return out;
}

// ---- Files ----

namespace {

Cel read_png(std::span<const unsigned char> file) {
    png_image info{};
    info.version = PNG_IMAGE_VERSION;
    png_image_begin_read_from_memory(&info, file.data(), file.size());
    info.format = PNG_FORMAT_RGBA;
    Cel out(int(info.width), int(info.height));
    if (!png_image_finish_read(&info, nullptr, out.px.data(), 0, nullptr)) throw std::runtime_error(info.message);
    for (uint32_t& c : out.px) {
        const uint32_t a = c >> 24;
        c = (times(c, a + (a >> 7)) & 0xffffff) | a << 24;
    }
    return out;
}

Cel read_jpeg(std::span<const unsigned char> file) {
    jpeg_decompress_struct in;
    jpeg_error_mgr errors;
    in.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&in);
    jpeg_mem_src(&in, file.data(), file.size());
    jpeg_read_header(&in, TRUE);
    in.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&in);
    Cel out(int(in.output_width), int(in.output_height));
    while (in.output_scanline < in.output_height) {
        JSAMPROW row = reinterpret_cast<JSAMPROW>(&out.px[size_t(in.output_scanline) * size_t(out.w)]);
        jpeg_read_scanlines(&in, &row, 1);
    }
    jpeg_finish_decompress(&in);
    jpeg_destroy_decompress(&in);
    return out;
}

}   // namespace

Cel picture(const std::string& name) {
    const auto file = file_of(name);
    Cel out = file[0] == 0xff ? read_jpeg(file) : read_png(file);
    out.origin = {float(out.w) / 2, float(out.h) / 2};
    return out;
}

void save(const Cel& cel, const std::string& path) {
    png_image info{};
    info.version = PNG_IMAGE_VERSION, info.format = PNG_FORMAT_RGBA;
    info.width = png_uint_32(cel.w), info.height = png_uint_32(cel.h);
    if (!png_image_write_to_file(&info, path.c_str(), 0, cel.px.data(), 0, nullptr))
        throw std::runtime_error("cannot write " + path);
}

Cel letters(const std::string& line, int size, uint32_t colour) {
    static const FT_Face face = [] {
        FT_Library library;
        FT_Face opened;
        const auto file = file_of("Play-Bold");
        if (FT_Init_FreeType(&library) || FT_New_Memory_Face(library, file.data(), FT_Long(file.size()), 0, &opened))
            throw std::runtime_error("the letters cannot be read");
        return opened;
    }();
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(size));
    constexpr auto FLAGS = FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP;
    FT_Pos width = 0;
    for (const char c : line) FT_Load_Char(face, FT_ULong(c), FLAGS), width += face->glyph->advance.x;
    Cel out(int(width >> 6) + 2, size * 3 / 2);
    out.origin = {0, float(size)};
    const uint32_t ink = 0xff000000 | (colour & 0xff) << 16 | (colour & 0xff00) | (colour >> 16 & 0xff);
    FT_Pos pen = 0;
    for (const char c : line) {
        FT_Load_Char(face, FT_ULong(c), FLAGS | FT_LOAD_RENDER);
        const FT_GlyphSlot glyph = face->glyph;
        const int left = int(pen >> 6) + glyph->bitmap_left, top = size - glyph->bitmap_top;
        for (int y = std::max(0, -top); y < std::min(int(glyph->bitmap.rows), out.h - top); ++y)
            for (int x = std::max(0, -left); x < std::min(int(glyph->bitmap.width), out.w - left); ++x) {
                const uint32_t a = glyph->bitmap.buffer[y * glyph->bitmap.pitch + x];
                uint32_t& under = out.px[size_t(top + y) * size_t(out.w) + size_t(left + x)];
                under = over(times(ink, a + (a >> 7)), under);
            }
        pen += glyph->advance.x;
    }
    return out;
}
