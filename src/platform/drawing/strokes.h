// What a canvas was told, as rectangles of four corners each, ready to be copied into a frame.
// Lengths are pixels of the density it was drawn for, counted from the control's top left corner.
#pragma once
#include "platform/drawing/canvas.h"
#include "platform/text/glyphs.h"
#include "platform/drawing/renderer.h"
#include "platform/drawing/texture.h"
#include <algorithm>

// std::bit_cast, which the library of the browser's build lacks
template <class To, class From> constexpr To same_bits(const From& from) { return __builtin_bit_cast(To, from); }

struct PackedColor {   // a colour as the shader takes it: times alpha, 8192 is 1
    static constexpr float ONE = 8192;
    int16_t r, g, b, a;   // a below 0: adds to what lies beneath

    PackedColor() = default;
    PackedColor(const Color& c, bool adds);
    PackedColor times(const Color& tint) const;
};
inline PackedColor::PackedColor(const Color& c, bool adds) {
    const float alpha = std::clamp(c.a, 0.f, 1.f);
    const auto part = [alpha](float v) { return uint64_t(int(std::clamp(v, 0.f, 3.999f) * alpha * ONE + 0.5f)); };
    const uint64_t covers = uint16_t(int16_t(alpha * (adds ? -ONE : ONE)));
    // One write for all four parts, since reading them together would otherwise wait for four writes
    *this = same_bits<PackedColor>(part(c.r) | part(c.g) << 16 | part(c.b) << 32 | covers << 48);
}

struct Vertex {
    float x, y;
    uint16_t u, v;   // 65535: the end of a large picture; of the atlas see Atlas::STEPS
    PackedColor paint;
};
struct Quad {   // corners, clockwise
    Vec2 a, b, c, d;
    Quad(Vec2 a, Vec2 b, Vec2 c, Vec2 d) : a(a), b(b), c(c), d(d) {}
    Quad(const Rect& r) : Quad(r.at(), {r.right(), r.y}, {r.right(), r.bottom()}, {r.x, r.bottom()}) {}
    Quad(const Matrix& m, const Rect& r)
        : Quad(m(r.at()), m({r.right(), r.y}), m({r.right(), r.bottom()}), m({r.x, r.bottom()})) {}
};

// A place in a texture, as vertices count it
inline uint16_t texture_step(float v) { return uint16_t(std::clamp(v, 0.f, 65535.f) + 0.5f); }

struct StrokeRun {                        // quads that one texture serves
    std::shared_ptr<Texture> texture{};   // null: a page of the atlas
    int page = 0;
    Filter filter = Filter::smooth;
    bool any_filter = true;     // only plain colours so far
    int halvings = 0;           // of a large picture shown small: how often its size is halved
    Rect part{0, 0, 1, 1};      // of the texture; nothing outside is read
    int first = 0, count = 0;   // quads
    bool upright = true;        // all are rectangles, not turned or mirrored: two corners tell where each lies
    Rect bounds{};
};

struct Strokes {
    void begin(Vec2 size, float density, const Ink& ink, Filter filter, Blend blend);
    void end();

    // Adds so many quads and returns their corners; the caller fills in all of them.
    Vertex* add(int quads, bool upright = false) {
        runs.back().upright &= upright;
        if (_size + quads > _capacity) _grow(quads);
        Vertex* first = &vertices[size_t(_size) * 4];
        _size += quads;
        return first;
    }
    void add(const Quad& q, const AtlasSpot& s, PackedColor paint, bool upright = false) {
        Vertex* v = add(1, upright);
        v[0] = {q.a.x, q.a.y, s.left, s.top, paint};
        v[1] = {q.b.x, q.b.y, s.right, s.top, paint};
        v[2] = {q.c.x, q.c.y, s.right, s.bottom, paint};
        v[3] = {q.d.x, q.d.y, s.left, s.bottom, paint};
    }
    void add(const Rect& r, const AtlasSpot& s, PackedColor paint) { add(r, s, paint, true); }
    void use_white() {
        if (runs.empty() || runs.back().texture || runs.back().page) _start_run({});
    }
    void use_page(int page);
    void use_texture(const std::shared_ptr<Texture>&, Rect part, int halvings);

    PackedColor paint(const Color& c) {
        bright |= std::max(std::max(c.r, c.g), c.b) > 1;
        return PackedColor(c, blend == Blend::add);
    }

    std::unique_ptr<Vertex[]> vertices;
    std::vector<StrokeRun> runs;
    int quads() const { return _size; }
    int version = 0;         // of what was drawn; never the same twice
    int changed_since = 0;   // the version before it, and where they differ; 0: anywhere
    Rect changed{};
    int atlas_generation = 0;
    bool bright = false;   // colours beyond 1

    Vec2 size{};
    float density = 0;
    Ink ink{};
    GlyphSizes glyph_sizes;
    Filter filter = Filter::smooth;
    Blend blend = Blend::mix;
    Transform transform{};
    Matrix at{};                         // from units to pixels
    bool upright = true, exact = true;   // not turned or mirrored; no transform at all

private:
    void _compare();
    void _grow(int quads);
    void _drop_unused_run();
    void _start_run(StrokeRun);
    int _size = 0, _capacity = 0;
    std::unique_ptr<Vertex[]> _old_vertices;   // while it is drawn anew
    std::vector<StrokeRun> _old_runs;
    int _old_capacity = 0;
};
