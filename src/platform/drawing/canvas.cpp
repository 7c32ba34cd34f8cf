#include "platform/drawing/canvas.h"
#include "platform/drawing/polygons.h"
#include "platform/drawing/shape_pictures.h"
#include <algorithm>

Vec2 Canvas::size() const { return _to.size; }
float Canvas::density() const { return _to.at.scale(); }
Filter Canvas::set_filter(Filter filter) { return std::exchange(_to.filter, filter); }
Blend Canvas::set_blend(Blend blend) { return std::exchange(_to.blend, blend); }
Transform Canvas::set_transform(const Transform& transform) {
    _to.at = Matrix::scaled(_to.density) * Matrix(transform);
    _to.upright = transform.turn == 0 && transform.scale.x > 0 && transform.scale.y > 0;
    _to.exact = transform.turn == 0 && transform.scale == Vec2{1, 1} && transform.shift == Vec2{};
    return std::exchange(_to.transform, transform);
}

void Canvas::fill(Rect r, Color color) {
    if (r.w <= 0 || r.h <= 0 || color.a <= 0) return;
    _to.use_white();
    const PackedColor paint = _to.paint(color);
    const Matrix& m = _to.at;
    if (!_to.upright) return _to.add({m, r}, atlas.white(), paint);
    Rect p(r.x * m.xx + m.at.x, r.y * m.yy + m.at.y, r.w * m.xx, r.h * m.yy);
    if (p.w < 1) p.x = std::floor(p.x + p.w / 2), p.w = 1;   // thin lines stay, each as wide as the others
    if (p.h < 1) p.y = std::floor(p.y + p.h / 2), p.h = 1;
    _to.add(p, atlas.white(), paint);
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

void Canvas::disc(Vec2 center, float radius, Color color, Edge edge) {
    const float pixels = radius * density();
    if (pixels <= 0 || color.a <= 0) return;
    if (edge == Edge::hard || pixels > 64) {
        const int points = std::clamp(int(std::sqrt(pixels) * 7), 8, 200);
        auto around = arc(center, radius, 0, TAU, points);
        around.pop_back();
        return polygon(around, color, edge);
    }
    // The widths in which discs are kept as pictures
    static constexpr int SIZES[] = {1, 2, 3, 4, 5, 6, 8, 10, 12, 16, 20, 24, 32, 40, 48, 64, 80, 96, 128};
    const int drawn = *std::lower_bound(std::begin(SIZES), std::end(SIZES) - 1, int(std::ceil(pixels * 2 - 0.01f)));
    const AtlasSpot s = shape_spot({.kind = ShapePicture::disc, .size = drawn});
    const float reach = float(s.right - s.left) / Atlas::STEPS / float(drawn) * radius;   // the picture has a rim
    _to.use_page(s.page);
    _to.add({_to.at, Rect(center, {}).grown(reach)}, s, _to.paint(color));
}

// ---- Lines ----

void Canvas::line(Vec2 from, Vec2 to, Color color, float width, Edge edge) {
    const Vec2 ends[] = {from, to};
    line(ends, color, width, edge);
}
void Canvas::line(std::span<const Vec2> points, Color color, float width, Edge edge) {
    if (points.size() < 2 || color.a <= 0 || width <= 0) return;
    if (edge == Edge::smooth) return _smooth_line(points, color, std::max(0.5f, width * density()));
    const float pixels = std::max(1.f, std::round(width * density()));
    _to.use_white();
    const Vec2 a = _to.at(points[0]), b = _to.at(points[1]);
    if (points.size() > 2 || (a.x != b.x && a.y != b.y))
        return _path(points, atlas.white(), pixels / 2, _to.paint(color));
    // On whole pixels, so that all lines of a grid look the same.
    Rect r(std::min(a.x, b.x), std::min(a.y, b.y), std::fabs(a.x - b.x), std::fabs(a.y - b.y));
    if (a.x == b.x) r.x = std::round(r.x - pixels / 2), r.w = pixels;
    else r.y = std::round(r.y - pixels / 2), r.h = pixels;
    _to.add(r, atlas.white(), _to.paint(color));
}
void Canvas::_smooth_line(std::span<const Vec2> points, Color color, float pixels) {
    const int drawn = std::clamp(int(std::ceil(pixels)), 1, 128);
    AtlasSpot s = shape_spot({.kind = ShapePicture::line, .size = drawn});
    s.left = s.right = uint16_t((s.left + s.right) / 2);
    _to.use_page(s.page);
    _path(points, s, float(s.bottom - s.top) / (2 * Atlas::STEPS) * pixels / float(drawn), _to.paint(color));
}
// Draws a line of several pieces, one quad each, mitred at the joints. reach: half its width, in pixels.
void Canvas::_path(std::span<const Vec2> points, const AtlasSpot& s, float reach, PackedColor paint) {
    static thread_local std::vector<Vec2> path;
    path.clear();
    for (const Vec2 p : points)
        if (const Vec2 q = _to.at(p); path.empty() || (q - path.back()).length() > 0.01f) path.push_back(q);
    if (path.size() < 2) return;
    const bool closed = path.size() > 3 && (path.front() - path.back()).length() < 0.01f;
    if (closed) path.pop_back();

    const size_t n = path.size();
    const auto left_of = [&](size_t from, size_t to) {   // of the piece between two points
        const Vec2 way = unit(path[to] - path[from]);
        return Vec2{way.y, -way.x};
    };
    const auto side_at = [&](size_t i) {   // from the point to the left edge
        if (!closed && i == 0) return left_of(0, 1) * reach;
        if (!closed && i == n - 1) return left_of(n - 2, n - 1) * reach;
        const Vec2 after = left_of(i, (i + 1) % n), sum = left_of((i + n - 1) % n, i) + after;
        const float square = sum.x * sum.x + sum.y * sum.y;
        return square > 0.25f ? sum * (2 * reach / square) : after * reach;   // very sharp corners get no long needles
    };
    Vec2 side = side_at(0);
    for (size_t i = 0; i + !closed < n; ++i) {
        const size_t next = (i + 1) % n;
        const Vec2 next_side = side_at(next);
        _to.add({path[i] + side, path[next] + next_side, path[next] - next_side, path[i] - side}, s, paint);
        side = next_side;
    }
}

// ---- Polygons ----

void Canvas::polygon(std::span<const Vec2> points, Color color, Edge edge) {
    if (color.a <= 0) return;
    _polygon(points, {&color, 1}, edge);
}
void Canvas::polygon(std::span<const Vec2> points, std::span<const Color> corners) {
    if (!corners.empty()) _polygon(points, corners, Edge::hard);
}
void Canvas::_polygon(std::span<const Vec2> points, std::span<const Color> colors, Edge edge) {
    const AtlasSpot white = atlas.white();
    std::vector<PolygonCorner> corners;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vec2 p = _to.at(points[i]);
        if (!corners.empty() && (p == corners.back().at || (i + 1 == points.size() && p == corners.front().at)))
            continue;
        corners.push_back({p, white.left, white.top, _to.paint(colors[std::min(i, colors.size() - 1)])});
    }
    if (corners.size() < 3 || std::fabs(area_of(corners)) < 0.01f) return;
    _to.use_white();
    if (edge == Edge::smooth) fill_smooth_polygon(_to, std::move(corners));
    else fill_polygon(_to, corners);
}

