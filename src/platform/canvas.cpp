#include "platform/canvas.h"
#include "platform/polygons.h"
#include "platform/shape_pictures.h"
#include <algorithm>

namespace {
void put(Vertex* v, Vec2 a, Vec2 b, Vec2 c, Vec2 d, uint16_t u, uint16_t t, PackedColor p) {   // around it, one colour, one point of the texture
    v[0] = {a.x, a.y, u, t, p};
    v[1] = {b.x, b.y, u, t, p};
    v[2] = {c.x, c.y, u, t, p};
    v[3] = {d.x, d.y, u, t, p};
}
void put_upright(Vertex* v, float left, float top, float right, float bottom, uint16_t u, uint16_t t, PackedColor p) {
    put(v, {left, top}, {right, top}, {right, bottom}, {left, bottom}, u, t, p);
}
}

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
    const AtlasSpot s = shape_spot({.kind = ShapePicture::disc, .size = drawn});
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
        s = shape_spot({.kind = ShapePicture::line, .size = drawn});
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
    std::vector<PolygonCorner> corners;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vec2 p = _to.at(points[i]);
        if (!corners.empty() && (p == corners.back().at || (i + 1 == points.size() && p == corners.front().at))) continue;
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
        std::vector<PolygonCorner> corners;
        for (const RimPoint& p : round_outline(r, cut, density()))
            corners.push_back({m(p.at), texture_step(left + (right - left) * (p.at.x - r.x) / r.w), texture_step(top + (bottom - top) * (p.at.y - r.y) / r.h), paint});
        return fill_smooth_polygon(_to, std::move(corners));
    }
    Vec2 a = m(r.at()), b = m({r.right(), r.y}), c = m({r.right(), r.bottom()}), d = m({r.x, r.bottom()});
    if (_to.exact && std::fabs(b.x - a.x - part.w) < 0.02f && std::fabs(d.y - a.y - part.h) < 0.02f) {   // pixel for pixel: keep it sharp
        const Vec2 off{std::round(a.x) - a.x, std::round(a.y) - a.y};
        a = a + off, b = b + off, c = c + off, d = d + off;
    }
    Vertex* v = _to.add(1);
    v[0] = {a.x, a.y, texture_step(left), texture_step(top), paint};
    v[1] = {b.x, b.y, texture_step(right), texture_step(top), paint};
    v[2] = {c.x, c.y, texture_step(right), texture_step(bottom), paint};
    v[3] = {d.x, d.y, texture_step(left), texture_step(bottom), paint};
}
