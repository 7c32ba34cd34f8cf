#include "platform/drawing/polygons.h"
#include <algorithm>

float area_of(std::span<const PolygonCorner> p) {
    float sum = 0;
    for (size_t i = 0; i < p.size(); ++i) sum += cross(p[i].at, p[(i + 1) % p.size()].at);
    return sum / 2;
}

namespace {
bool same_place(Vec2 a, Vec2 b) { return std::fabs(a.x - b.x) + std::fabs(a.y - b.y) < 0.01f; }
Vertex vertex(const PolygonCorner& c) { return {c.at.x, c.at.y, c.u, c.v, c.paint}; }

// Three indices a triangle. Rings closed by a seam work too: corners may share a place.
std::vector<int> triangles(std::span<const PolygonCorner> p) {
    const int n = int(p.size());
    const float way = area_of(p) < 0 ? -1 : 1;
    auto bulges = [&](int a, int b, int c) {
        return way * cross(p[size_t(b)].at - p[size_t(a)].at, p[size_t(c)].at - p[size_t(b)].at);
    };
    std::vector<int> left(p.size()), out;
    for (int i = 0; i < n; ++i) left[size_t(i)] = i;
    auto is_ear = [&](size_t i) {
        const size_t count = left.size();
        const int a = left[(i + count - 1) % count], b = left[i], c = left[(i + 1) % count];
        if (bulges(a, b, c) <= 0) return false;
        for (const int other : left) {
            const Vec2 q = p[size_t(other)].at;
            if (same_place(q, p[size_t(a)].at) || same_place(q, p[size_t(b)].at) || same_place(q, p[size_t(c)].at))
                continue;
            auto beside = [&](int from, int to) {
                return way * cross(p[size_t(to)].at - p[size_t(from)].at, q - p[size_t(from)].at);
            };
            if (beside(a, b) >= 0 && beside(b, c) >= 0 && beside(c, a) >= 0) return false;
        }
        return true;
    };
    while (left.size() > 3) {
        size_t ear = 0;
        while (ear < left.size() && !is_ear(ear)) ++ear;
        if (ear == left.size()) ear = 0;   // the outline crosses itself: any corner will do, so that this ends
        const size_t count = left.size();
        out.insert(out.end(), {left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count]});
        left.erase(left.begin() + long(ear));
    }
    out.insert(out.end(), left.begin(), left.end());
    return out;
}
bool is_convex(std::span<const PolygonCorner> p) {
    int turns = 0;   // bit 1: left, bit 2: right
    float whole = 0;
    for (size_t i = 0; i < p.size(); ++i) {
        const Vec2 next = p[(i + 1) % p.size()].at, a = next - p[i].at, b = p[(i + 2) % p.size()].at - next;
        const float turn = cross(a, b);
        turns |= turn > 0 ? 1 : turn < 0 ? 2 : 0;
        whole += std::fabs(std::atan2(turn, a.x * b.x + a.y * b.y));
    }
    return turns != 3 && whole < TAU * 1.1f;   // a star turns one way too, but twice round
}
}

void fill_polygon(Strokes& to, std::span<const PolygonCorner> corners) {
    const size_t n = corners.size();
    if (is_convex(corners)) {
        Vertex* v = to.add(int(n - 1) / 2);   // a fan, two triangles a quad
        for (size_t i = 1; i + 1 < n; i += 2)
            for (const size_t corner : {size_t(0), i, i + 1, std::min(i + 2, n - 1)}) *v++ = vertex(corners[corner]);
        return;
    }
    const auto indices = triangles(corners);
    Vertex* v = to.add(int(indices.size() / 3));
    for (size_t i = 0; i < indices.size(); i += 3)
        for (const size_t j : {i, i + 1, i + 2, i + 2}) *v++ = vertex(corners[size_t(indices[j])]);
}
void fill_smooth_polygon(Strokes& to, std::vector<PolygonCorner> corners) {
    const size_t n = corners.size();
    const float way = area_of(corners) < 0 ? -1 : 1;
    const std::vector<PolygonCorner> edge = corners;
    std::vector<PolygonCorner> outside = corners;
    for (size_t i = 0; i < n; ++i) {
        const Vec2 a = unit(edge[i].at - edge[(i + n - 1) % n].at), b = unit(edge[(i + 1) % n].at - edge[i].at);
        const Vec2 out_a{a.y * way, -a.x * way}, out_b{b.y * way, -b.x * way}, sum = out_a + out_b;
        const float square = sum.x * sum.x + sum.y * sum.y;
        const Vec2 half = sum * (square > 0.2f ? 1 / square : 1);   // mitred; very sharp corners get no needles
        corners[i].at = edge[i].at - half;
        outside[i].at = edge[i].at + half;
        outside[i].paint = PackedColor(CLEAR, false);
    }
    fill_polygon(to, corners);
    Vertex* v = to.add(int(n));
    for (size_t i = 0; i < n; ++i) {
        const size_t next = (i + 1) % n;
        for (const PolygonCorner* corner : {&corners[i], &corners[next], &outside[next], &outside[i]})
            *v++ = vertex(*corner);
    }
}

std::vector<RimPoint> round_outline(const Rect& r, const Corners& radius, float pixels_a_unit) {
    std::vector<RimPoint> out;
    const float most = std::min(r.w, r.h) / 2,
                radii[] = {radius.top_left, radius.top_right, radius.bottom_right, radius.bottom_left};
    for (int i = 0; i < 4; ++i) {
        const bool right = i == 1 || i == 2, low = i >= 2;
        const float size = std::min(radii[i], most), pixels = size * pixels_a_unit;
        const Vec2 middle{right ? r.right() - size : r.x + size, low ? r.bottom() - size : r.y + size};
        if (pixels < 0.5f) {
            out.push_back({middle, {right ? 1.f : -1.f, low ? 1.f : -1.f}});
            continue;
        }
        const int steps = std::clamp(int(std::sqrt(pixels) * 2), 2, 16);
        for (int s = 0; s <= steps; ++s) {
            const float angle = TAU / 2 + TAU / 4 * (float(i) + float(s) / float(steps));
            const Vec2 way{std::cos(angle), std::sin(angle)};
            if (out.empty() || !same_place(out.back().at, middle + way * size))
                out.push_back({middle + way * size, way});
        }
    }
    if (out.size() > 4 && same_place(out.front().at, out.back().at)) out.pop_back();
    return out;
}
