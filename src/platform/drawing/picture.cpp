#include "platform/drawing/picture.h"
#include "base/frame.h"
#include "base/jobs.h"
#include "base/log.h"
#include "platform/system/files.h"
#include "platform/drawing/texture.h"
#include <SDL_image.h>
#include <algorithm>
#include <cstring>
#include <list>
#include <map>
#include <mutex>
#include <utility>

namespace {
constexpr int LARGEST_SIDE = 4096;
constexpr int64_t MOST_PIXELS = 64 << 20;     // larger pictures are not decoded
constexpr int64_t LARGEST_FILE = 256 << 20;   // a player may choose a film by mistake
constexpr int64_t HEAD_BYTES = 32;   // of a picture that the browser's page brings later: its size is known already
constexpr int64_t KEPT_BYTES = 192 << 20;   // of pictures that nobody shows at the moment

// Width and height as the file's head states them: a small file can ask for any amount of memory.
struct Extent {
    int64_t width = 0, height = 0;
};
struct Bytes {
    std::string_view all;
    int64_t big(size_t at, int count) const {
        int64_t value = 0;
        for (int i = 0; i < count; ++i) value = value << 8 | byte(at + size_t(i));
        return value;
    }
    int64_t little(size_t at, int count) const {
        int64_t value = 0;
        for (int i = count; i-- > 0;) value = value << 8 | byte(at + size_t(i));
        return value;
    }
    int64_t byte(size_t at) const { return at < all.size() ? uint8_t(all[at]) : 0; }
};
// Checks a whole file, because the PNG reader never ends where a part claims to be longer than the file.
Extent png_extent(Bytes in) {
    for (size_t at = 8; at + 12 <= in.all.size();) {
        const int64_t length = in.big(at, 4);
        if (length == 0 && in.all.substr(at + 4, 4) == "IEND") return {in.big(16, 4), in.big(20, 4)};
        at += 12 + size_t(length);
    }
    return {};
}
Extent jpeg_extent(Bytes in) {
    for (size_t at = 2; at + 9 < in.all.size() && in.byte(at) == 0xff;) {
        const int64_t mark = in.byte(at + 1);
        if (mark == 0xff) {
            ++at;
            continue;
        }
        if (mark == 1 || (mark >= 0xd0 && mark <= 0xd7)) {   // without a length
            at += 2;
            continue;
        }
        if (mark >= 0xc0 && mark <= 0xcf && mark != 0xc4 && mark != 0xc8 && mark != 0xcc)
            return {in.big(at + 7, 2), in.big(at + 5, 2)};
        at += 2 + size_t(in.big(at + 2, 2));
    }
    return {};
}
Extent webp_extent(Bytes in) {
    const std::string_view kind = in.all.substr(12, 4);
    if (kind == "VP8X") return {in.little(24, 3) + 1, in.little(27, 3) + 1};
    if (kind == "VP8 ") return {in.little(26, 2) & 0x3fff, in.little(28, 2) & 0x3fff};
    if (kind == "VP8L") return {(in.little(21, 4) & 0x3fff) + 1, (in.little(21, 4) >> 14 & 0x3fff) + 1};
    return {};
}
Extent stated_extent(std::string_view bytes) {   // the first bytes of a file are enough
    const Bytes in{bytes};
    if (bytes.size() < 30) return {};
    if (bytes.starts_with("\x89PNG")) return {in.big(16, 4), in.big(20, 4)};
    if (bytes.starts_with("\xff\xd8")) return jpeg_extent(in);
    if (bytes.starts_with("RIFF") && bytes.substr(8, 4) == "WEBP") return webp_extent(in);
    if (bytes.starts_with("BM")) return {int32_t(in.little(18, 4)), std::abs(int64_t(int32_t(in.little(22, 4))))};
    return {};
}

Extent extent(std::string_view bytes) {
    return bytes.starts_with("\x89PNG") ? png_extent({bytes}) : stated_extent(bytes);
}
bool fits_memory(Extent e) {
    return e.width > 0 && e.height > 0 && e.width <= MOST_PIXELS && e.height <= MOST_PIXELS
        && e.width * e.height <= MOST_PIXELS;
}
// The size in which a picture is kept: large ones are reduced.
Vec2 shown_size(Extent e) {
    if (!fits_memory(e)) return {};
    const int64_t side = std::max(e.width, e.height);
    const auto shrunk = [side](int64_t length) {
        return float(side <= LARGEST_SIDE ? length : std::max<int64_t>(1, length * LARGEST_SIDE / side));
    };
    return {shrunk(e.width), shrunk(e.height)};
}

// Lanczos along one direction: for each pixel of the result, which ones of the source count and how much.
struct Weights {
    struct Row {
        int from;
        std::vector<float> parts;
    };
    std::vector<Row> rows;

