#include "platform/canvas.h"
#include "platform/glyphs.h"
#include "platform/strokes.h"
#include <algorithm>
#include <map>

// ---- Recording ----

PackedColor::PackedColor(const Color& c, bool adds) {
    const float alpha = std::clamp(c.a, 0.f, 1.f);
    auto part = [alpha](float v) { return int16_t(std::clamp(v, 0.f, 3.999f) * alpha * ONE + 0.5f); };
    r = part(c.r), g = part(c.g), b = part(c.b);
    a = int16_t(alpha * (adds ? -ONE : ONE));
}
PackedColor PackedColor::times(const Color& tint) const {
    const float alpha = std::clamp(tint.a, 0.f, 1.f);
    auto part = [alpha](int16_t v, float by) { return int16_t(std::min(float(v) * by * alpha, 32767.f)); };
    PackedColor out;
    out.r = part(r, tint.r), out.g = part(g, tint.g), out.b = part(b, tint.b);
    out.a = int16_t(float(a) * alpha);
    return out;
}

void Strokes::begin(Vec2 new_size, float new_density, const Ink& new_ink, Filter new_filter, Blend new_blend) {
    static int versions = 0;
    version = ++versions;
    atlas_generation = atlas.generation();
    size = new_size;
    density = new_density;
    ink = new_ink;
    filter = new_filter;
    blend = new_blend;
    transform = {};
    at = Matrix::scaled(density);
    upright = exact = true;
    bright = false;
    runs.clear();
    _size = 0;
    _last_color = {};
    forget_paint();
}
void Strokes::end() {
    for (size_t i = 0; i < runs.size(); ++i) {
        StrokeRun& run = runs[i];
        run.count = (i + 1 < runs.size() ? runs[i + 1].first : _size) - run.first;
        float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
        for (const Vertex *v = &vertices[size_t(run.first) * 4], *end = v + run.count * 4; v != end; ++v) {
            left = std::min(left, v->x), right = std::max(right, v->x);
            top = std::min(top, v->y), bottom = std::max(bottom, v->y);
        }
        run.bounds = {left, top, right - left, bottom - top};
    }
}
void Strokes::_grow(int quads) {
    const int capacity = std::max({16, _capacity * 2, _size + quads});
    std::unique_ptr<Vertex[]> larger(new Vertex[size_t(capacity) * 4]);
    std::copy_n(vertices.get(), size_t(_size) * 4, larger.get());
    vertices = std::move(larger);
    _capacity = capacity;
}
void Strokes::_start_run(StrokeRun run) {
    if (!runs.empty() && runs.back().first == _size) runs.pop_back();   // nothing was drawn with it
    run.first = _size;
    runs.push_back(std::move(run));
}
void Strokes::use_page(int page) {
    if (!runs.empty() && !runs.back().texture && runs.back().page == page && (runs.back().any_filter || runs.back().filter == filter)) {
        runs.back().filter = filter;
        runs.back().any_filter = false;
    } else {
        StrokeRun run;
        run.page = page;
        run.filter = filter;
        run.any_filter = false;
        _start_run(std::move(run));
    }
}
void Strokes::use_texture(const std::shared_ptr<Texture>& texture, Rect part, int halvings) {
    if (!runs.empty() && runs.back().texture == texture && runs.back().filter == filter && runs.back().part == part && runs.back().halvings == halvings) return;
    StrokeRun run;
    run.texture = texture;
    run.filter = filter;
    run.any_filter = false;
    run.part = part;
    run.halvings = halvings;
    _start_run(std::move(run));
}

Recording::Recording() = default;
Recording::Recording(Recording&&) noexcept = default;
Recording& Recording::operator=(Recording&&) noexcept = default;
Recording::~Recording() = default;
bool Recording::empty() const { return !_data || !_data->quads(); }
float Recording::density() const { return _data ? _data->density : 0; }
void Recording::record(Vec2 size, float density, const Ink& ink, const std::function<void(Canvas&)>& draw, Filter filter, Blend blend) {
    if (!_data) _data = std::make_unique<Strokes>();
    _data->begin(size, density, ink, filter, blend);
    Canvas canvas(*_data);
    draw(canvas);
    _data->end();
}

// ---- Pictures of shapes, in the atlas ----

