#include "platform/drawing/texture.h"
#include <algorithm>
#include <cstring>
#include <mutex>
#include <utility>

Atlas atlas;
std::atomic<int64_t> texture_bytes = 0;

namespace {
constexpr GLenum BGRA = 0x80E1;   // desktop OpenGL only

constexpr int SMALL_SIDE = 160, SMALL_STRIP = 128, STRIP_LENGTH = 2040;   // a strip: a sheet of block pictures

std::mutex dead_lock;
std::vector<GLuint>& dead = *new std::vector<GLuint>;   // never destroyed: kept pictures end as late as at exit

// Gives the bound texture room for a picture. Mesa's painter is three times as fast when source and target both store blue
// first.
void make_room(int level, int width, int height) {
    if (gl.es) gl.TexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    else gl.TexImage2D(GL_TEXTURE_2D, level, GL_RGBA, width, height, 0, BGRA, GL_UNSIGNED_BYTE, nullptr);
}
// Does what GenerateMipmap() does, for which Mesa's painter would first compile shaders for 50 ms.
void upload_halves(Raster half) {
    for (int level = 1; half.width > 1 || half.height > 1; ++level) {
        half = half.half();
        make_room(level, half.width, half.height);
        gl.TexSubImage2D(
            GL_TEXTURE_2D, level, 0, 0, half.width, half.height, GL_RGBA, GL_UNSIGNED_BYTE, half.pixels.data());
    }
}
// Makes a texture with room for a picture, and binds it.
GLuint make_texture(int width, int height) {
    GLuint id = 0;
    gl.GenTextures(1, &id);
    gl.BindTexture(GL_TEXTURE_2D, id);
    make_room(0, width, height);
    for (const GLenum way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        gl.TexParameteri(GL_TEXTURE_2D, way, GL_CLAMP_TO_EDGE);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    return id;
}

uint32_t mean(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    uint32_t out = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        const uint32_t sum = ((a >> shift) & 255) + ((b >> shift) & 255) + ((c >> shift) & 255) + ((d >> shift) & 255);
        out |= ((sum + 2) / 4) << shift;
    }
    return out;
}
}   // namespace

Raster::Raster(const Pixels& from) : Raster(from.width, from.height) {
    for (size_t i = 0; i < pixels.size(); ++i) {
        const uint8_t* p = &from.rgba[i * 4];
        const uint32_t a = p[3];
        if (a == 255) {
            std::memcpy(&pixels[i], p, 4);
            continue;
        }
        auto part = [a](uint32_t v) { return (v * a + 127) / 255; };
        pixels[i] = part(p[0]) | part(p[1]) << 8 | part(p[2]) << 16 | a << 24;
    }
}
Raster Raster::part(int x, int y, int w, int h) const {
    Raster out(w, h);
    for (int row = 0; row < h; ++row)
        std::copy_n(&pixels[size_t(y + row) * size_t(width) + size_t(x)], w, &out.pixels[size_t(row) * size_t(w)]);
    return out;
}
Raster Raster::half() const {
    Raster out(std::max(1, width / 2), std::max(1, height / 2));
    auto at = [&](int x, int y) {
        return pixels[size_t(std::min(y, height - 1)) * size_t(width) + size_t(std::min(x, width - 1))];
    };
    for (int y = 0; y < out.height; ++y)
        for (int x = 0; x < out.width; ++x)
            out.pixels[size_t(y) * size_t(out.width) + size_t(x)] =
                mean(at(2 * x, 2 * y), at(2 * x + 1, 2 * y), at(2 * x, 2 * y + 1), at(2 * x + 1, 2 * y + 1));
    return out;
}

// ---- The shared texture ----

