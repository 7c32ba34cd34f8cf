// What the canvas needs to know of fonts: shaped lines and letters in the shared texture.
#pragma once
#include "platform/text/font.h"
#include "platform/drawing/texture.h"
#include <array>

struct FontFace;   // one cut of one font file

struct ShapedLine {   // lengths for size 1
    struct Glyph {
        FontFace* face;
        uint32_t id;
        float x, y;
        int letter;
    };
    std::vector<Glyph> glyphs;
    std::vector<Font::Letter> letters;
    float width = 0;
    Rect ink{};
};
std::shared_ptr<const ShapedLine> shape(const Font&, std::string_view text);   // remembered by font and text

struct GlyphPicture {
    AtlasSpot spot;
    // In pixels, from the point on the baseline; empty for a blank
    float left = 0, top = 0, width = 0, height = 0;
    bool colored = false;   // an emoji: only alpha of the ink counts
};
struct GlyphSize {   // sizes come in steps: sharp ones, and few that serve all others
    explicit GlyphSize(float pixels, bool sharp = true);
    int step;
    float pixels, stretch;   // as rasterised; how much larger it is to be drawn
    int shifts;              // small letters are made for several places within a pixel
    bool sharp;
};
// Chooses the sizes for one control. Letters whose size keeps changing are scaled from few sizes, or they would fill
// the texture; once the size stays, letters are made for it.
class GlyphSizes {
public:
    void begin();   // a drawing begins
    GlyphSize choose(float pixels);
    bool all_sharp() const { return _all_sharp; }   // else the text is to be drawn again

private:
    // in frames
    struct Size {
        int step;
        bool sharp;
        int64_t since, last;
    };

    std::vector<Size> _sizes;                         // of the last two drawings
    int64_t _now = 0, _before = 0;                    // frames of these
    std::array<int64_t, 3> _changes{-99, -99, -99};   // the last frames that brought new sizes
    bool _all_sharp = true;
};
const GlyphPicture& glyph_picture(FontFace&, uint32_t id, const GlyphSize&, float outline_pixels, int shift);
