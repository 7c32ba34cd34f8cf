#include "platform/font_files.h"
#include "base/log.h"
#include "base/text.h"
#include "platform/files.h"
#include <cstdlib>
#include <fontconfig/fontconfig.h>
#include <hb-ot.h>
#include <map>
#include <memory>
#include <tuple>

namespace {
constexpr float BOLD_PART = 1 / 16.f;              // of the size, for a strength of 1
constexpr float BOLD = 0.7f, MEDIUM = 0.3f;        // from this strength on

struct FaceKey {
    std::string path;
    int index;
    float bold;
    bool slanted;
    bool operator<(const FaceKey& o) const { return std::tie(path, index, bold, slanted) < std::tie(o.path, o.index, o.bold, o.slanted); }
};
FontFace* open_face(const FaceKey& key) {              // null when it cannot be read
    static auto& faces = *new std::map<FaceKey, std::unique_ptr<FontFace>>;   // fonts are kept to the end
    const auto [found, added] = faces.try_emplace(key);
    if (!added) return found->second.get();
    auto face = std::make_unique<FontFace>();
    const std::string full = full_path(key.path);
    hb_blob_t* file = nullptr;
    if (!full.empty()) file = hb_blob_create_from_file_or_fail(full.c_str());
    else if (const auto bytes = read_file(key.path))         // a pack has it
        file = hb_blob_create(bytes->data(), unsigned(bytes->size()), HB_MEMORY_MODE_DUPLICATE, nullptr, nullptr);
    if (!file) return nullptr;
    unsigned length = 0;
    const auto* data = reinterpret_cast<const FT_Byte*>(hb_blob_get_data(file, &length));
    if (FT_New_Memory_Face(font_library(), data, FT_Long(length), key.index, &face->outlines)) {
        log_warning("%s is no font", key.path);
        return nullptr;
    }
    hb_face_t* tables = hb_face_create(file, unsigned(key.index));
    face->letters = hb_font_create(tables);
    face->units = float(hb_face_get_upem(tables));
    hb_face_destroy(tables);
    face->colored = FT_HAS_COLOR(face->outlines) && face->outlines->num_fixed_sizes > 0;
    face->bold = face->colored ? 0 : key.bold * BOLD_PART;
    face->slanted = key.slanted && !face->colored;
    face->number = int(faces.size());
    return (found->second = std::move(face)).get();
}

// ---- Installed fonts ----

using Pattern = std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)>;
Pattern new_pattern() {
    static const int tidy_up = std::atexit(FcFini);          // it counts as a leak otherwise
    (void)tidy_up;
    return {FcPatternCreate(), FcPatternDestroy};
}
Pattern best_match(const Pattern& wanted) {
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result;
    return {FcFontMatch(nullptr, wanted.get(), &result), FcPatternDestroy};
}
FontFace* open_match(const Pattern& match, float strength, bool slanted) {
    FcChar8* path = nullptr;
    int index = 0;
    if (!match || FcPatternGetString(match.get(), FC_FILE, 0, &path) != FcResultMatch) return nullptr;
    FcPatternGetInteger(match.get(), FC_INDEX, 0, &index);
    return open_face({reinterpret_cast<const char*>(path), index & 0xffff, strength, slanted});   // the upper half counts variations
}
FontFace* find_family(const std::string& family, float strength, bool slanted) {
    const int thicker = strength > 0 ? FC_WEIGHT_MEDIUM : FC_WEIGHT_REGULAR;
    const int weight = strength >= BOLD ? FC_WEIGHT_BOLD : strength >= MEDIUM ? FC_WEIGHT_DEMIBOLD : thicker;
    const Pattern wanted = new_pattern();
    FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, weight);
    FcPatternAddInteger(wanted.get(), FC_SLANT, FC_SLANT_ROMAN);
    const Pattern match = best_match(wanted);
    FcChar8* name = nullptr;
    for (int i = 0; match && FcPatternGetString(match.get(), FC_FAMILY, i, &name) == FcResultMatch; ++i) {
        if (lower(reinterpret_cast<const char*>(name)) != lower(family)) continue;
        int found = 0;
        FcPatternGetInteger(match.get(), FC_WEIGHT, 0, &found);
        return open_match(match, found < weight ? strength : 0, slanted);
    }
    return nullptr;                                          // another family would have taken its place
}

// ---- The game's own ----

// "assets/fonts/ChakraPetch-Regular" names a file without its ending, or with it.
std::string font_file(const std::string& name) {
    for (const char* ending : {"", ".ttf", ".otf", ".ttc"})
        if (const std::string path = name + ending; path.find('.') != path.npos && file_exists(path)) return path;
    return {};
}
std::string bold_file(const std::string& name, float strength) {   // the cut that is really drawn so
    const size_t at = name.rfind("-Regular");
    if (at == name.npos || strength <= 0) return {};
    for (const char* cut : {strength >= BOLD ? "-Bold" : strength >= MEDIUM ? "-SemiBold" : "-Medium", strength >= BOLD ? "-SemiBold" : "-Medium"})
        if (const std::string path = font_file(name.substr(0, at) + cut + name.substr(at + 8)); !path.empty()) return path;
    return {};
}
}

FT_Library font_library() {
    static const FT_Library all = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return all;
}
FontFace* find_face(const std::string& name, float strength, bool slanted) {
    if (const std::string path = bold_file(name, strength); !path.empty()) return open_face({path, 0, 0, slanted});
    if (const std::string path = font_file(name); !path.empty()) return open_face({path, 0, strength, slanted});
    const std::string family = name == "assets/fonts/emoji_system" ? "Noto Color Emoji" : name;
    if (family.find('/') != family.npos) return nullptr;
    return find_family(family, strength, slanted);
}
FontFace* find_any_face(char32_t letter, float strength, bool slanted) {
    FcCharSet* letters = FcCharSetCreate();
    FcCharSetAddChar(letters, letter);
    const Pattern wanted = new_pattern();
    FcPatternAddCharSet(wanted.get(), FC_CHARSET, letters);
    FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
    FcCharSetDestroy(letters);
    return open_match(best_match(wanted), strength, slanted);
}
