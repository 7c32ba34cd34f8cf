// Faces: one cut of one font file, from the game's files or installed on the system.
#pragma once
#include <ft2build.h>
#include <hb.h>
#include <string>
#include FT_FREETYPE_H

struct FontFace {
    int number = 0;
    FT_Face outlines = nullptr;
    hb_font_t* letters = nullptr;   // scaled to the face's own units
    float units = 1000;
    float bold = 0;   // thickened by this part of the size
    bool slanted = false, colored = false;

    bool has(char32_t c) const {
        hb_codepoint_t glyph;
        return hb_font_get_nominal_glyph(letters, c, &glyph);
    }
};

FT_Library font_library();
// Strength: 0 regular, 0.9 bold; a real cut where there is one. Null: no such face.
FontFace* find_face(const std::string& name, float strength, bool slanted);
FontFace* find_any_face(char32_t letter, float strength, bool slanted);   // whatever is installed and has it