namespace {
float coverage(float inside) { return std::clamp(inside + 0.5f, 0.f, 1.f); }   // of a pixel whose middle lies so far inside
uint32_t white(float alpha) { return uint32_t(std::lround(std::clamp(alpha, 0.f, 1.f) * 255)) * 0x01010101u; }

struct ShapeKey {
    enum Kind { corner, ring, glow, disc, line } kind;
    int radius, size;                              // of discs and lines the whole width
    auto operator<=>(const ShapeKey&) const = default;
};
Raster draw_shape(const ShapeKey& key) {
    const float radius = float(key.radius);
    if (key.kind == ShapeKey::disc || key.kind == ShapeKey::line) {
        const int side = key.radius + 2, across = key.kind == ShapeKey::line ? 1 : side;
        Raster out(across, side);
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < across; ++x) {
                const float dx = key.kind == ShapeKey::line ? 0 : float(x) + 0.5f - float(side) / 2, dy = float(y) + 0.5f - float(side) / 2;
                out.pixels[size_t(y * across + x)] = white(coverage(radius / 2 - std::hypot(dx, dy)));
            }
        return out;
    }
    // The top left corner of something round; its middle is at (middle, middle).
    const int side = key.kind == ShapeKey::corner ? key.size : key.kind == ShapeKey::ring ? std::max(key.radius, key.size) : key.radius + key.size;
    const float middle = key.kind == ShapeKey::glow ? float(side) : radius;
    Raster out(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            const float dx = std::max(0.f, middle - float(x) - 0.5f), dy = std::max(0.f, middle - float(y) - 0.5f);
            const float inside = radius - std::hypot(dx, dy);
            float alpha = coverage(inside);
            if (dx == 0 || dy == 0) alpha = key.kind == ShapeKey::glow ? alpha : 1;
            if (key.kind == ShapeKey::ring && key.radius > key.size) alpha -= coverage(inside - float(key.size));
            if (key.kind == ShapeKey::glow) {
                const float fade = std::clamp(1 + std::min(inside, 0.f) / float(key.size), 0.f, 1.f);
                alpha = fade * fade * (1 - alpha);
            }
            out.pixels[size_t(y * side + x)] = white(alpha);
        }
    return out;
}
AtlasSpot shape_spot(const ShapeKey& key) {
    static std::map<ShapeKey, AtlasSpot> known;
    static int generation = 0;
    if (generation != atlas.generation()) {
        known.clear();
        generation = atlas.generation();
    }
    const auto [found, added] = known.try_emplace(key);
    if (added) found->second = atlas.add(draw_shape(key), key.kind != ShapeKey::disc && key.kind != ShapeKey::line);
    return found->second;
}

// ---- Quads ----

void put(Vertex* v, Vec2 a, Vec2 b, Vec2 c, Vec2 d, uint16_t u, uint16_t t, PackedColor p) {   // around it, one colour, one point of the texture
    v[0] = {a.x, a.y, u, t, p};
    v[1] = {b.x, b.y, u, t, p};
    v[2] = {c.x, c.y, u, t, p};
    v[3] = {d.x, d.y, u, t, p};
}
void put_upright(Vertex* v, float left, float top, float right, float bottom, uint16_t u, uint16_t t, PackedColor p) {
    put(v, {left, top}, {right, top}, {right, bottom}, {left, bottom}, u, t, p);
}
struct Area { float left, top, right, bottom; };   // of the texture, in its own steps
uint16_t step(float v) { return uint16_t(std::clamp(v, 0.f, 65535.f) + 0.5f); }

struct Painter {                                   // in pixels before the transform
    Strokes& to;
    float k;                                       // density

    void rect(float l, float t, float r, float b, PackedColor p) const {
        if (r <= l || b <= t) return;
        to.use_white();
        const AtlasSpot white = atlas.white();
        _put(l, t, r, b, white.left, white.top, white.right, white.bottom, p);
    }
    void textured(float l, float t, float r, float b, AtlasSpot s, PackedColor p) const {
        if (r <= l || b <= t) return;
        to.use_page(s.page);
        _put(l, t, r, b, s.left, s.top, s.right, s.bottom, p);
    }
    // Any four corners, each at a part of the spot.
    void corners(const Vec2 (&at)[4], const Vec2 (&part)[4], AtlasSpot s, PackedColor p) const {
        to.use_page(s.page);
        Vertex* v = to.add(1);
        for (int i = 0; i < 4; ++i) {
            const Vec2 q = _place(at[i]);
            v[i] = {q.x, q.y, step(float(s.left) + part[i].x * float(s.right - s.left)), step(float(s.top) + part[i].y * float(s.bottom - s.top)), p};
        }
    }

private:
    Vec2 _place(Vec2 pixel) const { return to.exact ? pixel : to.at(pixel * (1 / k)); }
    void _put(float l, float t, float r, float b, uint16_t u0, uint16_t v0, uint16_t u1, uint16_t v1, PackedColor p) const {
        const Vec2 a = _place({l, t}), b2 = _place({r, t}), c = _place({r, b}), d = _place({l, b});
        Vertex* v = to.add(1);
        v[0] = {a.x, a.y, u0, v0, p};
        v[1] = {b2.x, b2.y, u1, v0, p};
        v[2] = {c.x, c.y, u1, v1, p};
        v[3] = {d.x, d.y, u0, v1, p};
    }
};

struct Frame { float l, t, r, b; int radius[4]; };   // a box in whole pixels; radii clockwise from the top left

