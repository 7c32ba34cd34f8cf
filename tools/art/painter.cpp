#include "painter.h"

#include <jpeglib.h>
#include <png.h>

#include <cstdio>
#include <cstring>
#include <memory>
#include <stdexcept>

// ---- Pictures ----

Col Image::sample(V2 p) const {
    const float x = std::clamp(p.x - 0.5f, 0.f, float(w - 1)), y = std::clamp(p.y - 0.5f, 0.f, float(h - 1));
    const int x0 = int(x), y0 = int(y), x1 = std::min(x0 + 1, w - 1), y1 = std::min(y0 + 1, h - 1);
    const float fx = x - float(x0), fy = y - float(y0);
    return mix(mix(at(x0, y0), at(x1, y0), fx), mix(at(x0, y1), at(x1, y1), fx), fy);
}

void Image::put(const Image& top, V2 corner, float strength, Blend blend) {
    const int left = int(std::lround(corner.x)), up = int(std::lround(corner.y));
    for (int y = std::max(0, -up); y < std::min(top.h, h - up); ++y)
        for (int x = std::max(0, -left); x < std::min(top.w, w - left); ++x) lay(at(left + x, up + y), top.at(x, y) * strength, blend);
}

Image Image::cut(int x, int y, int width, int height) const {
    Image part(width, height);
    part.paint(part.all(), [&](V2 p) { return at(std::clamp(int(p.x) + x, 0, w - 1), std::clamp(int(p.y) + y, 0, h - 1)); });
    return part;
}

Image Image::scaled(int width, int height) const {
    Image out(width, height);
    const float kx = float(w) / float(width), ky = float(h) / float(height);
    const int nx = std::max(1, int(std::lround(kx))), ny = std::max(1, int(std::lround(ky)));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Col sum{0, 0, 0, 0};
            for (int j = 0; j < ny; ++j)
                for (int i = 0; i < nx; ++i)
                    sum = sum + sample({(float(x) + (float(i) + 0.5f) / float(nx)) * kx, (float(y) + (float(j) + 0.5f) / float(ny)) * ky});
            out.at(x, y) = sum * (1 / float(nx * ny));
        }
    return out;
}

namespace {

// Averages 2 r + 1 pixels in each row. `out` has rows and columns swapped, so a second call does the same for the
// columns.
void average_turned(const Image& in, Image& out, float r) {
    const int n = int(r);
    const float rest = r - float(n), scale = 1 / (2 * r + 1);
    for (int y = 0; y < in.h; ++y) {
        const Col* row = &in.px[size_t(y) * size_t(in.w)];
        const auto px = [&](int x) { return row[std::clamp(x, 0, in.w - 1)]; };
        Col sum{0, 0, 0, 0};
        for (int x = -n; x <= n; ++x) sum = sum + px(x);
        for (int x = 0; x < in.w; ++x) {
            out.px[size_t(x) * size_t(in.h) + size_t(y)] = (sum + (px(x - n - 1) + px(x + n + 1)) * rest) * scale;
            sum = sum + px(x + n + 1) + px(x - n) * -1;
        }
    }
}

}  // namespace

void Image::blur(float radius) {  // three averages come close to a bell curve whose deviation is `radius`
    const float r = (std::sqrt(4 * radius * radius + 1) - 1) / 2;
    Image turned(h, w);
    for (int i = 0; i < 3 && r > 0.01f; ++i) {
        average_turned(*this, turned, r);
        average_turned(turned, *this, r);
    }
}

void Image::bloom(float strength, float reach, float from) {
    Image shine = scaled(std::max(1, w / 4), std::max(1, h / 4));
    for (Col& c : shine.px) c = light(c, clamp01((bright(c) - from) / std::max(bright(c), 1e-6f)));
    Image wide = shine.scaled(std::max(1, w / 16), std::max(1, h / 16));
    shine.blur(reach / 16);
    wide.blur(reach / 16);
    const float k = 1 / float(4), j = 1 / float(16);
    paint(all(), [&](V2 p) { return (shine.sample(p * k) + wide.sample(p * j)) * (strength / 2); });
}

Image shadow(const Image& of, float radius, Col ink) {
    Image s(of.w, of.h);
    for (size_t i = 0; i < s.px.size(); ++i) s.px[i] = ink * of.px[i].a;
    s.blur(radius);
    return s;
}

