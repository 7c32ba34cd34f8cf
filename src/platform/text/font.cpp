#include "platform/text/font.h"
#include "base/text_map.h"
#include "platform/text/font_files.h"
#include "platform/text/glyphs.h"
#include "platform/text/letters.h"
#include <algorithm>
#include <map>
#include <utility>

namespace {
// Where every font looks at last for letters that it lacks.
constexpr const char* LAST_FAMILIES[] = {"Noto Sans", "DejaVu Sans", "Noto Sans CJK SC", "Noto Color Emoji",
    "Noto Sans Symbols 2", "Noto Sans Symbols2", "Noto Sans Symbols", "Noto Sans Math"};
constexpr const char* EMOJI_FAMILY = "Noto Color Emoji";

constexpr size_t LINES_KEPT = 3000;   // a font; twice as many while old ones are still in use
}

struct FontFaces {
    using Line = std::shared_ptr<const ShapedLine>;
    using Lines = TextMap<Line>;

    std::vector<std::string> names;
    float strength = 0;
    bool slanted = false;
    // Of `names` and of LAST_FAMILIES, opened when first needed: finding them takes a while
    mutable std::vector<FontFace*> faces, last;
    mutable std::map<char32_t, FontFace*> odd;   // letters that only other fonts have
    mutable std::vector<FontFace*> others;       // these fonts
    mutable Lines lines, older_lines;

    using Key = std::tuple<std::vector<std::string>, float, bool>;
    static std::map<Key, std::shared_ptr<const FontFaces>>& all() {
        static std::map<Key, std::shared_ptr<const FontFaces>> made;
        return made;
    }
    static Font make(std::vector<std::string> names, float strength, bool slanted) {
        auto& known = all()[Key(names, strength, slanted)];
        if (!known) {
            auto made = std::make_shared<FontFaces>();
            made->names = std::move(names);
            made->strength = strength;
            made->slanted = slanted;
            known = std::move(made);
        }
        Font font;
        font._faces = known;
        return font;
    }
    static const FontFaces& of(const Font& font) { return font._faces ? *font._faces : *default_font._faces; }

    FontFace* face(size_t i) const {
        while (faces.size() <= i) faces.push_back(find_face(names[faces.size()], strength, slanted));
        return faces[i];
    }
    FontFace* last_face(size_t i) const {
        while (last.size() <= i) last.push_back(find_face(LAST_FAMILIES[last.size()], strength, slanted));
        return last[i];
    }
    FontFace* main() const {
        for (size_t i = 0; i < names.size(); ++i)
            if (face(i)) return face(i);
        for (size_t i = 0; i < std::size(LAST_FAMILIES); ++i)
            if (last_face(i)) return last_face(i);
        return find_any_face('A', 0, false);
    }
    // for size 1
    struct Extents {
        float ascender, descender;
    };
    Extents extents() const {
        hb_font_extents_t found{};
        const FontFace* face = main();
        if (!face || !hb_font_get_h_extents(face->letters, &found)) return {1, -0.25f};
        return {float(found.ascender) / face->units, float(found.descender) / face->units};
    }
    FontFace* face_for(const Cluster& cluster) const {
        const char32_t c = cluster.first;
        if (cluster.emoji && !cluster.plain && emoji_face() && emoji_face()->has(c)) return emoji_face();
        // Colour fonts have digits, too, but only for keycaps.
        const auto fits = [&](const FontFace* face) {
            return face && face->has(c) && (!face->colored || (c > 0xff && !cluster.plain));
        };
        for (size_t i = 0; i < names.size(); ++i)
            if (fits(face(i))) return face(i);
        if (c < 0x20 || is_invisible(c)) return main();
        for (size_t i = 0; i < std::size(LAST_FAMILIES); ++i)
            if (fits(last_face(i))) return last_face(i);
        const auto [found, added] = odd.try_emplace(c);
        if (added) found->second = search(c);
        return found->second;
    }
    // Searches all installed fonts. That takes a while, so strange letters are searched for a few times only
    FontFace* search(char32_t c) const {
        for (FontFace* known : others)
            if (known->has(c)) return known;
        constexpr int ENOUGH = 3;
        static std::map<char32_t, int> in_vain;   // by blocks of 256 letters
        int& tries = in_vain[c >> 8];
        if (tries >= ENOUGH) return main();
        FontFace* found = find_any_face(c, strength, slanted);
        if (found && found->has(c)) return others.emplace_back(found);
        ++tries;
        return main();
    }
    static FontFace* emoji_face() {
        static FontFace* const face = find_face(EMOJI_FAMILY, 0, false);
        return face;
    }

