// Boxes: fill, border, cut edges, glow and picture, with round corners. All of it stands on whole pixels.
#include "platform/drawing/canvas.h"
#include "platform/drawing/shape_pictures.h"
#include "platform/drawing/strokes.h"
#include <algorithm>

namespace {
struct Edges {
    float left, top, right, bottom;
};

class BoxPainter {
public:
    BoxPainter(Strokes& to, const Rect& r, const Corners& radius) : _to(to) {
        const float k = to.density;
        _left = std::round(r.x * k), _top = std::round(r.y * k), _right = std::round(r.right() * k),
        _bottom = std::round(r.bottom() * k);
        const float radii[] = {radius.top_left, radius.top_right, radius.bottom_right, radius.bottom_left};
        for (int i = 0; i < 4; ++i) _radius[i] = std::clamp(int(std::lround(radii[i] * k)), 0, most());
    }
    bool empty() const { return _right <= _left || _bottom <= _top; }
    // The largest radius or border that the box has room for
    int most() const { return int(std::min(_right - _left, _bottom - _top)) / 2; }

    void fill(PackedColor paint) const {
        const float tl = float(_radius[0]), tr = float(_radius[1]), br = float(_radius[2]), bl = float(_radius[3]);
        const float top = _top + std::max(tl, tr), bottom = _bottom - std::max(bl, br);
        _rect(_left, top, _right, bottom, paint);
        _rect(_left + tl, _top, _right - tr, top, paint);
        _rect(_left + bl, bottom, _right - br, _bottom, paint);
        _rect(_left, _top + tl, _left + tl, top, paint);   // below the smaller of two corners
        _rect(_right - tr, _top + tr, _right, top, paint);
        _rect(_left, bottom, _left + bl, _bottom - bl, paint);
        _rect(_right - br, bottom, _right, _bottom - br, paint);
        for (int i = 0; i < 4; ++i)
            if (const int r = _radius[i]) _corner(i, 0, float(r), shape_spot({ShapePicture::corner, r, r}), paint);
    }
    void border(int width, PackedColor paint) const {
        float cell[4];
        for (int i = 0; i < 4; ++i) {
            cell[i] = float(std::max(_radius[i], width));
            _corner(
                i, 0, cell[i], _radius[i] ? shape_spot({ShapePicture::ring, _radius[i], width}) : atlas.white(), paint);
        }
        const float w = float(width);
        _sides(cell, {w, w, w, w}, {paint, paint, paint, paint});
    }
    // Sides of any width and colour within the round outline, mitred where they meet: left, top, right, bottom.
    void sides(const float (&width)[4], const PackedColor (&paint)[4]) const {
        float cell[4];
        for (int i = 0; i < 4; ++i) {
            const int across = _is_right(i) ? 2 : 0, down = _is_low(i) ? 3 : 1;
            const float w = width[across], h = width[down],
                        c = cell[i] = std::ceil(std::max({float(_radius[i]), w, h, 1.f}));
            const AtlasSpot s = _radius[i] ? shape_spot({ShapePicture::corner, _radius[i], int(c)}) : atlas.white();
            if (h > 0) _piece(i, {{0, 0}, {c, 0}, {c, h}, {w, h}}, c, s, paint[down]);
            if (w > 0) _piece(i, {{0, 0}, {w, h}, {w, c}, {0, c}}, c, s, paint[across]);
        }
        _sides(cell, width, paint);
    }
    void glow(float reach, PackedColor paint) const {
        constexpr float MOST = 48;   // a wider glow is a smaller picture, stretched
        AtlasSpot spots[4];
        float cell[4];
        for (int i = 0; i < 4; ++i) {
            cell[i] = float(std::max(1, _radius[i]));
            const float shrink = std::max(1.f, (cell[i] + reach) / MOST);
            const auto shrunk = [shrink](float length) { return std::max(1, int(std::lround(length / shrink))); };
            spots[i] = shape_spot({ShapePicture::glow, shrunk(cell[i]), shrunk(reach)});
            _corner(i, -reach, cell[i], spots[i], paint);
        }
        constexpr uint16_t HALF = Atlas::STEPS / 2;
        // The last column, to be stretched
        const auto across = [](AtlasSpot s) { return s.left = s.right = uint16_t(s.right - HALF), s; };
        const auto down = [](AtlasSpot s) { return s.top = s.bottom = uint16_t(s.bottom - HALF), s; };
        const auto flipped = [](AtlasSpot s) { return std::swap(s.top, s.bottom), std::swap(s.left, s.right), s; };
        _textured({_left + cell[0], _top - reach, _right - cell[1], _top + cell[0]}, across(spots[0]), paint);
        _textured(
            {_left + cell[3], _bottom - cell[3], _right - cell[2], _bottom + reach}, flipped(across(spots[3])), paint);
        _textured({_left - reach, _top + cell[0], _left + cell[0], _bottom - cell[3]}, down(spots[0]), paint);
        _textured(
            {_right - cell[1], _top + cell[1], _right + reach, _bottom - cell[2]}, flipped(down(spots[1])), paint);
    }

private:
    // Corners are drawn as if each were the top left one: from there x and y count inwards.
    static bool _is_right(int corner) { return corner == 1 || corner == 2; }
    static bool _is_low(int corner) { return corner >= 2; }
    void _piece(
        int corner, const Vec2 (&at)[4], float size, const AtlasSpot& s, PackedColor paint, float start = 0) const {
        _to.use_page(s.page);
        Vertex* v = _to.add(1);
        for (const Vec2 p : at) {
            const Vec2 q =
                _place({_is_right(corner) ? _right - p.x : _left + p.x, _is_low(corner) ? _bottom - p.y : _top + p.y});
            const auto between = [&](uint16_t from, uint16_t to, float at) {
                return texture_step(float(from) + float(to - from) * (at - start) / (size - start));
            };
            *v++ = {q.x, q.y, between(s.left, s.right, p.x), between(s.top, s.bottom, p.y), paint};
        }
    }
    void _corner(int corner, float from, float to, const AtlasSpot& s, PackedColor paint) const {
        _piece(corner, {{from, from}, {to, from}, {to, to}, {from, to}}, to, s, paint, from);
    }
    // The sides between the corners
    void _sides(const float (&cell)[4], const float (&width)[4], const PackedColor (&paint)[4]) const {
        _rect(_left, _top + cell[0], _left + width[0], _bottom - cell[3], paint[0]);
        _rect(_left + cell[0], _top, _right - cell[1], _top + width[1], paint[1]);
        _rect(_right - width[2], _top + cell[1], _right, _bottom - cell[2], paint[2]);
        _rect(_left + cell[3], _bottom - width[3], _right - cell[2], _bottom, paint[3]);
    }
    void _rect(float left, float top, float right, float bottom, PackedColor paint) const {
        _textured({left, top, right, bottom}, atlas.white(), paint);
    }
    void _textured(const Edges& at, const AtlasSpot& s, PackedColor paint) const {
        if (at.right <= at.left || at.bottom <= at.top) return;
        if (s.left == s.right && s.top == s.bottom) _to.use_white();
        else _to.use_page(s.page);
        _to.add({_place({at.left, at.top}), _place({at.right, at.top}), _place({at.right, at.bottom}),
                    _place({at.left, at.bottom})},
            s, paint);
    }
    Vec2 _place(Vec2 pixel) const { return _to.exact ? pixel : _to.at(pixel * (1 / _to.density)); }

