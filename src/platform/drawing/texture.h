// Pictures in the graphics memory. What is small shares one texture, so that most of a frame is one drawing call:
// letters, pictures, the shapes of round corners, and a white spot for everything without a picture.
// Colours here are premultiplied.
#pragma once
#include "platform/drawing/gl.h"
#include "platform/drawing/picture.h"
#include <atomic>
#include <unordered_map>

// Premultiplied pixels on their way to the graphics memory.
struct Raster {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;   // bytes r, g, b, a

    Raster() = default;
    Raster(int width, int height) : width(width), height(height), pixels(size_t(width) * size_t(height)) {}
    explicit Raster(const Pixels&);
    Raster part(int x, int y, int w, int h) const;
    Raster half() const;   // each pixel the mean of four
};

struct AtlasSpot {   // a place in the shared texture, in sixteenths of its pixels
    int page = 0;
    uint16_t left = 0, top = 0, right = 0, bottom = 0;
};

class Atlas {
public:
    static constexpr int STEPS = 16;                    // parts of a pixel, in which an AtlasSpot counts
    static constexpr int WIDTH = 2048, HEIGHT = 1024;   // of a page

    // repeat_edges: neighbours in the texture never shine in, however the picture is scaled
    AtlasSpot add(const Raster&, bool repeat_edges);
    const AtlasSpot& white() { return _white.right ? _white : _add_white(); }
    int generation() const { return _generation; }   // spots of an older generation are void
    int pages() const { return int(_pages.size()); }
    void clear();
    GLuint texture(int page);   // with all that was added
    int64_t bytes() const { return int64_t(_pages.size()) * WIDTH * HEIGHT * 4; }

private:
    // a row of things of about the same height
    struct Shelf {
        int y, height, used = 0, uploaded = 0;
    };
    struct Page {
        std::unique_ptr<uint32_t[]> pixels;   // memory is taken as it fills
        std::vector<Shelf> shelves;
        int bottom = 0;
        GLuint id = 0;
    };
    Shelf* _find_room(Page&, int w, int h);
    const AtlasSpot& _add_white();

    std::vector<Page> _pages;
    int _generation = 1;
    AtlasSpot _white;
};
extern Atlas atlas;

// What a Picture stands for: pixels that are uploaded when first drawn, or what a Target paints into.
struct Texture {
    struct Coming {};
    explicit Texture(Raster pixels);
    Texture(int width, int height);   // to paint into
    Texture(Vec2 size, Coming);       // shows nothing until replace() brings its pixels
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    bool is_small() const { return _small; }
    bool is_coming() const { return _coming; }
    AtlasSpot spot(Rect part, int halvings);   // of a small picture; halvings: how often its size is halved
    GLuint id(bool shrunk = false);            // of a large picture; shrunk: shown much smaller than it is
    void replace(Raster pixels);               // by others of the same size
    void painted() { ++stamp, any_painted = true, _shrunk = false; }
    int64_t bytes() const;

    int stamp = 0;                            // grows when what is shown changes
    static inline bool any_painted = false;   // since the last frame

    const int width, height;

private:
    Raster _pixels;   // kept for small ones
    GLuint _id = 0;
    bool _shrunk = false;   // how it is read at the moment
    int _halved = -1;       // the stamp of its smaller versions
    bool _small, _coming = false;
    int _generation = 0;
    std::unordered_map<uint64_t, AtlasSpot> _spots;   // by part and halvings
};
void free_dead_textures();   // frees the textures of pictures that have ended, in whatever thread
extern std::atomic<int64_t> texture_bytes;