AtlasSpot Atlas::add(const Raster& what, bool repeat_edges) {
    const int w = what.width + 2, h = what.height + 2;   // a rim of one pixel
    // A picture larger than a page is halved, and stretched when drawn
    if (w > WIDTH || h > HEIGHT) return add(what.half(), repeat_edges);
    int number = 0;
    Shelf* shelf = nullptr;
    while (true) {
        if (number == pages()) _pages.emplace_back().pixels.reset(new uint32_t[size_t(WIDTH) * HEIGHT]);
        shelf = _find_room(_pages[size_t(number)], w, h);
        if (shelf) break;
        ++number;
    }
    const int x = shelf->used, y = shelf->y;
    shelf->used += w;
    for (int row = 0; row < h; ++row) {
        uint32_t* to = &_pages[size_t(number)].pixels[size_t(y + row) * WIDTH + size_t(x)];
        const int from = std::clamp(row - 1, 0, what.height - 1);
        if (from != row - 1 && !repeat_edges) {
            std::fill_n(to, w, 0u);
            continue;
        }
        const uint32_t* source = &what.pixels[size_t(from) * size_t(what.width)];
        std::copy_n(source, what.width, to + 1);
        to[0] = repeat_edges ? source[0] : 0;
        to[w - 1] = repeat_edges ? source[what.width - 1] : 0;
    }
    const auto steps = [](int pixel) { return uint16_t(pixel * STEPS); };
    return {number, steps(x + 1), steps(y + 1), steps(x + 1 + what.width), steps(y + 1 + what.height)};
}
// The shelf where a picture fits best, or a new one; null when the page is full.
Atlas::Shelf* Atlas::_find_room(Page& page, int w, int h) {
    Shelf* best = nullptr;
    for (Shelf& shelf : page.shelves)
        if (shelf.height >= h && shelf.height <= h + h / 4 + 2 && shelf.used + w <= WIDTH
            && (!best || shelf.height < best->height))
            best = &shelf;
    if (best) return best;
    const int height = std::min((h + 3) / 4 * 4, HEIGHT - page.bottom);
    if (height < h) return nullptr;
    page.shelves.push_back({page.bottom, height});
    page.bottom += height;
    return &page.shelves.back();
}
const AtlasSpot& Atlas::_add_white() {
    Raster block(4, 4);
    std::fill(block.pixels.begin(), block.pixels.end(), ~0u);
    const AtlasSpot all = add(block, true);
    const uint16_t x = uint16_t((all.left + all.right) / 2), y = uint16_t((all.top + all.bottom) / 2);
    return _white = {0, x, y, x, y};
}
void Atlas::clear() {
    for (const Page& page : _pages)
        if (page.id) gl.DeleteTextures(1, &page.id);
    _pages.clear();
    _white = {};
    ++_generation;
}
GLuint Atlas::texture(int number) {
    Page& page = _pages[size_t(number)];
    if (!page.id) page.id = make_texture(WIDTH, HEIGHT);
    bool bound = false;
    for (Shelf& shelf : page.shelves) {
        if (shelf.uploaded == shelf.used) continue;
        if (!std::exchange(bound, true))
            gl.BindTexture(GL_TEXTURE_2D, page.id), gl.PixelStorei(GL_UNPACK_ROW_LENGTH, WIDTH);
        gl.TexSubImage2D(GL_TEXTURE_2D, 0, shelf.uploaded, shelf.y, shelf.used - shelf.uploaded, shelf.height, GL_RGBA,
            GL_UNSIGNED_BYTE, &page.pixels[size_t(shelf.y) * WIDTH + size_t(shelf.uploaded)]);
        shelf.uploaded = shelf.used;
    }
    if (bound) gl.PixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    return page.id;
}

// ---- Single pictures ----

static bool fits_atlas(int w, int h) {
    return std::max(w, h) <= SMALL_SIDE
        || (std::min(w, h) <= SMALL_STRIP && w <= STRIP_LENGTH && h <= Atlas::HEIGHT - 2);
}

Texture::Texture(Raster pixels)
    : width(pixels.width), height(pixels.height), _pixels(std::move(pixels)), _small(fits_atlas(width, height)) {}
Texture::Texture(int width, int height) : width(width), height(height), _small(false) {
    _id = make_texture(width, height);
    texture_bytes += bytes();
}
Texture::Texture(Vec2 size, Coming) : width(int(size.x)), height(int(size.y)), _small(false), _coming(true) {}
Texture::~Texture() {
    if (!_id) return;
    const std::lock_guard lock(dead_lock);
    dead.push_back(_id);
    texture_bytes -= bytes();
}
int64_t Texture::bytes() const { return int64_t(width) * height * 4; }

static GLuint clear_texture() {
    static const GLuint id = [] {
        const uint32_t clear = 0;
        const GLuint made = make_texture(1, 1);
        gl.TexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &clear);
        return made;
    }();
    gl.BindTexture(GL_TEXTURE_2D, id);
    return id;
}

GLuint Texture::id(bool shrunk) {
    if (_coming) return clear_texture();
    if (!_id) {
        _id = make_texture(width, height);
        gl.TexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, _pixels.pixels.data());
        texture_bytes += bytes();
        if (shrunk && gl.painted_by_processor) upload_halves(std::move(_pixels)), _halved = stamp;
        _pixels = {};
    }
    if (shrunk != _shrunk) {
        gl.BindTexture(GL_TEXTURE_2D, _id);
        if (shrunk && _halved != stamp) gl.GenerateMipmap(GL_TEXTURE_2D), _halved = stamp;
        gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrunk ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        _shrunk = shrunk;
    }
    return _id;
}

void Texture::replace(Raster pixels) {
    painted();
    _coming = false;
    _small = false;   // the shared texture would fill up with films
    if (!_id) {
        _pixels = std::move(pixels);
        return;
    }
    gl.BindTexture(GL_TEXTURE_2D, _id);
    gl.TexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.pixels.data());
}

AtlasSpot Texture::spot(Rect part, int halvings) {
    if (_generation != atlas.generation()) {
        _spots.clear();
        _generation = atlas.generation();
    }
    const int x = std::clamp(int(std::lround(part.x)), 0, width - 1),
              y = std::clamp(int(std::lround(part.y)), 0, height - 1);
    const int w = std::clamp(int(std::lround(part.right())), x + 1, width) - x,
              h = std::clamp(int(std::lround(part.bottom())), y + 1, height) - y;
    const uint64_t key =
        uint64_t(x) | uint64_t(y) << 14 | uint64_t(w) << 28 | uint64_t(h) << 42 | uint64_t(halvings) << 56;
    const auto [found, added] = _spots.try_emplace(key);
    if (added) {
        Raster pixels = _pixels.part(x, y, w, h);
        for (int i = 0; i < halvings; ++i) pixels = pixels.half();
        found->second = atlas.add(pixels, true);
    }
    return found->second;
}

void free_dead_textures() {
    std::vector<GLuint> ids;
    {
        const std::lock_guard lock(dead_lock);
        ids.swap(dead);
    }
    if (gl.ready && !ids.empty()) gl.DeleteTextures(GLsizei(ids.size()), ids.data());
}