// One corner of a box after the other, as the top left one, mirrored into place.
struct CornerPlace {
    const Frame& f;
    int i;
    bool right() const { return i == 1 || i == 2; }
    bool low() const { return i >= 2; }
    Vec2 at(float x, float y) const { return {right() ? f.r - x : f.l + x, low() ? f.b - y : f.t + y}; }   // from the corner inwards
};
void draw_corner(const Painter& p, const CornerPlace& c, float size, float outside, AtlasSpot s, PackedColor paint) {
    p.corners({c.at(-outside, -outside), c.at(size, -outside), c.at(size, size), c.at(-outside, size)}, {{0, 0}, {1, 0}, {1, 1}, {0, 1}}, s, paint);
}
void fill_round(const Painter& p, const Frame& f, PackedColor paint) {
    const float tl = float(f.radius[0]), tr = float(f.radius[1]), br = float(f.radius[2]), bl = float(f.radius[3]);
    const float top = f.t + std::max(tl, tr), bottom = f.b - std::max(bl, br);
    p.rect(f.l, top, f.r, bottom, paint);
    p.rect(f.l + tl, f.t, f.r - tr, top, paint);
    p.rect(f.l + bl, bottom, f.r - br, f.b, paint);
    if (tl != tr) p.rect(f.l, f.t + tl, f.l + tl, top, paint), p.rect(f.r - tr, f.t + tr, f.r, top, paint);
    if (bl != br) p.rect(f.l, bottom, f.l + bl, f.b - bl, paint), p.rect(f.r - br, bottom, f.r, f.b - br, paint);
    for (int i = 0; i < 4; ++i)
        if (const int r = f.radius[i]) draw_corner(p, {f, i}, float(r), 0, shape_spot({ShapeKey::corner, r, r}), paint);
}
void draw_ring(const Painter& p, const Frame& f, int width, PackedColor paint) {
    const float w = float(width);
    float cell[4];
    for (int i = 0; i < 4; ++i) {
        cell[i] = float(std::max(f.radius[i], width));
        if (f.radius[i]) draw_corner(p, {f, i}, cell[i], 0, shape_spot({ShapeKey::ring, f.radius[i], width}), paint);
        else {
            const Vec2 a = CornerPlace{f, i}.at(0, 0), b = CornerPlace{f, i}.at(w, w);
            p.rect(std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y), paint);
        }
    }
    p.rect(f.l + cell[0], f.t, f.r - cell[1], f.t + w, paint);
    p.rect(f.l + cell[3], f.b - w, f.r - cell[2], f.b, paint);
    p.rect(f.l, f.t + cell[0], f.l + w, f.b - cell[3], paint);
    p.rect(f.r - w, f.t + cell[1], f.r, f.b - cell[2], paint);
}
// Sides of any width and colour within the round outline, mitred where they meet.
void draw_sides(const Painter& p, const Frame& f, const float (&width)[4], const PackedColor (&paint)[4]) {   // left, top, right, bottom
    float cell[4];
    for (int i = 0; i < 4; ++i) {
        const int across = i == 1 || i == 2 ? 2 : 0, down = i >= 2 ? 3 : 1;
        const float w = width[across], h = width[down], c = cell[i] = float(std::max({f.radius[i], int(std::ceil(w)), int(std::ceil(h)), 1}));
        const CornerPlace place{f, i};
        const AtlasSpot s = f.radius[i] ? shape_spot({ShapeKey::corner, f.radius[i], int(c)}) : atlas.white();
        if (h > 0) p.corners({place.at(0, 0), place.at(c, 0), place.at(c, h), place.at(w, h)}, {{0, 0}, {1, 0}, {1, h / c}, {w / c, h / c}}, s, paint[down]);
        if (w > 0) p.corners({place.at(0, 0), place.at(w, h), place.at(w, c), place.at(0, c)}, {{0, 0}, {w / c, h / c}, {w / c, 1}, {0, 1}}, s, paint[across]);
    }
    p.rect(f.l + cell[0], f.t, f.r - cell[1], f.t + width[1], paint[1]);
    p.rect(f.l + cell[3], f.b - width[3], f.r - cell[2], f.b, paint[3]);
    p.rect(f.l, f.t + cell[0], f.l + width[0], f.b - cell[3], paint[0]);
    p.rect(f.r - width[2], f.t + cell[1], f.r, f.b - cell[2], paint[2]);
}
void draw_glow(const Painter& p, const Frame& f, float reach, PackedColor paint) {
    constexpr int MOST = 48;                                 // a wide glow is drawn small and stretched
    AtlasSpot spots[4];
    float cell[4];                                           // from the corner inwards
    for (int i = 0; i < 4; ++i) {
        const float radius = float(std::max(1, f.radius[i])), shrink = std::max(1.f, (radius + reach) / MOST);
        spots[i] = shape_spot({ShapeKey::glow, std::max(1, int(std::lround(radius / shrink))), std::max(1, int(std::lround(reach / shrink)))});
        cell[i] = radius;
        draw_corner(p, {f, i}, radius, reach, spots[i], paint);
    }
    auto last_column = [](AtlasSpot s) { return s.left = s.right = uint16_t(s.right - Atlas::STEPS / 2), s; };
    auto last_row = [](AtlasSpot s) { return s.top = s.bottom = uint16_t(s.bottom - Atlas::STEPS / 2), s; };
    auto upside_down = [](AtlasSpot s) { return std::swap(s.top, s.bottom), s; };
    auto mirrored = [](AtlasSpot s) { return std::swap(s.left, s.right), s; };
    p.textured(f.l + cell[0], f.t - reach, f.r - cell[1], f.t + cell[0], last_column(spots[0]), paint);
    p.textured(f.l + cell[3], f.b - cell[3], f.r - cell[2], f.b + reach, upside_down(last_column(spots[3])), paint);
    p.textured(f.l - reach, f.t + cell[0], f.l + cell[0], f.b - cell[3], last_row(spots[0]), paint);
    p.textured(f.r - cell[1], f.t + cell[1], f.r + reach, f.b - cell[2], mirrored(last_row(spots[1])), paint);
}

