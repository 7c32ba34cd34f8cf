#include "platform/font.h"
#include "base/log.h"
#include "platform/files.h"
#include "platform/glyphs.h"
#include <algorithm>
#include <cstring>
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include <hb-ot.h>
#include <map>
#include <set>
#include <unordered_map>
#include <utf8proc.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

// ---- Faces ----

struct FontFace {
    int number = 0;
    FT_Face outlines = nullptr;
    hb_font_t* letters = nullptr;                  // scaled to the face's own units
    hb_blob_t* file = nullptr;
    float units = 1000;
    float bold = 0;                                // thickened by this part of the size
    bool slanted = false, colored = false;

    bool has(char32_t c) const {
        hb_codepoint_t glyph;
        return hb_font_get_nominal_glyph(letters, c, &glyph);
    }
};

namespace {
constexpr float BOLD_PART = 1 / 16.f;              // of the size, for a strength of 1
constexpr float SLANT = 0.21f;

FT_Library library() {
    static const FT_Library all = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return all;
}

struct FaceKey {
    std::string path;
    int index;
    float bold;
    bool slanted;
    auto operator<=>(const FaceKey&) const = default;
};
FontFace* open_face(const FaceKey& key) {              // null when it cannot be read
    static auto& faces = *new std::map<FaceKey, std::unique_ptr<FontFace>>;   // fonts are kept to the end
    const auto [found, added] = faces.try_emplace(key);
    if (!added) return found->second.get();
    auto face = std::make_unique<FontFace>();
    const std::string full = full_path(key.path);
    if (!full.empty()) face->file = hb_blob_create_from_file_or_fail(full.c_str());
    else if (const auto bytes = read_file(key.path))
        face->file = hb_blob_create(bytes->data(), unsigned(bytes->size()), HB_MEMORY_MODE_DUPLICATE, nullptr, nullptr);
    if (!face->file) return nullptr;
    unsigned length = 0;
    const auto* data = reinterpret_cast<const FT_Byte*>(hb_blob_get_data(face->file, &length));
    if (FT_New_Memory_Face(library(), data, FT_Long(length), key.index, &face->outlines)) {
        log_warning("%s is no font", key.path);
        return nullptr;
    }
    hb_face_t* tables = hb_face_create(face->file, unsigned(key.index));
    face->letters = hb_font_create(tables);
    face->units = float(hb_face_get_upem(tables));
    hb_face_destroy(tables);
    face->colored = FT_HAS_COLOR(face->outlines) && face->outlines->num_fixed_sizes > 0;
    face->bold = face->colored ? 0 : key.bold * BOLD_PART;
    face->slanted = key.slanted && !face->colored;
    face->number = int(faces.size());
    return (found->second = std::move(face)).get();
}

// An installed family, in a weight; `thin` is what its boldness lacks.
struct Installed { std::string path; int index = 0; bool thin = false; };
std::optional<Installed> read_match(FcPattern* match) {
    FcChar8* path = nullptr;
    if (!match || FcPatternGetString(match, FC_FILE, 0, &path) != FcResultMatch) return {};
    Installed out{reinterpret_cast<const char*>(path)};
    FcPatternGetInteger(match, FC_INDEX, 0, &out.index);
    out.index &= 0xffff;                           // the rest counts variations
    return out;
}
std::optional<Installed> find_family(const std::string& family, float strength) {
    const int weight = strength >= 0.7f ? FC_WEIGHT_BOLD : strength >= 0.3f ? FC_WEIGHT_DEMIBOLD : strength > 0 ? FC_WEIGHT_MEDIUM : FC_WEIGHT_REGULAR;
    FcPattern* wanted = FcPatternCreate();
    FcPatternAddString(wanted, FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
    FcPatternAddInteger(wanted, FC_WEIGHT, weight);
    FcPatternAddInteger(wanted, FC_SLANT, FC_SLANT_ROMAN);
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* match = FcFontMatch(nullptr, wanted, &result);
    auto found = read_match(match);
    bool same = false;
    FcChar8* name = nullptr;
    for (int i = 0; match && FcPatternGetString(match, FC_FAMILY, i, &name) == FcResultMatch; ++i)
        same |= lower(reinterpret_cast<const char*>(name)) == lower(family);
    int has_weight = 0;
    if (found) FcPatternGetInteger(match, FC_WEIGHT, 0, &has_weight);
    if (match) FcPatternDestroy(match);
    FcPatternDestroy(wanted);
    if (!same) return {};
    found->thin = has_weight < weight;
    return found;
}
std::optional<Installed> find_any(char32_t c) {    // whatever is installed and has this letter
    FcCharSet* letters = FcCharSetCreate();
    FcCharSetAddChar(letters, c);
    FcPattern* wanted = FcPatternCreate();
    FcPatternAddCharSet(wanted, FC_CHARSET, letters);
    FcPatternAddBool(wanted, FC_SCALABLE, FcTrue);
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* match = FcFontMatch(nullptr, wanted, &result);
    const auto found = read_match(match);
    if (match) FcPatternDestroy(match);
    FcPatternDestroy(wanted);
    FcCharSetDestroy(letters);
    return found;
}

// "assets/fonts/ChakraPetch-Regular" names a file without its ending, or with it.
std::string font_file(const std::string& name) {
    for (const char* ending : {"", ".ttf", ".otf", ".ttc"})
        if (const std::string path = name + ending; path.find('.') != path.npos && file_exists(path)) return path;
    return {};
}
std::string bold_file(const std::string& name, float strength) {   // the cut that is really drawn so
    const size_t at = name.rfind("-Regular");
    if (at == name.npos || strength <= 0) return {};
    for (const char* cut : {strength >= 0.7f ? "-Bold" : strength >= 0.3f ? "-SemiBold" : "-Medium", strength >= 0.7f ? "-SemiBold" : "-Medium"})
        if (const std::string path = font_file(name.substr(0, at) + cut + name.substr(at + 8)); !path.empty()) return path;
    return {};
}
FontFace* find_face(const std::string& name, float strength, bool slanted) {
    if (const std::string path = bold_file(name, strength); !path.empty()) return open_face({path, 0, 0, slanted});
    if (const std::string path = font_file(name); !path.empty()) return open_face({path, 0, strength, slanted});
    const std::string family = name == "assets/fonts/emoji_system" ? "Noto Color Emoji" : name;
    if (family.find('/') != family.npos) return nullptr;
    const auto found = find_family(family, strength);
    return found ? open_face({found->path, found->index, found->thin ? strength : 0, slanted}) : nullptr;
}

// What every font ends in.
constexpr const char* LAST_FAMILIES[] = {
    "Noto Sans", "DejaVu Sans", "Noto Sans CJK SC", "Noto Color Emoji", "Noto Sans Symbols 2", "Noto Sans Symbols2", "Noto Sans Symbols", "Noto Sans Math"};
constexpr const char* EMOJI_FAMILY = "Noto Color Emoji";

// ---- Letters as players see them ----

struct Sign { char32_t code; int length; };
Sign first_sign(std::string_view text) {
    utf8proc_int32_t code = 0;
    const auto length = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()), utf8proc_ssize_t(text.size()), &code);
    return length > 0 ? Sign{char32_t(code), int(length)} : Sign{0xfffd, 1};
}
struct Cluster { size_t start, length; char32_t first; bool emoji, plain; };   // plain: asked to be no emoji

