// Cuts drawings to their clips. Upright rectangular clips join into one rectangle; a turned or round clip stays a
// polygon, with an edge that fades over a pixel.
#pragma once
#include "platform/drawing/strokes.h"
#include <algorithm>

inline Rect common(const Rect& a, const Rect& b) {
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {
        x, y, std::max(0.f, std::min(a.right(), b.right()) - x), std::max(0.f, std::min(a.bottom(), b.bottom()) - y)};
}
inline Rect around(const Rect& a, const Rect& b) {
    if (a.w <= 0 || a.h <= 0) return b;
    if (b.w <= 0 || b.h <= 0) return a;
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.right(), b.right()) - x, std::max(a.bottom(), b.bottom()) - y};
}
inline bool inside(const Rect& a, const Rect& b) {
    return a.x >= b.x && a.y >= b.y && a.right() <= b.right() && a.bottom() <= b.bottom();
}
inline Rect bounds(const Matrix& m, const Rect& r) {
    const Vec2 c = m(r.center());
    const float w = std::fabs(m.xx) * r.w + std::fabs(m.xy) * r.h, h = std::fabs(m.yx) * r.w + std::fabs(m.yy) * r.h;
    return {c.x - w / 2, c.y - h / 2, w, h};
}

struct ClipShape {
    std::vector<Vec2> inner, outer;   // half a pixel to either side of the edge
    Rect safe;                        // wholly inside
};
struct Cut {   // a clip with all those around it
    Rect rect;
    std::vector<const ClipShape*> shapes;
    size_t stamp = 0;   // equal for equal shapes

    bool spares(const Rect& drawn) const;   // nothing of it is cut
};
class Cuts {   // of one composition
public:
    Cuts(const Composition&, const Rect& screen);
    const Cut& of(const Layer& layer) const { return layer.clip >= 0 ? _all[size_t(layer.clip)] : _all.back(); }

private:
    std::vector<Cut> _all;   // the last one is the screen
    std::vector<std::unique_ptr<ClipShape>> _shapes;
};

// Adds what is left of some quads, four corners each.
void cut_quads(const std::vector<Vertex>& corners, const Cut&, std::vector<Vertex>& left);