// ---- Polygons, in pixels ----

float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
Vec2 unit(Vec2 v) {
    const float length = v.length();
    return length > 0 ? v * (1 / length) : Vec2{};
}
float area(std::span<const Vec2> p) {
    float sum = 0;
    for (size_t i = 0; i < p.size(); ++i) sum += cross(p[i], p[(i + 1) % p.size()]);
    return sum / 2;
}
bool same_place(Vec2 a, Vec2 b) { return std::fabs(a.x - b.x) + std::fabs(a.y - b.y) < 0.01f; }
// Three indices a triangle. Rings closed by a seam work too: corners may share a place.
std::vector<int> triangles(std::span<const Vec2> p) {
    const int n = int(p.size());
    const float way = area(p) < 0 ? -1 : 1;
    auto bulges = [&](int a, int b, int c) { return way * cross(p[size_t(b)] - p[size_t(a)], p[size_t(c)] - p[size_t(b)]); };
    std::vector<int> left(p.size()), out;
    for (int i = 0; i < n; ++i) left[size_t(i)] = i;
    auto is_ear = [&](size_t i) {
        const size_t count = left.size();
        const int a = left[(i + count - 1) % count], b = left[i], c = left[(i + 1) % count];
        if (bulges(a, b, c) <= 0) return false;
        for (const int other : left) {
            const Vec2 q = p[size_t(other)];
            if (same_place(q, p[size_t(a)]) || same_place(q, p[size_t(b)]) || same_place(q, p[size_t(c)])) continue;
            auto beside = [&](int from, int to) { return way * cross(p[size_t(to)] - p[size_t(from)], q - p[size_t(from)]); };
            if (beside(a, b) >= 0 && beside(b, c) >= 0 && beside(c, a) >= 0) return false;
        }
        return true;
    };
    while (left.size() > 3) {
        size_t ear = 0;
        while (ear < left.size() && !is_ear(ear)) ++ear;
        if (ear == left.size()) ear = 0;                     // crosses itself: anything that ends
        const size_t count = left.size();
        out.insert(out.end(), {left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count]});
        left.erase(left.begin() + long(ear));
    }
    out.insert(out.end(), left.begin(), left.end());
    return out;
}
bool is_convex(std::span<const Vec2> p) {
    int turns = 0;                                           // bit 1: left, bit 2: right
    float whole = 0;
    for (size_t i = 0; i < p.size(); ++i) {
        const Vec2 a = p[(i + 1) % p.size()] - p[i], b = p[(i + 2) % p.size()] - p[(i + 1) % p.size()];
        const float turn = cross(a, b);
        turns |= turn > 0 ? 1 : turn < 0 ? 2 : 0;
        whole += std::fabs(std::atan2(turn, a.x * b.x + a.y * b.y));
    }
    return turns != 3 && whole < TAU * 1.1f;                 // a star turns one way too, but twice round
}

struct Corner { Vec2 at; uint16_t u, v; PackedColor paint; };
Vertex vertex(const Corner& c) { return {c.at.x, c.at.y, c.u, c.v, c.paint}; }

void fill_polygon(Strokes& to, std::span<const Vec2> points, std::span<const Corner> corners) {
    const size_t n = corners.size();
    if (is_convex(points)) {
        Vertex* v = to.add(int(n - 1) / 2);                  // a fan, two triangles a quad
        for (size_t i = 1; i + 1 < n; i += 2)
            for (const size_t corner : {size_t(0), i, i + 1, std::min(i + 2, n - 1)}) *v++ = vertex(corners[corner]);
        return;
    }
    const auto indices = triangles(points);
    Vertex* v = to.add(int(indices.size() / 3));
    for (size_t i = 0; i < indices.size(); i += 3)
        for (const size_t j : {i, i + 1, i + 2, i + 2}) *v++ = vertex(corners[size_t(indices[j])]);
}
// With an edge that fades over one pixel, half of it outside.
void fill_smooth(Strokes& to, std::span<const Vec2> points, std::vector<Corner> corners) {
    const size_t n = points.size();
    const float way = area(points) < 0 ? -1 : 1;
    std::vector<Corner> outside = corners;
    for (size_t i = 0; i < n; ++i) {
        const Vec2 a = unit(points[i] - points[(i + n - 1) % n]), b = unit(points[(i + 1) % n] - points[i]);
        const Vec2 out_a{a.y * way, -a.x * way}, out_b{b.y * way, -b.x * way}, sum = out_a + out_b;
        const float square = sum.x * sum.x + sum.y * sum.y;
        const Vec2 half = sum * (square > 0.2f ? 1 / square : 1);   // the mitre of half a pixel, not of needles
        corners[i].at = points[i] - half;
        outside[i].at = points[i] + half;
        outside[i].paint = PackedColor(CLEAR, false);
    }
    fill_polygon(to, points, corners);
    Vertex* v = to.add(int(n));
    for (size_t i = 0; i < n; ++i) {
        const size_t next = (i + 1) % n;
        for (const Corner* corner : {&corners[i], &corners[next], &outside[next], &outside[i]}) *v++ = vertex(*corner);
    }
}
std::vector<Vec2> round_outline(const Frame& f) {
    std::vector<Vec2> out;
    for (int i = 0; i < 4; ++i) {
        const float r = float(f.radius[i]), start = TAU * (0.5f + 0.25f * float(i));
        const Vec2 corner = CornerPlace{f, i}.at(r, r);
        const int steps = r > 0 ? std::max(2, int(std::sqrt(r) * 2)) : 0;
        for (int s = 0; s <= steps; ++s) {
            const float angle = start + TAU / 4 * float(s) / float(std::max(1, steps));
            out.push_back(corner + Vec2{std::cos(angle), std::sin(angle)} * r);
        }
    }
    return out;
}
}   // namespace

