#include "platform/canvas.h"
#include "platform/glyphs.h"
#include "platform/strokes.h"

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