// ---- Pictures ----

void Canvas::picture(const Picture& picture, Rect r, Color tint, Corners cut) {
    if (!picture || tint.a <= 0 || r.w <= 0 || r.h <= 0) return;
    const Matrix& m = _to.at;
    const Vec2 size = picture.size();
    const float shrinks = std::min(size.x / (r.w * std::hypot(m.xx, m.yx)), size.y / (r.h * std::hypot(m.xy, m.yy)));
    const AtlasSpot s = _use(picture, shrinks);
    const PackedColor paint = _to.paint(tint);
    if (!(cut == Corners())) return _round_picture(r, cut, s, paint);
    Quad q(m, r);
    // Pixel for pixel: keep it sharp
    if (_to.exact && std::fabs(q.b.x - q.a.x - size.x) < 0.02f && std::fabs(q.d.y - q.a.y - size.y) < 0.02f)
        q = Rect({std::round(q.a.x), std::round(q.a.y)}, size);
    _to.add(q, s, paint);
}
// Selects the picture's texture for drawing, and returns where in it the picture lies.
AtlasSpot Canvas::_use(const Picture& picture, float shrinks) {
    const std::shared_ptr<Texture>& texture = picture._texture;
    const Rect& part = picture._part;
    if (texture->is_small()) {
        const int halvings =
            shrinks > 1.42f && _to.filter == Filter::smooth ? std::min(6, int(std::log2(shrinks) + 0.5f)) : 0;
        const AtlasSpot s = texture->spot(part, halvings);
        _to.use_page(s.page);
        return s;
    }
    const float w = float(texture->width), h = float(texture->height);
    const Rect fraction(part.x / w, part.y / h, part.w / w, part.h / h);
    _to.use_texture(texture, fraction, shrinks > 1.5f ? int(std::ceil(std::log2(shrinks))) : 0);
    const auto step = [](float of_texture) { return texture_step(of_texture * 65535); };
    return {0, step(fraction.x), step(fraction.y), step(fraction.right()), step(fraction.bottom())};
}
void Canvas::_round_picture(const Rect& r, const Corners& cut, const AtlasSpot& s, PackedColor paint) {
    std::vector<PolygonCorner> corners;
    const auto between = [](uint16_t from, uint16_t to, float part) {
        return texture_step(float(from) + float(to - from) * part);
    };
    for (const RimPoint& p : round_outline(r, cut, density()))
        corners.push_back({_to.at(p.at), between(s.left, s.right, (p.at.x - r.x) / r.w),
            between(s.top, s.bottom, (p.at.y - r.y) / r.h), paint});
    fill_smooth_polygon(_to, std::move(corners));
}
