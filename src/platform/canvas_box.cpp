// Boxes: fill, border, cut edges, glow and picture, with round corners. All of it stands on whole pixels.
#include "platform/canvas.h"
#include "platform/shape_pictures.h"
#include "platform/strokes.h"
#include <algorithm>

namespace {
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
            v[i] = {q.x, q.y, texture_step(float(s.left) + part[i].x * float(s.right - s.left)), texture_step(float(s.top) + part[i].y * float(s.bottom - s.top)), p};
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

struct BoxFrame { float l, t, r, b; int radius[4]; };   // a box in whole pixels; radii clockwise from the top left

// One corner of a box after the other, as the top left one, mirrored into place.
struct CornerPlace {
    const BoxFrame& f;
    int i;
    bool right() const { return i == 1 || i == 2; }
    bool low() const { return i >= 2; }
    Vec2 at(float x, float y) const { return {right() ? f.r - x : f.l + x, low() ? f.b - y : f.t + y}; }   // from the corner inwards
};
void draw_corner(const Painter& p, const CornerPlace& c, float size, float outside, AtlasSpot s, PackedColor paint) {
    p.corners({c.at(-outside, -outside), c.at(size, -outside), c.at(size, size), c.at(-outside, size)}, {{0, 0}, {1, 0}, {1, 1}, {0, 1}}, s, paint);
}
void fill_round(const Painter& p, const BoxFrame& f, PackedColor paint) {
    const float tl = float(f.radius[0]), tr = float(f.radius[1]), br = float(f.radius[2]), bl = float(f.radius[3]);
    const float top = f.t + std::max(tl, tr), bottom = f.b - std::max(bl, br);
    p.rect(f.l, top, f.r, bottom, paint);
    p.rect(f.l + tl, f.t, f.r - tr, top, paint);
    p.rect(f.l + bl, bottom, f.r - br, f.b, paint);
    if (tl != tr) p.rect(f.l, f.t + tl, f.l + tl, top, paint), p.rect(f.r - tr, f.t + tr, f.r, top, paint);
    if (bl != br) p.rect(f.l, bottom, f.l + bl, f.b - bl, paint), p.rect(f.r - br, bottom, f.r, f.b - br, paint);
    for (int i = 0; i < 4; ++i)
        if (const int r = f.radius[i]) draw_corner(p, {f, i}, float(r), 0, shape_spot({ShapePicture::corner, r, r}), paint);
}
void draw_ring(const Painter& p, const BoxFrame& f, int width, PackedColor paint) {
    const float w = float(width);
    float cell[4];
    for (int i = 0; i < 4; ++i) {
        cell[i] = float(std::max(f.radius[i], width));
        if (f.radius[i]) draw_corner(p, {f, i}, cell[i], 0, shape_spot({ShapePicture::ring, f.radius[i], width}), paint);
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
void draw_sides(const Painter& p, const BoxFrame& f, const float (&width)[4], const PackedColor (&paint)[4]) {   // left, top, right, bottom
    float cell[4];
    for (int i = 0; i < 4; ++i) {
        const int across = i == 1 || i == 2 ? 2 : 0, down = i >= 2 ? 3 : 1;
        const float w = width[across], h = width[down], c = cell[i] = float(std::max({f.radius[i], int(std::ceil(w)), int(std::ceil(h)), 1}));
        const CornerPlace place{f, i};
        const AtlasSpot s = f.radius[i] ? shape_spot({ShapePicture::corner, f.radius[i], int(c)}) : atlas.white();
        if (h > 0) p.corners({place.at(0, 0), place.at(c, 0), place.at(c, h), place.at(w, h)}, {{0, 0}, {1, 0}, {1, h / c}, {w / c, h / c}}, s, paint[down]);
        if (w > 0) p.corners({place.at(0, 0), place.at(w, h), place.at(w, c), place.at(0, c)}, {{0, 0}, {w / c, h / c}, {w / c, 1}, {0, 1}}, s, paint[across]);
    }
    p.rect(f.l + cell[0], f.t, f.r - cell[1], f.t + width[1], paint[1]);
    p.rect(f.l + cell[3], f.b - width[3], f.r - cell[2], f.b, paint[3]);
    p.rect(f.l, f.t + cell[0], f.l + width[0], f.b - cell[3], paint[0]);
    p.rect(f.r - width[2], f.t + cell[1], f.r, f.b - cell[2], paint[2]);
}
void draw_glow(const Painter& p, const BoxFrame& f, float reach, PackedColor paint) {
    constexpr int MOST = 48;                                 // a wide glow is drawn small and stretched
    AtlasSpot spots[4];
    float cell[4];                                           // from the corner inwards
    for (int i = 0; i < 4; ++i) {
        const float radius = float(std::max(1, f.radius[i])), shrink = std::max(1.f, (radius + reach) / MOST);
        spots[i] = shape_spot({ShapePicture::glow, std::max(1, int(std::lround(radius / shrink))), std::max(1, int(std::lround(reach / shrink)))});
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
}

void Canvas::box(Rect r, const Box& box) {
    const float k = _to.density;
    const Painter p{_to, k};
    BoxFrame f{std::round(r.x * k), std::round(r.y * k), std::round(r.right() * k), std::round(r.bottom() * k), {}};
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