void develop(Image& picture, Film film) {
    const auto curve = [&](float x) {  // a little more contrast in the dark; bright light is compressed softly
        if (film.ink) return clamp01(x);
        x = std::max(x, 0.f) * 0.8f;
        return clamp01(x * (2.51f * x + 0.03f) / (x * (2.43f * x + 0.59f) + 0.14f));
    };
    const V2 half{float(picture.w) / 2, float(picture.h) / 2};
    for (int y = 0; y < picture.h; ++y)
        for (int x = 0; x < picture.w; ++x) {
            Col& c = picture.at(x, y);
            const V2 off{(float(x) - half.x) / half.x, (float(y) - half.y) / half.y};
            const float k = film.exposure * (1 - film.vignette * smooth(0.35f, 1.9f, dot(off, off)));
            const float speck = (chance(x, y, film.seed) + chance(x / 2, y / 2, film.seed + 1) - 1) * film.grain;
            const auto grain = [&](float v) { return std::max(0.f, v + speck * (std::sqrt(v) + 0.04f) * 0.5f); };
            c = {grain(curve(c.r * k)), grain(curve(c.g * k)), grain(curve(c.b * k)), c.a};
        }
}

// ---- Distance ----

Outline::Outline(const Image& mask) : _w(mask.w), _h(mask.h), _distance(mask.px.size()) {
    const auto squares = [](std::vector<float>& f, int n, std::vector<int>& v,
                            std::vector<float>& z) {  // squared distances, from the lower envelope of parabolas
        std::vector<float> d(f.begin(), f.begin() + n);
        int k = 0;
        v[0] = 0, z[0] = -1e20f, z[1] = 1e20f;
        for (int q = 1; q < n; ++q) {
            const auto meet = [&] {
                return ((d[size_t(q)] + float(q * q)) - (d[size_t(v[size_t(k)])] + float(v[size_t(k)] * v[size_t(k)]))) /
                       float(2 * (q - v[size_t(k)]));
            };
            float s = meet();
            while (s <= z[size_t(k)]) --k, s = meet();
            ++k, v[size_t(k)] = q, z[size_t(k)] = s, z[size_t(k) + 1] = 1e20f;
        }
        for (int q = 0, j = 0; q < n; ++q) {
            while (z[size_t(j) + 1] < float(q)) ++j;
            f[size_t(q)] = float((q - v[size_t(j)]) * (q - v[size_t(j)])) + d[size_t(v[size_t(j)])];
        }
    };
    const auto size = size_t(std::max(_w, _h)) + 1;
    std::vector<float> line(size), z(size + 1);
    std::vector<int> v(size);
    for (const bool outside : {true, false}) {
        std::vector<float> f(mask.px.size());
        for (size_t i = 0; i < f.size(); ++i) {  // an edge runs through half-covered pixels
            const float a = outside ? mask.px[i].a : 1 - mask.px[i].a, part = std::max(0.f, 0.5f - a);
            f[i] = a <= 0.004f ? 1e10f : part * part;
        }
        for (int x = 0; x < _w; ++x) {
            for (int y = 0; y < _h; ++y) line[size_t(y)] = f[size_t(y * _w + x)];
            squares(line, _h, v, z);
            for (int y = 0; y < _h; ++y) f[size_t(y * _w + x)] = line[size_t(y)];
        }
        for (int y = 0; y < _h; ++y) {
            std::copy_n(&f[size_t(y * _w)], _w, line.begin());
            squares(line, _w, v, z);
            for (int x = 0; x < _w; ++x) _distance[size_t(y * _w + x)] += (outside ? 1.f : -1.f) * std::sqrt(line[size_t(x)]);
        }
    }
}

float Outline::operator()(V2 p) const {
    const float x = std::clamp(p.x - 0.5f, 0.f, float(_w) - 1.001f), y = std::clamp(p.y - 0.5f, 0.f, float(_h) - 1.001f);
    const int x0 = int(x), y0 = int(y);
    const float* d = &_distance[size_t(y0 * _w + x0)];
    return mix(mix(d[0], d[1], x - float(x0)), mix(d[_w], d[_w + 1], x - float(x0)), y - float(y0));
}

// ---- Studio ----

Col Studio::around(V3 d) const {
    const V2 on_lamp{dot(d, unit({0.8f, 0, 0.5f})), dot(d, unit({0.35f, -0.72f, -0.5f}))};  // across and along the square lamp
    const float lamp = dot(d, LAMP) > 0 ? cover(box(on_lamp, {0.34f, 0.3f}, 0.1f), 0.1f) : 0;
    const Col sky = mix(below, above, smooth(0.35f, -0.6f, d.y));
    // Without this light, metal that faces the viewer would be black.
    const float room = 0.34f * smooth(0.1f, 1, dot(d, LAMP));
    return sky * 0.7f + key * (1.1f * lamp + room) + left * smooth(-0.72f, -0.95f, d.x) + right * smooth(0.72f, 0.95f, d.x);
}

