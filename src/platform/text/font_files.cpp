#include "platform/text/font_files.h"
#include "base/log.h"
#include "base/text.h"
#include "platform/system/files.h"
#include "platform/text/installed_fonts.h"
#include <hb-ot.h>
#include <map>
#include <memory>
#include <tuple>

namespace {
constexpr float BOLD_PART = 1 / 16.f;   // of the size, for a strength of 1

struct FaceKey {
    std::string path;
    int index;
    float bold;
    bool slanted;
    bool operator<(const FaceKey& o) const {
        return std::tie(path, index, bold, slanted) < std::tie(o.path, o.index, o.bold, o.slanted);
    }
};
FontFace* open_face(const FaceKey& key) {                                     // null when it cannot be read
    static auto& faces = *new std::map<FaceKey, std::unique_ptr<FontFace>>;   // fonts are kept to the end
    const auto [found, added] = faces.try_emplace(key);
    if (!added) return found->second.get();
    auto face = std::make_unique<FontFace>();
    const std::string full = full_path(key.path);
    hb_blob_t* file = nullptr;
    if (!full.empty()) file = hb_blob_create_from_file_or_fail(full.c_str());
    else if (const auto bytes = read_file(key.path))   // a pack has it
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

FontFace* open_installed(const InstalledFont& font, float strength, bool slanted) {
    if (font.path.empty()) return nullptr;
    return open_face({font.path, font.index, font.has_strength ? 0 : strength, slanted});
}

// ---- The game's own ----

// "assets/fonts/ChakraPetch-Regular" names a file without its ending, or with it.
std::string font_file(const std::string& name) {
    for (const char* ending : {"", ".ttf", ".otf", ".ttc"})
        if (const std::string path = name + ending; path.find('.') != path.npos && file_exists(path)) return path;
    return {};
}
std::string bold_file(const std::string& name, float strength) {   // the file whose letters were drawn that bold
    const size_t at = name.rfind("-Regular");
    if (at == name.npos || strength <= 0) return {};
    for (const char* cut : {strength >= BOLD     ? "-Bold"
                            : strength >= MEDIUM ? "-SemiBold"
                                                 : "-Medium",
             strength >= BOLD ? "-SemiBold" : "-Medium"})
        if (const std::string path = font_file(name.substr(0, at) + cut + name.substr(at + 8)); !path.empty())
            return path;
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
    return open_installed(find_family(family, strength), strength, slanted);
}
FontFace* find_any_face(char32_t letter, float strength, bool slanted) {
    return open_installed(find_letter(letter), strength, slanted);
}