// Signs that phones and desktops show in colour without being asked. Signs below that are also
// used as tinted ornaments (stars of the zodiac, dots, plus) are left out.
bool is_emoji(char32_t c) {
    if (c >= 0x1f000) return c >= 0x1f300 || c == 0x1f004 || c == 0x1f0cf || c == 0x1f18e || (c >= 0x1f191 && c <= 0x1f19a) || (c >= 0x1f1e6 && c < 0x1f300);
    static const std::set<char32_t> signs{0x231a, 0x231b, 0x23f0, 0x23f3, 0x2614, 0x2615, 0x267f, 0x2693, 0x26a1, 0x26bd, 0x26be, 0x26c4, 0x26c5, 0x26ce, 0x26d4, 0x26ea,
        0x26f2, 0x26f3, 0x26f5, 0x26fa, 0x26fd, 0x2705, 0x270a, 0x270b, 0x2728, 0x274c, 0x274e, 0x2753, 0x2754, 0x2755, 0x2757, 0x2b50, 0x2b55};
    return signs.contains(c);
}
std::vector<Cluster> clusters(std::string_view text) {
    std::vector<Cluster> out;
    utf8proc_int32_t state = 0;
    char32_t before = 0;
    for (size_t at = 0; at < text.size();) {
        const Sign sign = first_sign(text.substr(at));
        const bool both_latin = before && before < 0x300 && sign.code < 0x300;
        if (out.empty() || both_latin || utf8proc_grapheme_break_stateful(utf8proc_int32_t(before), utf8proc_int32_t(sign.code), &state)) {
            out.push_back({at, 0, sign.code, sign.code > 0x2000 && is_emoji(sign.code), false});
            state = 0;
        }
        Cluster& last = out.back();
        last.length += size_t(sign.length);
        last.emoji |= sign.code == 0xfe0f || sign.code == 0x20e3 || (last.length > size_t(sign.length) && is_emoji(sign.code));
        last.plain |= sign.code == 0xfe0e;
        before = sign.code;
        at += size_t(sign.length);
    }
    return out;
}
bool is_invisible(char32_t c) { return c == 0x200d || (c >= 0xfe00 && c <= 0xfe0f) || (c >= 0x200b && c <= 0x200f) || c == 0x2060 || c == 0xfeff; }

struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
constexpr size_t LINES_KEPT = 3000;                // a font; twice as many while old ones are still in use
}   // namespace

struct FontFaces : std::enable_shared_from_this<FontFaces> {
    using Line = std::shared_ptr<const ShapedLine>;
    using Lines = std::unordered_map<std::string, Line, TextHash, std::equal_to<>>;

    std::vector<std::string> names;
    float strength = 0;
    bool slanted = false;
    mutable std::vector<FontFace*> faces, last;    // of `names` and of LAST_FAMILIES, opened when first needed: finding them takes a while
    mutable std::map<char32_t, FontFace*> odd;         // letters that only other fonts have
    mutable Lines lines, older_lines;

    static Font make(std::vector<std::string> names, float strength, bool slanted) {
        using Key = std::tuple<std::vector<std::string>, float, bool>;
        static std::map<Key, std::shared_ptr<const FontFaces>> all;
        auto& known = all[Key(names, strength, slanted)];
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
        static FontFace* const any = [] {
            const auto found = find_any('A');
            return found ? open_face({found->path, found->index, 0, false}) : nullptr;
        }();
        return any;
    }
    FontFace* face_for(const Cluster& cluster) const {
        const char32_t c = cluster.first;
        if (cluster.emoji && !cluster.plain && emoji_face() && emoji_face()->has(c)) return emoji_face();
        // Colour fonts have digits, for keycaps only.
        const auto fits = [&](const FontFace* face) { return face && face->has(c) && (!face->colored || (c > 0xff && !cluster.plain)); };
        for (size_t i = 0; i < names.size(); ++i)
            if (fits(face(i))) return face(i);
        if (c < 0x20 || is_invisible(c)) return main();
        for (size_t i = 0; i < std::size(LAST_FAMILIES); ++i)
            if (fits(last_face(i))) return last_face(i);
        const auto [found, added] = odd.try_emplace(c);
        if (added) {
            const auto installed = find_any(c);
            found->second = installed ? open_face({installed->path, installed->index, strength, slanted}) : nullptr;
            if (!found->second || !found->second->has(c)) found->second = main();
        }
        return found->second;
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
            while (end < letters.size() && (face_for(letters[end]) == face)) ++end;
            if (face) _shape_run(*out, text, *face, i, end);
            i = end;
        }
        return out;
    }
    static void _shape_run(ShapedLine& out, std::string_view text, FontFace& face, size_t first, size_t end) {
        static hb_buffer_t* const buffer = hb_buffer_create();
        static const hb_feature_t no_ligatures[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u}, {HB_TAG('c', 'l', 'i', 'g'), 0, 0, ~0u}};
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
            const auto after = std::upper_bound(out.letters.begin() + long(first), out.letters.begin() + long(end), size_t(infos[i].cluster),
                [](size_t at, const Font::Letter& l) { return at < l.start; });
            Font::Letter& letter = *std::prev(after);
            float advance = float(places[i].x_advance) / face.units;
            if (uint8_t(text[letter.start]) < 0x20) advance = text[letter.start] == '\t' ? 1 : 0;
            else _add_glyph(out, face, infos[i].codepoint, places[i], int(std::distance(out.letters.begin(), after) - 1));
            if (advance > 0) advance += face.bold;
            if (letter.x < 0) letter.x = out.width;
            letter.width += advance;
            out.width += advance;
        }
        for (size_t i = first; i < end; ++i)
            if (out.letters[i].x < 0) out.letters[i].x = i > first ? out.letters[i - 1].x + out.letters[i - 1].width : out.width;
    }
    static void _add_glyph(ShapedLine& out, FontFace& face, uint32_t id, const hb_glyph_position_t& place, int letter) {
        const float x = out.width + float(place.x_offset) / face.units, y = -float(place.y_offset) / face.units;
        hb_glyph_extents_t ink{};
        if (!hb_font_get_glyph_extents(face.letters, id, &ink) || !ink.width) return;   // a blank
        out.glyphs.push_back({&face, id, x, y, letter});
        const Rect covers(x + float(ink.x_bearing) / face.units, y - float(ink.y_bearing) / face.units, float(ink.width) / face.units + face.bold,
            -float(ink.height) / face.units);
        if (out.ink.w == 0) out.ink = covers;
        const float left = std::min(out.ink.x, covers.x), top = std::min(out.ink.y, covers.y);
        out.ink = {left, top, std::max(out.ink.right(), covers.right()) - left, std::max(out.ink.bottom(), covers.bottom()) - top};
    }
};

