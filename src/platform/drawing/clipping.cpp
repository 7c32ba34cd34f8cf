#include "platform/drawing/clipping.h"
#include "platform/drawing/polygons.h"
#include <cstring>

namespace {
struct Point {
    float x, y, u, v, r, g, b, a;
};
Point between(const Point& p, const Point& q, float t) {
    return {p.x + (q.x - p.x) * t, p.y + (q.y - p.y) * t, p.u + (q.u - p.u) * t, p.v + (q.v - p.v) * t,
        p.r + (q.r - p.r) * t, p.g + (q.g - p.g) * t, p.b + (q.b - p.b) * t, p.a + (q.a - p.a) * t};
}
Point point(const Vertex& v) {
    return {v.x, v.y, float(v.u), float(v.v), float(v.paint.r), float(v.paint.g), float(v.paint.b), float(v.paint.a)};
}
Vertex vertex(const Point& p) {
    Vertex out{p.x, p.y, uint16_t(p.u + 0.5f), uint16_t(p.v + 0.5f), {}};
    out.paint.r = int16_t(p.r), out.paint.g = int16_t(p.g), out.paint.b = int16_t(p.b), out.paint.a = int16_t(p.a);
    return out;
}
using Polygon = std::vector<Point>;

// Keeps the part of a polygon where beside() is not negative.
template <class F> void cut_side(Polygon& polygon, F beside) {
    static thread_local Polygon out;
    out.clear();
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Point &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
        const float da = beside(a), db = beside(b);
        if (da >= 0) out.push_back(a);
        if ((da < 0) != (db < 0)) out.push_back(between(a, b, da / (da - db)));
    }
    polygon.swap(out);
}
void cut_rect(Polygon& polygon, const Rect& r) {
    cut_side(polygon, [&](const Point& p) { return p.x - r.x; });
    cut_side(polygon, [&](const Point& p) { return r.right() - p.x; });
    cut_side(polygon, [&](const Point& p) { return p.y - r.y; });
    cut_side(polygon, [&](const Point& p) { return r.bottom() - p.y; });
}
void put_fan(std::vector<Vertex>& out, const Polygon& polygon) {
    for (size_t i = 1; i + 1 < polygon.size(); i += 2)
        for (const size_t corner : {size_t(0), i, i + 1, std::min(i + 2, polygon.size() - 1)})
            out.push_back(vertex(polygon[corner]));
}
// Cuts to the shape's inner edge and lets what reaches it fade out over a pixel.
void cut_shape(std::vector<Vertex>& out, Polygon& polygon, const ClipShape& shape) {
    const size_t n = shape.inner.size();
    for (size_t i = 0; i < n; ++i) {
        const Vec2 a = shape.inner[i], along = shape.inner[(i + 1) % n] - a;
        if (along == Vec2{}) continue;
        cut_side(polygon, [&](const Point& p) { return along.x * (p.y - a.y) - along.y * (p.x - a.x); });
    }
    for (size_t i = 0; i < n; ++i) {
        const Vec2 a = shape.inner[i], along = shape.inner[(i + 1) % n] - a;
        const float length = along.length();
        if (length <= 0) continue;
        auto lies_on = [&](const Point& p) {
            return std::fabs(along.x * (p.y - a.y) - along.y * (p.x - a.x)) < 0.02f * length;
        };
        for (size_t p = 0; p < polygon.size(); ++p) {
            const Point &from = polygon[p], &to = polygon[(p + 1) % polygon.size()];
            if (!lies_on(from) || !lies_on(to)) continue;
            auto faded = [&](Point q) {
                const float t = ((q.x - a.x) * along.x + (q.y - a.y) * along.y) / (length * length);
                const Vec2 at = shape.outer[i] + (shape.outer[(i + 1) % n] - shape.outer[i]) * t;
                return Point{at.x, at.y, q.u, q.v, 0, 0, 0, 0};
            };
            for (const Point& corner : {from, to, faded(to), faded(from)}) out.push_back(vertex(corner));
        }
    }
}

