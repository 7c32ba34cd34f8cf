#include "game/zodiac.h"
#include "game/star_gods.h"
#include "platform/system/files.h"
#include <algorithm>

const StarGod& Zodiac::stage(int stage) { return stage >= PANTHEON ? ::PANTHEON : STAGES[size_t(std::max(0, stage))]; }

Color Zodiac::backdrop_tint_for(std::string_view element) {
    if (element == "fire") return {1, 0.72f, 0.58f};
    if (element == "earth") return {0.92f, 0.86f, 0.64f};
    if (element == "air") return {0.76f, 0.92f, 1};
    if (element == "water") return {0.62f, 0.78f, 1};
    return {};
}

std::string Zodiac::music_for(std::string_view element) {
    const std::string track =
        "assets/audio/music/zodiac_" + std::string(element == "cosmic" ? "theme" : element) + ".ogg";
    return file_exists(track) ? track : std::string();
}