    Line line(std::string_view text) const {
        if (const auto found = lines.find(text); found != lines.end()) return found->second;
        Line shaped;
        if (const auto old = older_lines.find(text); old != older_lines.end()) shaped = old->second;
        else shaped = _shape(text);
        if (lines.size() >= LINES_KEPT) older_lines = std::exchange(lines, {});
        lines.emplace(text, shaped);
        return shaped;
    }

private:
    Line _shape(std::string_view text) const {
        auto out = std::make_shared<ShapedLine>();
        const auto letters = clusters(text);
        for (const Cluster& letter : letters) out->letters.push_back({letter.start, letter.length, 0, 0});
        for (size_t i = 0; i < letters.size();) {
            FontFace* face = face_for(letters[i]);
            size_t end = i + 1;
            while (end < letters.size() && face_for(letters[end]) == face) ++end;
            if (face) _shape_run(*out, text, *face, i, end);
            i = end;
        }
        return out;
    }
    static void _shape_run(ShapedLine& out, std::string_view text, FontFace& face, size_t first, size_t end) {
        static hb_buffer_t* const buffer = hb_buffer_create();
        static const hb_feature_t no_ligatures[] = {
            {HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u}, {HB_TAG('c', 'l', 'i', 'g'), 0, 0, ~0u}};
        const size_t from = out.letters[first].start, to = out.letters[end - 1].start + out.letters[end - 1].length;
        hb_buffer_clear_contents(buffer);
        hb_buffer_add_utf8(buffer, text.data(), int(text.size()), unsigned(from), int(to - from));
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(face.letters, buffer, no_ligatures, std::size(no_ligatures));
        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
        for (size_t i = first; i < end; ++i) out.letters[i].x = -1;
        for (unsigned i = 0; i < count; ++i) {
            const auto after = std::upper_bound(out.letters.begin() + long(first), out.letters.begin() + long(end),
                size_t(infos[i].cluster), [](size_t at, const Font::Letter& l) { return at < l.start; });
            Font::Letter& letter = *std::prev(after);
            float advance = float(places[i].x_advance) / face.units;
            if (uint8_t(text[letter.start]) < 0x20) advance = text[letter.start] == '\t' ? 1 : 0;
            else
                _add_glyph(
                    out, face, infos[i].codepoint, places[i], int(std::distance(out.letters.begin(), after) - 1));
            if (advance > 0) advance += face.bold;
            if (letter.x < 0) letter.x = out.width;
            letter.width += advance;
            out.width += advance;
        }
        for (size_t i = first; i < end; ++i)
            if (out.letters[i].x < 0)
                out.letters[i].x = i > first ? out.letters[i - 1].x + out.letters[i - 1].width : out.width;
    }
    static void _add_glyph(ShapedLine& out, FontFace& face, uint32_t id, const hb_glyph_position_t& place, int letter) {
        const float x = out.width + float(place.x_offset) / face.units, y = -float(place.y_offset) / face.units;
        hb_glyph_extents_t ink{};
        if (!hb_font_get_glyph_extents(face.letters, id, &ink) || !ink.width) return;   // a blank
        out.glyphs.push_back({&face, id, x, y, letter});
        const Rect covers(x + float(ink.x_bearing) / face.units, y - float(ink.y_bearing) / face.units,
            float(ink.width) / face.units + face.bold, -float(ink.height) / face.units);
        if (out.ink.w == 0) out.ink = covers;
        const float left = std::min(out.ink.x, covers.x), top = std::min(out.ink.y, covers.y);
        out.ink = {left, top, std::max(out.ink.right(), covers.right()) - left,
            std::max(out.ink.bottom(), covers.bottom()) - top};
    }
};