    Strokes& _to;
    float _left, _top, _right, _bottom;   // whole pixels
    int _radius[4];                       // clockwise from the top left
};
}

void Canvas::box(Rect r, const Box& box) {
    const BoxPainter painter(_to, r, box.radius);
    if (painter.empty()) return;
    const float k = _to.density;
    const auto whole = [k](float width) { return width > 0 ? std::max(1.f, std::round(width * k)) : 0; };

    if (box.glow.a > 0 && box.glow_size > 0) painter.glow(whole(box.glow_size * 2), _to.paint(box.glow));
    if (box.fill.a > 0) painter.fill(_to.paint(box.fill));
    if (box.picture) _stretch(box, r);
    if (box.cut > 0) {   // lit from the upper left, like every block
        const float w = std::min(whole(box.cut), float(painter.most())), a = box.fill.a;
        const auto light = [&](float shade, float part) {
            return PackedColor({shade, shade, shade, part * a}, _to.blend == Blend::add);
        };
        painter.sides({w, w, w, w}, {light(1, 0.2f), light(1, 0.45f), light(0, 0.22f), light(0, 0.38f)});
    }
    const Sides& b = box.border;
    if (box.edge.a <= 0 || b == Sides()) return;
    const PackedColor edge = _to.paint(box.edge);
    const float all = std::min({b.left, b.top, b.right, b.bottom});   // that width goes round the corners
    const auto wider = [&](float width) { return width > all ? whole(width) : 0; };
    if (all > 0) painter.border(std::min(int(whole(all)), std::max(1, painter.most())), edge);
    if (b != Sides(all))
        painter.sides({wider(b.left), wider(b.top), wider(b.right), wider(b.bottom)}, {edge, edge, edge, edge});
}
// The picture's outer parts keep their size, the middle fills the rest.
void Canvas::_stretch(const Box& box, Rect r) {
    const Vec2 size = box.picture.size();
    const Sides& s = box.unstretched;
    if (s == Sides()) return picture(box.picture, r, {}, box.radius);
    const float fit = std::min({1.f, r.w / std::max(1.f, s.left + s.right), r.h / std::max(1.f, s.top + s.bottom)});
    const float from_x[] = {0, s.left, size.x - s.right, size.x},
                to_x[] = {r.x, r.x + s.left * fit, r.right() - s.right * fit, r.right()};
    const float from_y[] = {0, s.top, size.y - s.bottom, size.y},
                to_y[] = {r.y, r.y + s.top * fit, r.bottom() - s.bottom * fit, r.bottom()};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            const Rect part(from_x[x], from_y[y], from_x[x + 1] - from_x[x], from_y[y + 1] - from_y[y]);
            if (part.w > 0 && part.h > 0)
                picture(box.picture.part(part), {to_x[x], to_y[y], to_x[x + 1] - to_x[x], to_y[y + 1] - to_y[y]});
        }
}