// ---- Shapes ----

Vec2 Canvas::size() const { return _to.size; }
float Canvas::density() const { return _to.at.scale(); }
Filter Canvas::set_filter(Filter filter) { return std::exchange(_to.filter, filter); }
Blend Canvas::set_blend(Blend blend) {
    const Blend old = std::exchange(_to.blend, blend);
    _to.forget_paint();
    return old;
}
Transform Canvas::set_transform(const Transform& transform) {
    _to.at = Matrix::scaled(_to.density) * Matrix(transform);
    _to.upright = transform.turn == 0 && transform.scale.x > 0 && transform.scale.y > 0;
    _to.exact = transform.turn == 0 && transform.scale == Vec2{1, 1} && transform.shift == Vec2{};
    return std::exchange(_to.transform, transform);
}

void Canvas::fill(Rect r, Color color) {
    if (r.w <= 0 || r.h <= 0 || color.a <= 0) return;
    _to.use_white();
    const AtlasSpot white = atlas.white();
    const PackedColor paint = _to.paint(color);
    const Matrix& m = _to.at;
    if (!_to.upright) return put(_to.add(1), m(r.at()), m({r.right(), r.y}), m({r.right(), r.bottom()}), m({r.x, r.bottom()}), white.left, white.top, paint);
    float left = r.x * m.xx + m.at.x, top = r.y * m.yy + m.at.y, right = left + r.w * m.xx, bottom = top + r.h * m.yy;
    if (right - left < 1) left = std::floor((left + right) / 2), right = left + 1;   // thin lines stay, each as wide as the others
    if (bottom - top < 1) top = std::floor((top + bottom) / 2), bottom = top + 1;
    put_upright(_to.add(1), left, top, right, bottom, white.left, white.top, paint);
}
void Canvas::outline(Rect r, Color color, float width) {
    if (color.a <= 0 || width <= 0) return;
    const float k = density();
    const float w = std::max(1.f, std::round(width * k)) / k;
    auto line_at = [&](float middle) { return std::round((middle - w / 2) * k) / k; };
    const float left = line_at(r.x), top = line_at(r.y), right = line_at(r.right()), bottom = line_at(r.bottom());
    fill({left, top, right + w - left, w}, color);
    if (bottom > top) fill({left, bottom, right + w - left, w}, color);
    fill({left, top + w, w, bottom - top - w}, color);
    if (right > left) fill({right, top + w, w, bottom - top - w}, color);
}