Font default_font = FontFaces::make({}, 0, false);

std::shared_ptr<const ShapedLine> shape(const Font& font, std::string_view text) {
    return FontFaces::of(font).line(text);
}

// ---- Measuring ----

Font load_font(const std::vector<std::string>& faces) { return FontFaces::make(faces, 0, false); }
void look_for_fonts_again() {   // called when files have come
    for (const auto& [key, font] : FontFaces::all()) {
        font->faces.clear();
        font->odd.clear();
        font->lines.clear();
        font->older_lines.clear();
    }
}
Font Font::bolder(float strength) const {
    const FontFaces& all = FontFaces::of(*this);
    return FontFaces::make(all.names, std::round((all.strength + strength) * 100) / 100, all.slanted);
}
Font Font::slanted() const {
    const FontFaces& all = FontFaces::of(*this);
    return FontFaces::make(all.names, all.strength, true);
}
float Font::width(std::string_view text, float size) const { return shape(*this, text)->width * size; }
float Font::ascent(float size) const { return FontFaces::of(*this).extents().ascender * size; }
float Font::height(float size) const {
    const auto [ascender, descender] = FontFaces::of(*this).extents();
    return (ascender - descender) * size;
}
Rect Font::ink(std::string_view text, float size) const {
    const Rect part = shape(*this, text)->ink;
    return {part.x * size, part.y * size, part.w * size, part.h * size};
}
std::vector<Font::Letter> Font::letters(std::string_view text, float size) const {
    auto out = shape(*this, text)->letters;
    for (Letter& letter : out) letter.x *= size, letter.width *= size;
    return out;
}
std::string Font::shorten(std::string_view text, float size, float width) const {
    const auto line = shape(*this, text);
    if (line->width * size <= width + 0.01f) return std::string(text);
    const float room = width - this->width("…", size);
    size_t end = 0;
    for (const Letter& letter : line->letters) {
        if ((letter.x + letter.width) * size > room) break;
        end = letter.start + letter.length;
    }
    while (end && text[end - 1] == ' ') --end;
    return std::string(text.substr(0, end)) + "…";
}

std::vector<std::string> Font::wrap(std::string_view text, float size, float width) const {
    std::vector<std::string> out;
    for (size_t start = 0; start <= text.size();) {   // one paragraph after the other
        const size_t end = std::min(text.find('\n', start), text.size());
        const std::string_view paragraph = text.substr(start, end - start);
        const auto line = shape(*this, paragraph);
        const auto breaks = line->width * size > width ? line_breaks(paragraph) : std::vector<size_t>();
        auto next_break = breaks.begin();
        size_t from = 0, possible = 0;   // bytes: where this line starts, where it may end
        float from_x = 0;
        for (size_t i = 0; i < line->letters.size(); ++i) {
            const Letter& letter = line->letters[i];
            while (next_break != breaks.end() && *next_break <= letter.start) possible = *next_break++;
            const bool blank = paragraph[letter.start] == ' ';
            if (blank || (letter.x + letter.width - from_x) * size <= width + 0.01f || letter.start == from) continue;
            size_t cut = possible;
            if (possible <= from) {   // a single word is too long: behind its hyphen, or anywhere
                const size_t hyphen = paragraph.substr(from, letter.start - from).rfind('-');
                cut = hyphen == paragraph.npos || hyphen == 0 ? letter.start : from + hyphen + 1;
            }
            std::string_view part = paragraph.substr(from, cut - from);
            while (part.ends_with(' ')) part.remove_suffix(1);
            out.emplace_back(part);
            from = cut;
            while (i > 0 && line->letters[i].start > cut) --i;
            from_x = line->letters[i].x;
        }
        out.emplace_back(paragraph.substr(from));
        start = end + 1;
    }
    return out;
}
