// What the canvas needs to know of fonts: shaped lines and letters in the shared texture.
#pragma once
#include "platform/font.h"
#include "platform/texture.h"

struct FontFace;                                       // one cut of one font file

struct ShapedLine {                                // lengths for size 1
    struct Glyph { FontFace* face; uint32_t id; float x, y; int letter; };
    std::vector<Glyph> glyphs;
    std::vector<Font::Letter> letters;
    float width = 0;
    Rect ink{};
};
std::shared_ptr<const ShapedLine> shape(const Font&, std::string_view text);   // remembered by font and text

struct GlyphPicture {
    AtlasSpot spot;
    float left = 0, top = 0, width = 0, height = 0;   // in pixels, from the point on the baseline; empty for a blank
    bool colored = false;                          // an emoji: only alpha of the ink counts
};
struct GlyphSize {                                 // sizes come in steps, so a growing text doesn't fill the texture
    explicit GlyphSize(float pixels);
    int step;
    float pixels, stretch;                         // as rasterised; how much larger it is to be drawn
    int shifts;                                    // small letters are made for several places within a pixel
};
const GlyphPicture& glyph_picture(FontFace&, uint32_t id, const GlyphSize&, float outline_pixels, int shift);