void Canvas::box(Rect r, const Box& box) {
    const float k = _to.density;
    const Painter p{_to, k};
    Frame f{std::round(r.x * k), std::round(r.y * k), std::round(r.right() * k), std::round(r.bottom() * k), {}};
    if (f.r <= f.l || f.b <= f.t) return;
    const int most = int(std::min(f.r - f.l, f.b - f.t)) / 2;
    const float radii[] = {box.radius.top_left, box.radius.top_right, box.radius.bottom_right, box.radius.bottom_left};
    for (int i = 0; i < 4; ++i) f.radius[i] = std::clamp(int(std::lround(radii[i] * k)), 0, most);
    const auto whole = [&](float width) { return width > 0 ? std::max(1.f, std::round(width * k)) : 0; };

    if (box.glow.a > 0 && box.glow_size > 0) draw_glow(p, f, std::max(1.f, std::round(box.glow_size * 2 * k)), _to.paint(box.glow));
    if (box.fill.a > 0) fill_round(p, f, _to.paint(box.fill));
    if (box.picture) _stretch(box, r);
    if (box.cut > 0) {                                       // like every block
        const float w = std::min(whole(box.cut), float(most));
        const bool adds = _to.blend == Blend::add;
        const float a = box.fill.a;
        draw_sides(p, f, {w, w, w, w},
            {PackedColor({1, 1, 1, 0.2f * a}, adds), PackedColor({1, 1, 1, 0.45f * a}, adds), PackedColor({0, 0, 0, 0.22f * a}, adds), PackedColor({0, 0, 0, 0.38f * a}, adds)});
    }
    const Sides& b = box.border;
    if (box.edge.a <= 0 || b == Sides()) return;
    const PackedColor edge = _to.paint(box.edge);
    if (b.left == b.top && b.top == b.right && b.right == b.bottom) draw_ring(p, f, std::min(int(whole(b.left)), std::max(1, most)), edge);
    else draw_sides(p, f, {whole(b.left), whole(b.top), whole(b.right), whole(b.bottom)}, {edge, edge, edge, edge});
}
// The picture's outer parts keep their size, the middle fills the rest.
void Canvas::_stretch(const Box& box, Rect r) {
    const Vec2 size = box.picture.size();
    const Sides& s = box.unstretched;
    if (s == Sides()) return picture(box.picture, r, {}, box.radius);
    const float fit = std::min({1.f, r.w / std::max(1.f, s.left + s.right), r.h / std::max(1.f, s.top + s.bottom)});
    const float from_x[] = {0, s.left, size.x - s.right, size.x}, from_y[] = {0, s.top, size.y - s.bottom, size.y};
    const float to_x[] = {r.x, r.x + s.left * fit, r.right() - s.right * fit, r.right()}, to_y[] = {r.y, r.y + s.top * fit, r.bottom() - s.bottom * fit, r.bottom()};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            const Rect part(from_x[x], from_y[y], from_x[x + 1] - from_x[x], from_y[y + 1] - from_y[y]);
            if (part.w > 0 && part.h > 0) picture(box.picture.part(part), {to_x[x], to_y[y], to_x[x + 1] - to_x[x], to_y[y + 1] - to_y[y]});
        }
}

void Canvas::disc(Vec2 center, float radius, Color color, Edge edge) {
    const float pixels = radius * density();
    if (pixels <= 0 || color.a <= 0) return;
    if (edge == Edge::hard || pixels > 64) {
        const int points = std::clamp(int(std::sqrt(pixels) * 7), 8, 200);
        auto around = arc(center, radius, 0, TAU, points);
        around.pop_back();
        return polygon(around, color, edge);
    }
    static constexpr int SIZES[] = {1, 2, 3, 4, 5, 6, 8, 10, 12, 16, 20, 24, 32, 40, 48, 64, 80, 96, 128};   // whole widths
    const int drawn = *std::lower_bound(std::begin(SIZES), std::end(SIZES) - 1, int(std::ceil(pixels * 2 - 0.01f)));
    const AtlasSpot s = shape_spot({ShapeKey::disc, drawn, 0});
    _to.use_page(s.page);
    const float reach = float(s.right - s.left) / (2 * Atlas::STEPS) * radius / (float(drawn) / 2);
    const Matrix& m = _to.at;
    const Vec2 a = m(center - Vec2{reach, reach}), b = m(center + Vec2{reach, -reach}), c = m(center + Vec2{reach, reach}), d = m(center - Vec2{reach, -reach});
    const PackedColor paint = _to.paint(color);
    Vertex* v = _to.add(1);
    v[0] = {a.x, a.y, s.left, s.top, paint};
    v[1] = {b.x, b.y, s.right, s.top, paint};
    v[2] = {c.x, c.y, s.right, s.bottom, paint};
    v[3] = {d.x, d.y, s.left, s.bottom, paint};
}