    Weights(int from_size, int to_size) {
        const float step = float(from_size) / float(to_size), wide = std::max(step, 1.f), reach = 3 * wide;
        for (int i = 0; i < to_size; ++i) {
            const float middle = (float(i) + 0.5f) * step - 0.5f;
            const int from = std::max(0, int(std::ceil(middle - reach))),
                      to = std::min(from_size - 1, int(std::floor(middle + reach)));
            Row row{from, {}};
            float sum = 0;
            for (int s = from; s <= to; ++s)
                row.parts.push_back(_wave((float(s) - middle) / wide)), sum += row.parts.back();
            for (float& part : row.parts) part /= sum;
            rows.push_back(std::move(row));
        }
    }

private:
    static float _wave(float x) {
        x = std::fabs(x) * TAU / 2;
        return x < 1e-4f ? 1 : 3 * std::sin(x) * std::sin(x / 3) / (x * x);
    }
};
}   // namespace

Pixels::Pixels(int width, int height) : width(width), height(height), rgba(size_t(width) * size_t(height) * 4) {}

Color Pixels::at(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return CLEAR;
    const uint8_t* p = &rgba[(size_t(y) * size_t(width) + size_t(x)) * 4];
    return {float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255, float(p[3]) / 255};
}
void Pixels::set(int x, int y, Color c) {
    if (x < 0 || y < 0 || x >= width || y >= height) return;
    uint8_t* p = &rgba[(size_t(y) * size_t(width) + size_t(x)) * 4];
    for (const float part : {c.r, c.g, c.b, c.a}) *p++ = uint8_t(std::lround(std::clamp(part, 0.f, 1.f) * 255));
}
Pixels Pixels::part(int x, int y, int w, int h) const {
    const int left = std::clamp(x, 0, width), top = std::clamp(y, 0, height);
    const int right = std::clamp(x + w, left, width), bottom = std::clamp(y + h, top, height);
    if (right == left || bottom == top) return {};
    Pixels out(right - left, bottom - top);
    const size_t row = size_t(out.width) * 4;
    for (int i = 0; i < out.height; ++i)
        std::memcpy(&out.rgba[size_t(i) * row], &rgba[(size_t(top + i) * size_t(width) + size_t(left)) * 4], row);
    return out;
}
Pixels Pixels::scaled(int w, int h) const {
    if (!*this || w < 1 || h < 1) return {};
    if (w == width && h == height) return *this;
    // premultiplied, so that clear pixels bring no colour
    struct Light {
        float r, g, b, a;
    };
    const Weights across(width, w), down(height, h);
    size_t most = 0;
    for (const auto& row : down.rows) most = std::max(most, row.parts.size());
    std::vector<Light> rows(size_t(w) * most);   // only the rows that count for one row of the result, used in turn
    const auto row_of = [&](int y) { return &rows[size_t(y) % most * size_t(w)]; };
    const auto shrink_row = [&](int y) {
        Light* to = row_of(y);
        for (int x = 0; x < w; ++x) {
            const auto& [from, parts] = across.rows[size_t(x)];
            const uint8_t* p = &rgba[(size_t(y) * size_t(width) + size_t(from)) * 4];
            Light sum{};
            for (const float part : parts) {
                const float a = part * float(p[3]);
                sum = {sum.r + a * float(p[0]), sum.g + a * float(p[1]), sum.b + a * float(p[2]), sum.a + a};
                p += 4;
            }
            *to++ = sum;
        }
    };
    Pixels out(w, h);
    int ready = 0;
    std::vector<const Light*> near;
    for (int y = 0; y < h; ++y) {
        const auto& [from, parts] = down.rows[size_t(y)];
        while (ready < from + int(parts.size())) shrink_row(ready++);
        near.clear();
        for (size_t i = 0; i < parts.size(); ++i) near.push_back(row_of(from + int(i)));
        for (int x = 0; x < w; ++x) {
            Light sum{};
            for (size_t i = 0; i < parts.size(); ++i) {
                const Light& l = near[i][x];
                sum = {sum.r + parts[i] * l.r, sum.g + parts[i] * l.g, sum.b + parts[i] * l.b, sum.a + parts[i] * l.a};
            }
            if (sum.a > 0) out.set(x, y, {sum.r / sum.a / 255, sum.g / sum.a / 255, sum.b / sum.a / 255, sum.a / 255});
        }
    }
    return out;
}