Col Studio::lit(V3 n, V3 to_eye, const Surface& s, float shade, float open) const {
    const float facing = clamp01(dot(n, to_eye)), edge = power(1 - facing, 4);
    // The light reaches a little around the edge, as on skin and vinyl.
    const float lamp = clamp01(dot(n, LAMP) * 0.85f + 0.15f) * shade;
    const Col diffuse = key * lamp * 0.8f + mix(below, above, clamp01(0.5f - n.y / 2)) * open;
    const Col rim = (left * clamp01(-n.x * 0.9f - 0.1f) + right * clamp01(n.x * 0.9f - 0.1f)) * (power(1 - facing, 2) * open);
    const V3 away = n * (2 * dot(n, to_eye)) - to_eye;
    const float mirror = mix(mix(0.05f, 1.f, edge) * s.gloss, 0.9f, s.metal) * mix(0.35f, 1, open);
    const Col colour = solid(s.colour), white{1, 1, 1, 1};
    return solid(colour * diffuse * (1 - 0.85f * s.metal) + rim * mix(white, colour, 0.5f) + around(away) * mix(white, colour, s.metal) * mirror +
                 colour * s.glow);
}

// ---- Files ----

namespace {

std::vector<uint8_t> bytes(const Image& picture, int channels) {
    static const std::vector<float> screen = [] {  // a table of square roots: dark colours need finer steps
        std::vector<float> table(4097);
        for (size_t i = 0; i < table.size(); ++i) table[i] = 255 * to_screen(float(i * i) / (4096.f * 4096.f));
        return table;
    }();
    std::vector<uint8_t> out(picture.px.size() * size_t(channels));
    uint8_t* to = out.data();
    for (int y = 0; y < picture.h; ++y)
        for (int x = 0; x < picture.w; ++x, to += channels) {
            const Col& c = picture.at(x, y);
            if (channels == 4 && x > 0 && std::memcmp(&c, &c - 1, sizeof c) == 0) {
                std::copy_n(to - 4, 4, to);
                continue;
            }
            // Pure light must cover a little, or a file would not show it.
            const float a = clamp01(std::max({c.a, c.r, c.g, c.b}));
            const float back = channels == 4 && a > 0 ? 1 / a : 1;        // files are not premultiplied
            const float dither = channels == 4 ? 0.5f : chance(x, y, 5);  // no bands in dark skies
            const float light[]{c.r, c.g, c.b};
            for (size_t i = 0; i < 3; ++i)
                to[i] = uint8_t(std::min(screen[size_t(std::sqrt(clamp01(light[i] * back)) * 4096 + 0.5f)] + dither, 255.f));
            if (channels == 4) to[3] = uint8_t(a * 255 + 0.5f);
        }
    return out;
}

bool is_png(const std::string& path) { return path.ends_with(".png"); }

}  // namespace

void save(const Image& picture, const std::string& path, Colours colours) {
    if (is_png(path)) {
        png_image info{};
        info.version = PNG_IMAGE_VERSION, info.format = PNG_FORMAT_RGBA;
        // Without filters, which guess a pixel from its neighbours.
        info.flags = colours == Colours::flat ? PNG_IMAGE_FLAG_FAST : 0;
        info.width = png_uint_32(picture.w), info.height = png_uint_32(picture.h);
        if (!png_image_write_to_file(&info, path.c_str(), 0, bytes(picture, 4).data(), 0, nullptr)) throw std::runtime_error("cannot write " + path);
        return;
    }
    const std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "wb"), std::fclose);
    if (!file) throw std::runtime_error("cannot write " + path);
    jpeg_compress_struct out;
    jpeg_error_mgr errors;
    out.err = jpeg_std_error(&errors);
    jpeg_create_compress(&out);
    jpeg_stdio_dest(&out, file.get());
    out.image_width = JDIMENSION(picture.w), out.image_height = JDIMENSION(picture.h), out.input_components = 3, out.in_color_space = JCS_RGB;
    jpeg_set_defaults(&out);
    jpeg_set_quality(&out, 85, TRUE);
    out.comp_info[0].h_samp_factor = out.comp_info[0].v_samp_factor = 1;  // full colour: neon edges bleed otherwise
    out.optimize_coding = TRUE;                                           // progressive ones are as small but take eight times as long to read
    jpeg_start_compress(&out, TRUE);
    std::vector<uint8_t> data = bytes(picture, 3);
    while (out.next_scanline < out.image_height) {
        JSAMPROW row = &data[size_t(out.next_scanline) * size_t(picture.w) * 3];
        jpeg_write_scanlines(&out, &row, 1);
    }
    jpeg_finish_compress(&out);
    jpeg_destroy_compress(&out);
}

std::string stem(const std::string& path) {
    const size_t from = path.rfind('/') + 1;
    return path.substr(from, path.rfind('.') - from);
}