Font default_font = FontFaces::make({}, 0, false);

std::shared_ptr<const ShapedLine> shape(const Font& font, std::string_view text) { return FontFaces::of(font).line(text); }

// ---- Measuring ----

Font load_font(const std::vector<std::string>& faces) { return FontFaces::make(faces, 0, false); }
Font Font::bolder(float strength) const {
    const FontFaces& all = FontFaces::of(*this);
    return FontFaces::make(all.names, std::round((all.strength + strength) * 100) / 100, all.slanted);
}
Font Font::slanted() const {
    const FontFaces& all = FontFaces::of(*this);
    return FontFaces::make(all.names, all.strength, true);
}
float Font::width(std::string_view text, float size) const { return shape(*this, text)->width * size; }
float Font::ascent(float size) const {
    const FontFace* face = FontFaces::of(*this).main();
    hb_font_extents_t extents{};
    if (face) hb_font_get_h_extents(face->letters, &extents);
    return face ? float(extents.ascender) / face->units * size : size;
}
float Font::height(float size) const {
    const FontFace* face = FontFaces::of(*this).main();
    hb_font_extents_t extents{};
    if (face) hb_font_get_h_extents(face->letters, &extents);
    return face ? float(extents.ascender - extents.descender) / face->units * size : size;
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

// ---- Lines ----

namespace {
bool is_wide(char32_t c) { return (c >= 0x2e80 && c < 0xa000) || (c >= 0xac00 && c < 0xd7b0) || (c >= 0xf900 && c < 0xfb00) || (c >= 0xff00 && c < 0xffe0) || (c >= 0x20000 && c < 0x40000); }
bool closes(char32_t c) { return std::u32string_view(U"、。，．：；？！）」』】〉》〕〗〙〛’”…—～·,.:;?!)]}%").find(c) != std::u32string_view::npos; }
bool opens(char32_t c) { return std::u32string_view(U"（「『【〈《〔〖‘“([{").find(c) != std::u32string_view::npos; }
}   // namespace

std::vector<size_t> line_breaks(std::string_view text) {
    std::vector<size_t> out;
    char32_t before = 0;
    for (const Cluster& letter : clusters(text)) {
        const char32_t c = letter.first;
        const bool after_blank = before == ' ' && c != ' ', after_hyphen = before == '-' && c != ' ' && c != '-' && !(c >= '0' && c <= '9');
        const bool between_wide = before && (is_wide(before) || is_wide(c)) && before != ' ' && c != ' ' && !closes(c) && !opens(before);
        if (after_blank || (after_hyphen && out.size() + 1 < letter.start) || between_wide || before == 0x200b) out.push_back(letter.start);
        before = c;
    }
    return out;
}
size_t letters_in(std::string_view text) { return clusters(text).size(); }

std::vector<std::string> Font::wrap(std::string_view text, float size, float width) const {
    std::vector<std::string> out;
    for (size_t start = 0; start <= text.size();) {          // one paragraph after the other
        const size_t end = std::min(text.find('\n', start), text.size());
        const std::string_view paragraph = text.substr(start, end - start);
        const auto line = shape(*this, paragraph);
        const auto breaks = line->width * size > width ? line_breaks(paragraph) : std::vector<size_t>();
        auto next_break = breaks.begin();
        size_t from = 0, possible = 0;                       // bytes: where this line starts, where it may end
        float from_x = 0;
        for (size_t i = 0; i < line->letters.size(); ++i) {
            const Letter& letter = line->letters[i];
            while (next_break != breaks.end() && *next_break <= letter.start) possible = *next_break++;
            const bool blank = paragraph[letter.start] == ' ';
            if (blank || (letter.x + letter.width - from_x) * size <= width + 0.01f || letter.start == from) continue;
            const size_t cut = possible > from ? possible : letter.start;   // inside a word only when it alone is too long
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

// ---- Pictures of letters ----

GlyphSize::GlyphSize(float size) {
    const float wanted = std::clamp(size, 1.f, 400.f);       // larger ones are stretched
    stretch = 1;
    if (wanted <= 24) {                                      // half pixels
        step = int(std::lround(wanted * 2));
        pixels = float(step) / 2;
    } else if (wanted <= 64) {
        step = 48 + int(std::lround(wanted)) - 24;
        pixels = float(step - 48 + 24);
    } else {                                                 // steps of a twelfth, scaled to fit
        step = 88 + int(std::ceil(12 * std::log2(wanted / 64) - 0.01f));
        pixels = 64 * std::exp2(float(step - 88) / 12);
        stretch = size / pixels;
    }
    shifts = pixels < 28 ? 4 : 1;
}

namespace {
struct GlyphRaster { Raster raster; int left = 0, top = 0; };   // top: above the baseline

Raster white_letters(const FT_Bitmap& from) {
    Raster out(int(from.width), int(from.rows));
    for (int y = 0; y < out.height; ++y)
        for (int x = 0; x < out.width; ++x) out.pixels[size_t(y * out.width + x)] = from.buffer[y * from.pitch + x] * 0x01010101u;
    return out;
}
GlyphRaster draw_emoji(FontFace& face, uint32_t id, float pixels) {
    if (FT_Select_Size(face.outlines, 0) || FT_Load_Glyph(face.outlines, id, FT_LOAD_COLOR)) return {};
    const FT_GlyphSlot slot = face.outlines->glyph;
    const FT_Bitmap& from = slot->bitmap;
    if (from.pixel_mode != FT_PIXEL_MODE_BGRA) return {};
    const float scale = pixels / float(face.outlines->size->metrics.y_ppem);
    Pixels colors(int(from.width), int(from.rows));
    for (int y = 0; y < colors.height; ++y)
        for (int x = 0; x < colors.width; ++x) {
            const uint8_t* p = from.buffer + y * from.pitch + 4 * x;
            const float a = std::max(1.f, float(p[3]));
            colors.set(x, y, {float(p[2]) / a, float(p[1]) / a, float(p[0]) / a, float(p[3]) / 255});
        }
    const Pixels small = colors.scaled(std::max(1, int(std::lround(float(colors.width) * scale))), std::max(1, int(std::lround(float(colors.height) * scale))));
    return {Raster(small), int(std::lround(float(slot->bitmap_left) * scale)), int(std::lround(float(slot->bitmap_top) * scale))};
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
        FT_Stroker_New(library(), &pen);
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
}   // namespace

const GlyphPicture& glyph_picture(FontFace& face, uint32_t id, const GlyphSize& size, float outline_pixels, int shift) {
    static std::unordered_map<uint64_t, GlyphPicture> known;
    static int generation = 0;
    if (generation != atlas.generation()) {
        known.clear();
        generation = atlas.generation();
    }
    const int outline = std::min(255, int(std::ceil(outline_pixels / size.stretch * 2 - 0.25f)));   // half pixels
    const uint64_t key = uint64_t(id) | uint64_t(size.step) << 24 | uint64_t(outline) << 34 | uint64_t(shift) << 42 | uint64_t(face.number) << 44;
    const auto [found, added] = known.try_emplace(key);
    GlyphPicture& out = found->second;
    if (!added) return out;
    const GlyphRaster drawn = face.colored ? (outline ? GlyphRaster() : draw_emoji(face, id, size.pixels))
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