Pixels decode_pixels(std::string_view bytes) {
    if (int64_t(bytes.size()) > LARGEST_FILE) return {};
    if (!fits_memory(extent(bytes))) return {};
    const auto load = bytes[0] == '\x89' ? IMG_LoadPNG_RW
                    : bytes[0] == '\xff' ? IMG_LoadJPG_RW
                    : bytes[0] == 'R'    ? IMG_LoadWEBP_RW
                                         : IMG_LoadBMP_RW;
    SDL_RWops* file = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    SDL_Surface* read = load(file);   // of the kind whose size was checked
    SDL_RWclose(file);
    if (read && (read->format->palette || SDL_HasColorKey(read))) {
        SDL_Surface* plain = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
        SDL_FreeSurface(std::exchange(read, plain));
    }
    if (!read) return {};
    Pixels out(read->w, read->h);
    const bool whole = SDL_ConvertPixels(read->w, read->h, read->format->format, read->pixels, read->pitch,
                           SDL_PIXELFORMAT_RGBA32, out.rgba.data(), read->w * 4)
                    == 0;
    SDL_FreeSurface(read);
    if (!whole) return {};
    const Vec2 size = shown_size({out.width, out.height});
    return int(size.x) == out.width ? out : out.scaled(int(size.x), int(size.y));
}
Pixels load_pixels(std::string_view path) {
    const auto bytes = file_size(path) > LARGEST_FILE ? std::string() : read_file(path);
    if (!bytes || bytes->size() == HEAD_BYTES) return {};
    Pixels out = decode_pixels(*bytes);
    if (!out) log_warning("%s is no picture", path);
    return out;
}
std::string encode_png(const Pixels& pixels) {
    if (!pixels) return {};
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(pixels.rgba.data()), pixels.width,
        pixels.height, 32, pixels.width * 4, SDL_PIXELFORMAT_RGBA32);
    // As a PNG, noise is a little larger than its pixels
    std::string bytes(pixels.rgba.size() + pixels.rgba.size() / 128 + size_t(pixels.height) * 16 + 4096, 0);
    SDL_RWops* out = SDL_RWFromMem(bytes.data(), int(bytes.size()));
    const bool written = IMG_SavePNG_RW(surface, out, 0) == 0;
    bytes.resize(written ? size_t(SDL_RWtell(out)) : 0);
    SDL_RWclose(out);
    SDL_FreeSurface(surface);
    return bytes;
}

// ---- Handles ----

Picture::Picture(const Pixels& pixels) {
    if (!pixels) return;
    _texture = std::make_shared<Texture>(Raster(pixels));
    _part = {0, 0, float(pixels.width), float(pixels.height)};
}
Picture::Picture(std::shared_ptr<Texture> texture)
    : _texture(std::move(texture)), _part(0, 0, float(_texture->width), float(_texture->height)) {}