void Canvas::line(Vec2 from, Vec2 to, Color color, float width, Edge edge) {
    const Vec2 ends[] = {from, to};
    line(ends, color, width, edge);
}
void Canvas::line(std::span<const Vec2> points, Color color, float width, Edge edge) {
    if (points.size() < 2 || color.a <= 0 || width <= 0) return;
    const float k = density(), pixels = edge == Edge::hard ? std::max(1.f, std::round(width * k)) : std::max(0.5f, width * k);
    if (points.size() == 2 && edge == Edge::hard && _to.upright && (points[0].x == points[1].x || points[0].y == points[1].y)) {
        const Vec2 a = _to.at(points[0]), b = _to.at(points[1]);   // on whole pixels, so that all lines of a grid look the same
        const bool down = points[0].x == points[1].x;
        const float side = std::round((down ? a.x : a.y) - pixels / 2), from = std::min(down ? a.y : a.x, down ? b.y : b.x), to = std::max(down ? a.y : a.x, down ? b.y : b.x);
        _to.use_white();
        const AtlasSpot white = atlas.white();
        if (down) put_upright(_to.add(1), side, from, side + pixels, to, white.left, white.top, _to.paint(color));
        else put_upright(_to.add(1), from, side, to, side + pixels, white.left, white.top, _to.paint(color));
        return;
    }
    static thread_local std::vector<Vec2> path;
    path.clear();
    for (const Vec2 p : points)
        if (const Vec2 q = _to.at(p); path.empty() || (q - path.back()).length() > 0.01f) path.push_back(q);
    if (path.size() < 2) return;
    const bool closed = path.size() > 3 && (path.front() - path.back()).length() < 0.01f;
    if (closed) path.pop_back();

    AtlasSpot s = atlas.white();
    float reach = pixels / 2;
    if (edge == Edge::smooth) {
        const int drawn = std::clamp(int(std::ceil(pixels)), 1, 128);
        s = shape_spot({ShapeKey::line, drawn, 0});
        s.left = s.right = uint16_t((s.left + s.right) / 2);
        reach = float(s.bottom - s.top) / (2 * Atlas::STEPS) * pixels / float(drawn);
    }
    if (edge == Edge::smooth) _to.use_page(s.page);
    else _to.use_white();
    const size_t n = path.size();
    const PackedColor paint = _to.paint(color);
    auto side_at = [&](size_t i) {                           // from the point to the left edge, mitred
        const Vec2 before = closed || i ? unit(path[i] - path[(i + n - 1) % n]) : Vec2{}, after = closed || i + 1 < n ? unit(path[(i + 1) % n] - path[i]) : Vec2{};
        const Vec2 sum = Vec2{before.y, -before.x} + Vec2{after.y, -after.x};
        const float square = sum.x * sum.x + sum.y * sum.y;
        if (before == Vec2{} || after == Vec2{}) return sum * reach;
        return square > 0.25f ? sum * (2 * reach / square) : Vec2{after.y, -after.x} * reach;   // no needles
    };
    const size_t pieces = closed ? n : n - 1;
    Vertex* v = _to.add(int(pieces));
    Vec2 side = side_at(0);
    for (size_t i = 0; i < pieces; ++i) {
        const size_t next = (i + 1) % n;
        const Vec2 next_side = side_at(next), a = path[i] + side, b = path[next] + next_side, c = path[next] - next_side, d = path[i] - side;
        *v++ = {a.x, a.y, s.left, s.top, paint};
        *v++ = {b.x, b.y, s.left, s.top, paint};
        *v++ = {c.x, c.y, s.left, s.bottom, paint};
        *v++ = {d.x, d.y, s.left, s.bottom, paint};
        side = next_side;
    }
}

void Canvas::polygon(std::span<const Vec2> points, Color color, Edge edge) {
    if (color.a <= 0) return;
    _polygon(points, {&color, 1}, edge);
}
void Canvas::polygon(std::span<const Vec2> points, std::span<const Color> corners) {
    if (!corners.empty()) _polygon(points, corners, Edge::hard);
}
void Canvas::_polygon(std::span<const Vec2> points, std::span<const Color> colors, Edge edge) {
    const AtlasSpot white = atlas.white();
    std::vector<Vec2> at;
    std::vector<Corner> corners;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vec2 p = _to.at(points[i]);
        if (!at.empty() && (p == at.back() || (i + 1 == points.size() && p == at.front()))) continue;
        at.push_back(p);
        corners.push_back({p, white.left, white.top, _to.paint(colors[std::min(i, colors.size() - 1)])});
    }
    if (at.size() < 3 || std::fabs(area(at)) < 0.01f) return;
    _to.use_white();
    if (edge == Edge::smooth) fill_smooth(_to, at, std::move(corners));
    else fill_polygon(_to, at, corners);
}

// ---- Pictures ----

void Canvas::picture(const Picture& picture, Rect r, Color tint, Corners cut) {
    if (!picture || tint.a <= 0 || r.w <= 0 || r.h <= 0) return;
    const std::shared_ptr<Texture>& texture = picture._texture;
    const Rect& part = picture._part;
    const Matrix& m = _to.at;
    const float shrinks = std::min(part.w / (r.w * std::hypot(m.xx, m.yx)), part.h / (r.h * std::hypot(m.xy, m.yy)));
    float left, top, right, bottom;                          // in the steps of the texture
    if (texture->is_small()) {
        const int halvings = shrinks > 1.42f && _to.filter == Filter::smooth ? std::min(6, int(std::log2(shrinks) + 0.5f)) : 0;
        const AtlasSpot s = texture->spot(part, halvings);
        _to.use_page(s.page);
        left = s.left, top = s.top, right = s.right, bottom = s.bottom;
    } else {
        const float w = float(texture->width), h = float(texture->height);
        const bool whole = part.w == w && part.h == h;
        _to.use_texture(texture, whole ? Rect(0, 0, 1, 1) : Rect(part.x / w, part.y / h, part.w / w, part.h / h), shrinks > 1.25f ? int(std::ceil(std::log2(shrinks))) : 0);
        left = part.x / w * 65535, top = part.y / h * 65535, right = part.right() / w * 65535, bottom = part.bottom() / h * 65535;
    }
    const PackedColor paint = _to.paint(tint);
    if (!(cut == Corners())) {
        const float k = _to.density;
        Frame f{r.x * k, r.y * k, r.right() * k, r.bottom() * k, {}};
        const float radii[] = {cut.top_left, cut.top_right, cut.bottom_right, cut.bottom_left};
        for (int i = 0; i < 4; ++i) f.radius[i] = std::min(int(std::lround(radii[i] * k)), int(std::min(f.r - f.l, f.b - f.t) / 2));
        std::vector<Vec2> points = round_outline(f);
        std::vector<Corner> corners;
        for (Vec2& p : points) {
            const Vec2 unit_at = p * (1 / k);
            p = m(unit_at);
            corners.push_back({p, step(left + (right - left) * (unit_at.x - r.x) / r.w), step(top + (bottom - top) * (unit_at.y - r.y) / r.h), paint});
        }
        return fill_smooth(_to, points, std::move(corners));
    }
    Vec2 a = m(r.at()), b = m({r.right(), r.y}), c = m({r.right(), r.bottom()}), d = m({r.x, r.bottom()});
    if (_to.exact && std::fabs(b.x - a.x - part.w) < 0.02f && std::fabs(d.y - a.y - part.h) < 0.02f) {   // pixel for pixel: keep it sharp
        const Vec2 off{std::round(a.x) - a.x, std::round(a.y) - a.y};
        a = a + off, b = b + off, c = c + off, d = d + off;
    }
    Vertex* v = _to.add(1);
    v[0] = {a.x, a.y, step(left), step(top), paint};
    v[1] = {b.x, b.y, step(right), step(top), paint};
    v[2] = {c.x, c.y, step(right), step(bottom), paint};
    v[3] = {d.x, d.y, step(left), step(bottom), paint};
}