ClipShape shape_of(const Clip& clip) {
    ClipShape out;
    const float k = clip.place.scale();
    if (k <= 0) return out;
    for (const auto& [at, way] : round_outline(clip.area, clip.radius, k)) {
        out.inner.push_back(clip.place(at - way * (0.5f / k)));
        out.outer.push_back(clip.place(at + way * (0.5f / k)));
    }
    if (clip.place.xy == 0 && clip.place.yx == 0) {   // a round corner cuts off less than 0.3 of its radius
        const Corners& r = clip.radius;
        out.safe = bounds(clip.place,
            clip.area.grown(-0.3f * std::max({r.top_left, r.top_right, r.bottom_right, r.bottom_left}) - 1 / k));
    }
    if (cross(out.inner[1] - out.inner[0], out.inner[out.inner.size() / 2] - out.inner[0]) < 0) {   // mirrored
        std::reverse(out.inner.begin(), out.inner.end());
        std::reverse(out.outer.begin(), out.outer.end());
    }
    return out;
}
}

Cuts::Cuts(const Composition& from, const Rect& screen) {
    _all.reserve(from.clips.size() + 1);
    for (const Clip& clip : from.clips) {
        Cut cut = clip.outer >= 0 ? _all[size_t(clip.outer)] : Cut{screen, {}, 0};
        const Rect box = bounds(clip.place, clip.area);
        const Vec2 from{std::round(box.x), std::round(box.y)}, to{std::round(box.right()), std::round(box.bottom())};
        cut.rect = common(cut.rect, {from, to - from});
        const bool upright = clip.place.xy == 0 && clip.place.yx == 0;
        if (!upright || !(clip.radius == Corners())) {
            _shapes.push_back(std::make_unique<ClipShape>(shape_of(clip)));
            cut.shapes.push_back(_shapes.back().get());
            for (const Vec2 p : _shapes.back()->inner)
                cut.stamp = (cut.stamp * 31 + std::hash<float>()(p.x)) * 31 + std::hash<float>()(p.y);
        }
        _all.push_back(std::move(cut));
    }
    _all.push_back({screen, {}, 0});
}

bool Cut::spares(const Rect& drawn) const {
    return inside(drawn, rect)
        && std::all_of(shapes.begin(), shapes.end(), [&](const ClipShape* s) { return inside(drawn, s->safe); });
}

void cut_quads(const std::vector<Vertex>& corners, const Cut& cut, std::vector<Vertex>& out) {
    static thread_local Polygon polygon;
    for (size_t i = 0; i < corners.size(); i += 4) {
        const Vertex* v = &corners[i];
        const auto [left, right] = std::minmax({v[0].x, v[1].x, v[2].x, v[3].x});
        const auto [top, bottom] = std::minmax({v[0].y, v[1].y, v[2].y, v[3].y});
        const Rect covers(left, top, right - left, bottom - top);
        if (!covers.meets(cut.rect)) continue;
        if (cut.spares(covers)) {
            out.insert(out.end(), v, v + 4);
            continue;
        }
        const auto put = [&](std::initializer_list<int> from) {
            polygon.clear();
            for (const int c : from) polygon.push_back(point(v[c]));
            cut_rect(polygon, cut.rect);
            for (const ClipShape* shape : cut.shapes)
                if (!inside(covers, shape->safe)) cut_shape(out, polygon, *shape);
            put_fan(out, polygon);
        };
        const auto like_first = [&](const Vertex& other) {
            return std::memcmp(&other.paint, &v->paint, sizeof v->paint) == 0;
        };
        // Colours change along the triangles that a quad is painted as, so each is cut by itself.
        if (std::all_of(v + 1, v + 4, like_first)) put({0, 1, 2, 3});
        else put({0, 1, 2}), put({0, 2, 3});
    }
}
