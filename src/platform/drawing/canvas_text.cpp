#include "platform/drawing/canvas.h"
#include "platform/text/glyphs.h"
#include "platform/drawing/strokes.h"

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
    const float scale = std::max(std::hypot(m.xx, m.yx), std::hypot(m.xy, m.yy)), pixels = pass.size * scale;
    if (pixels < 1) return;
    const GlyphSize size = _to.glyph_sizes.choose(pixels);
    const PackedColor paint = _to.paint(color), full(Color{1, 1, 1, color.a}, _to.blend == Blend::add);
    const bool on_pixels = _to.exact && size.sharp;
    for (const ShapedLine::Glyph& glyph : pass.line.glyphs) {
        if (size_t(glyph.letter) >= pass.letters) continue;
        const Vec2 at{pass.at.x + glyph.x * pass.size, pass.at.y + glyph.y * pass.size}, pixel = m(at);
        // Letters that stand still begin on whole pixels, small ones on quarters of a pixel, with a picture for each
        // quarter.
        const float steps = std::round(pixel.x * float(size.shifts)), x = std::floor(steps / float(size.shifts));
        const int shift = on_pixels ? int(steps - x * float(size.shifts)) : 0;
        const GlyphPicture& picture = glyph_picture(*glyph.face, glyph.id, size, outline * scale, shift);
        if (picture.width <= 0) continue;
        _to.use_page(picture.spot.page);
        const Rect r(picture.left * size.stretch, picture.top * size.stretch, picture.width * size.stretch,
            picture.height * size.stretch);
        const PackedColor ink = picture.colored && outline == 0 ? full : paint;
        if (on_pixels) _to.add(r.moved({x, std::round(pixel.y)}), picture.spot, ink);
        else _to.add({m, Rect(r.x / scale, r.y / scale, r.w / scale, r.h / scale).moved(at)}, picture.spot, ink);
    }
}
