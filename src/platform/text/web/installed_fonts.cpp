#include "platform/text/installed_fonts.h"

// The browser has only the game's own emoji
InstalledFont find_family(const std::string& name, float) {
    return {name == "Noto Color Emoji" ? "assets/fonts/web/emoji.ttf" : ""};
}
InstalledFont find_letter(char32_t) { return {}; }
