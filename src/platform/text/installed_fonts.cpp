#include "platform/text/installed_fonts.h"
#include "base/text.h"
#include <cstdlib>
#include <fontconfig/fontconfig.h>
#include <memory>

namespace {
using Pattern = std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)>;
Pattern new_pattern() {
    static const int tidy_up = std::atexit(FcFini);   // it counts as a leak otherwise
    (void)tidy_up;
    return {FcPatternCreate(), FcPatternDestroy};
}
Pattern best_match(const Pattern& wanted) {
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result;
    return {FcFontMatch(nullptr, wanted.get(), &result), FcPatternDestroy};
}
InstalledFont file_of(const Pattern& match, bool has_strength) {
    FcChar8* path = nullptr;
    int index = 0;
    if (!match || FcPatternGetString(match.get(), FC_FILE, 0, &path) != FcResultMatch) return {};
    FcPatternGetInteger(match.get(), FC_INDEX, 0, &index);
    // The upper half counts variations
    return {reinterpret_cast<const char*>(path), index & 0xffff, has_strength};
}
}

InstalledFont find_family(const std::string& family, float strength) {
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
        return file_of(match, found >= weight);
    }
    return {};   // the system offers another family in its place
}
InstalledFont find_letter(char32_t letter) {
    FcCharSet* letters = FcCharSetCreate();
    FcCharSetAddChar(letters, letter);
    const Pattern wanted = new_pattern();
    FcPatternAddCharSet(wanted.get(), FC_CHARSET, letters);
    FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
    FcCharSetDestroy(letters);
    return file_of(best_match(wanted), false);
}