// ---- Text ----

void Canvas::text(Vec2 baseline, std::string_view text, const Ink& ink, Align align, float width) {
    const Ink& skin = _to.ink;
    const float size = ink.size > 0 ? ink.size : skin.size > 0 ? skin.size : 16;
    const Color color = ink.color ? *ink.color : skin.color.value_or(Color());
    const auto line = shape(ink.font ? ink.font : skin.font, text);
    size_t shown = line->letters.size();
    float length = line->width * size;
    if (width > 0 && length > width + 0.01f) {
        shown = 0;
        length = 0;
        for (const Font::Letter& letter : line->letters) {
            const float end = (letter.x + letter.width) * size;
            if (end > width + 0.01f) break;
            length = end;
            ++shown;
        }
    }
    if (align == Align::center) baseline.x += (width - length) / 2;
    if (align == Align::end) baseline.x += width - length;

    const Pass all{*line, shown, baseline, size};
    if (ink.shadow.a > 0) {
        Pass shadow = all;
        shadow.at = baseline + ink.shadow_shift;
        _letters(shadow, ink.shadow, ink.outline + ink.shadow_width);
    }
    if (ink.outline > 0 && ink.outline_color.a > 0) _letters(all, ink.outline_color, ink.outline);
    if (color.a > 0) _letters(all, color, 0);
}
void Canvas::_letters(const Pass& pass, Color color, float outline) {
    const Matrix& m = _to.at;
    const float scale = density(), pixels = pass.size * scale;
    if (pixels < 1) return;
    const GlyphSize size(pixels);
    const PackedColor paint = _to.paint(color), full(Color{1, 1, 1, color.a}, _to.blend == Blend::add);
    const float grow = size.stretch / scale;                 // from rasterised pixels to units
    for (const ShapedLine::Glyph& glyph : pass.line.glyphs) {
        if (size_t(glyph.letter) >= pass.letters) continue;
        const Vec2 at{pass.at.x + glyph.x * pass.size, pass.at.y + glyph.y * pass.size};
        float x = at.x * m.xx + m.at.x;                      // used when exact
        int shift = 0;
        if (_to.exact && size.shifts > 1) {
            const float steps = std::round(x * float(size.shifts));
            x = std::floor(steps / float(size.shifts));
            shift = int(steps - x * float(size.shifts));
        }
        const GlyphPicture& picture = glyph_picture(*glyph.face, glyph.id, size, outline * scale, shift);
        if (picture.width <= 0) continue;
        _to.use_page(picture.spot.page);
        Vertex* v = _to.add(1);
        const PackedColor p = picture.colored && outline == 0 ? full : paint;
        const AtlasSpot& s = picture.spot;
        if (_to.exact) {
            const float y = std::round(at.y * m.yy + m.at.y);
            const float left = (size.shifts > 1 ? x : std::round(x)) + picture.left * size.stretch, top = y + picture.top * size.stretch;
            const float right = left + picture.width * size.stretch, bottom = top + picture.height * size.stretch;
            v[0] = {left, top, s.left, s.top, p};
            v[1] = {right, top, s.right, s.top, p};
            v[2] = {right, bottom, s.right, s.bottom, p};
            v[3] = {left, bottom, s.left, s.bottom, p};
            continue;
        }
        const Rect r(at.x + picture.left * grow, at.y + picture.top * grow, picture.width * grow, picture.height * grow);
        const Vec2 a = m(r.at()), b = m({r.right(), r.y}), c = m({r.right(), r.bottom()}), d = m({r.x, r.bottom()});
        v[0] = {a.x, a.y, s.left, s.top, p};
        v[1] = {b.x, b.y, s.right, s.top, p};
        v[2] = {c.x, c.y, s.right, s.bottom, p};
        v[3] = {d.x, d.y, s.left, s.bottom, p};
    }
}
