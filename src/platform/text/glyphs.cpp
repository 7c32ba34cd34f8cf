#include "platform/text/glyphs.h"
#include "base/frame.h"
#include "base/frame_loop.h"
#include "platform/text/font_files.h"
#include <hb-ot.h>
#include <algorithm>
#include <memory>
#include <unordered_map>
#include <utility>
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

GlyphSize::GlyphSize(float size, bool sharp) : stretch(1), sharp(sharp) {
    const float wanted = std::clamp(size, 1.f, 400.f);   // larger ones are stretched
    if (!sharp) {                                        // two an octave, from 8 pixels on
        const int half_octaves = std::max(0, int(std::ceil(2 * std::log2(wanted / 8) - 0.01f)));
        step = 512 + half_octaves;
        pixels = 8 * std::exp2(float(half_octaves) / 2);
        stretch = size / pixels;
    } else if (wanted <= 24) {   // half pixels
        step = int(std::lround(wanted * 2));
        pixels = float(step) / 2;
    } else if (wanted <= 64) {
        step = 48 + int(std::lround(wanted)) - 24;
        pixels = float(step - 48 + 24);
    } else {   // steps of a twelfth, scaled to fit
        step = 88 + int(std::ceil(12 * std::log2(wanted / 64) - 0.01f));
        pixels = 64 * std::exp2(float(step - 88) / 12);
        stretch = size / pixels;
    }
    shifts = sharp && pixels < 28 ? 4 : 1;
}

void GlyphSizes::begin() {
    _before = std::exchange(_now, frame_number());
    std::erase_if(_sizes, [this](const Size& s) { return s.last < _before; });
    _all_sharp = true;
}
GlyphSize GlyphSizes::choose(float pixels) {
    constexpr int REST = 8;   // frames that a size must last
    const GlyphSize exact(pixels);
    auto size = std::find_if(_sizes.begin(), _sizes.end(), [&](const Size& s) { return s.step == exact.step; });
    if (size == _sizes.end()) {
        if (_changes[0] != _now) _changes = {_now, _changes[0], _changes[1]};
        const bool restless = _now - _changes[2] < REST;
        size = _sizes.insert(size, {exact.step, !restless, _now, _now});
    }
    size->last = _now;
    size->sharp = size->sharp || _now - size->since >= REST;
    _all_sharp = _all_sharp && size->sharp;
    return size->sharp ? exact : GlyphSize(pixels, false);
}

namespace {
constexpr float SLANT = 0.21f;

// top: above the baseline
struct GlyphRaster {
    Raster raster;
    int left = 0, top = 0;
};

Raster white_letters(const FT_Bitmap& from) {
    Raster out(int(from.width), int(from.rows));
    for (int y = 0; y < out.height; ++y)
        for (int x = 0; x < out.width; ++x)
            out.pixels[size_t(y * out.width + x)] = from.buffer[y * from.pitch + x] * 0x01010101u;
    return out;
}
GlyphRaster draw_emoji(FontFace& face, uint32_t id, float pixels) {   // a PNG, which not every FreeType reads
    const std::unique_ptr<hb_blob_t, void (*)(hb_blob_t*)> png(
        hb_ot_color_glyph_reference_png(face.letters, id), hb_blob_destroy);
    const Pixels colors = decode_pixels({hb_blob_get_data(png.get(), nullptr), hb_blob_get_length(png.get())});
    hb_glyph_extents_t ink;
    if (!colors || !hb_font_get_glyph_extents(face.letters, id, &ink)) return {};
    const auto scaled = [&](hb_position_t units) { return int(std::lround(float(units) * pixels / face.units)); };
    const Pixels small = colors.scaled(std::max(1, scaled(ink.width)), std::max(1, -scaled(ink.height)));
    return {Raster(small), scaled(ink.x_bearing), scaled(ink.y_bearing)};
}
GlyphRaster draw_letter(FontFace& face, uint32_t id, float pixels, float outline, float shift) {
    FT_Set_Char_Size(face.outlines, 0, FT_F26Dot6(std::lround(pixels * 64)), 72, 72);
    if (FT_Load_Glyph(face.outlines, id, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return {};
    FT_Outline& shape = face.outlines->glyph->outline;
    if (face.bold > 0) FT_Outline_Embolden(&shape, FT_Pos(face.bold * pixels * 64));
    if (face.slanted) {
        const FT_Matrix lean{0x10000, FT_Fixed(SLANT * 0x10000), 0, 0x10000};
        FT_Outline_Transform(&shape, &lean);
    }
    FT_Outline_Translate(&shape, FT_Pos(shift * 64), 0);
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face.outlines->glyph, &glyph)) return {};
    if (outline > 0) {
        FT_Stroker pen;
        FT_Stroker_New(font_library(), &pen);
        FT_Stroker_Set(pen, FT_Fixed(outline * 32), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, pen, false, true);
        FT_Stroker_Done(pen);
    }
    GlyphRaster out;
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        const auto* made = reinterpret_cast<FT_BitmapGlyph>(glyph);
        out = {white_letters(made->bitmap), made->left, made->top};
    }
    FT_Done_Glyph(glyph);
    return out;
}
}

const GlyphPicture& glyph_picture(FontFace& face, uint32_t id, const GlyphSize& size, float outline_pixels, int shift) {
    static std::unordered_map<uint64_t, GlyphPicture> known;
    static int generation = 0;
    if (generation != atlas.generation()) {
        known.clear();
        generation = atlas.generation();
    }
    const int outline = std::min(255, int(std::ceil(outline_pixels / size.stretch * 2 - 0.25f)));   // half pixels
    const uint64_t key = uint64_t(id) | uint64_t(size.step) << 24 | uint64_t(outline) << 34 | uint64_t(shift) << 42
                       | uint64_t(face.number) << 44;
    const auto [found, added] = known.try_emplace(key);
    GlyphPicture& out = found->second;
    if (!added) return out;
    const GlyphRaster drawn =
        face.colored ? (outline ? GlyphRaster() : draw_emoji(face, id, size.pixels))
                     : draw_letter(face, id, size.pixels, float(outline) / 2, float(shift) / float(size.shifts));
    out.colored = face.colored;
    if (!drawn.raster.width || !drawn.raster.height) return out;
    out.spot = atlas.add(drawn.raster, false);
    out.left = float(drawn.left);
    out.top = -float(drawn.top);
    out.width = float(drawn.raster.width);
    out.height = float(drawn.raster.height);
    return out;
}