void Picture::replace(const Pixels& pixels) {
    if (_texture && _texture->width == pixels.width && _texture->height == pixels.height)
        _texture->replace(Raster(pixels));
    else *this = Picture(pixels);
}
Vec2 Picture::size() const { return _part.size(); }
bool Picture::ready() const { return !_texture || !_texture->is_coming(); }
Picture Picture::part(Rect pixels) const {
    Picture out = *this;
    const float left = std::clamp(pixels.x, 0.f, _part.w), top = std::clamp(pixels.y, 0.f, _part.h);
    out._part = {_part.x + left, _part.y + top, std::clamp(pixels.right(), left, _part.w) - left,
        std::clamp(pixels.bottom(), top, _part.h) - top};
    return out;
}

namespace {
struct Shelf {   // of pictures read from files, the last used first
    struct Entry {
        std::string path;
        Picture picture;
        int64_t bytes;
    };
    std::list<Entry> entries;
    std::map<std::string, std::list<Entry>::iterator, std::less<>> by_path;
    int64_t bytes = 0;
};
Shelf& shelf() {
    static Shelf all;
    return all;
}
}   // namespace

namespace {
const Picture* kept(std::string_view path) {
    Shelf& all = shelf();
    const auto found = all.by_path.find(path);
    if (found == all.by_path.end()) return nullptr;
    all.entries.splice(all.entries.begin(), all.entries, found->second);
    return &found->second->picture;
}
Picture keep(std::string_view path, Picture picture) {
    Shelf& all = shelf();
    const Vec2 size = picture.size();
    all.entries.push_front({std::string(path), std::move(picture), int64_t(size.x * size.y) * 4});
    all.by_path.emplace(path, all.entries.begin());
    all.bytes += all.entries.front().bytes;
    for (auto entry = all.entries.end(); all.bytes > KEPT_BYTES && --entry != all.entries.begin();) {
        if (entry->picture.is_shared()) continue;
        all.bytes -= entry->bytes;
        all.by_path.erase(entry->path);
        entry = all.entries.erase(entry);
    }
    return all.entries.front().picture;
}
Raster decoded(std::string_view path, Vec2 size) {   // a damaged file may hold less than its head says
    const Pixels pixels = load_pixels(path);
    return pixels ? Raster(pixels.scaled(int(size.x), int(size.y))) : Raster();
}
void bring(Texture& texture, Raster pixels) {
    if (texture.is_coming() && pixels.width) texture.replace(std::move(pixels));
}
}   // namespace

Picture load_picture(std::string_view path) {
    const Picture* known = kept(path);
    if (!known && file_size(path) == HEAD_BYTES) return load_soon(path);
    if (!known) return keep(path, Picture(file_exists(path) ? load_pixels(path) : Pixels()));
    if (!known->ready()) bring(*known->_texture, decoded(path, known->size()));   // needed at once
    return *known;
}
Picture load_soon(std::string_view path) {
    if (const Picture* known = kept(path)) return *known;
    constexpr size_t HEAD = 1 << 17;   // cameras write much before the size
    const Vec2 size = shown_size(stated_extent(read_start(path, HEAD)));
    if (size.x < 1) return load_picture(path);   // missing, or no picture
    static Owner loading;
    const auto texture = std::make_shared<Texture>(size, Texture::Coming());
    run_job(
        &loading, [path = std::string(path), size] { return std::make_shared<Raster>(decoded(path, size)); },
        [to = std::weak_ptr(texture)](const std::shared_ptr<Raster>& pixels) {
            if (const auto texture = to.lock()) bring(*texture, std::move(*pixels));
        });
    return keep(path, Picture(texture));
}
void forget_pictures() { shelf() = {}; }
void finish_pictures() {   // the page has brought the remaining files
    std::vector<std::string> waiting;
    for (const auto& entry : shelf().entries)
        if (!entry.picture.ready()) waiting.push_back(entry.path);
    for (const std::string& path : waiting) load_picture(path);
}
