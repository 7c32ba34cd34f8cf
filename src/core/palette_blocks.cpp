#include "core/palette.h"
#include <algorithm>

static constexpr int FIRST_SPECIAL = 6, LAST_SPECIAL = 28;
static constexpr std::string_view SPECIAL_LETTERS = "acnrsbgqozlpdwhmekuyfvj";
// clang-format off
static constexpr Color SPECIAL_COLORS[] = {
    {0.4f, 1, 0.5f}, {0.5f, 0.8f, 1}, {1, 0.3f, 0.3f}, {1, 0.6f, 0.2f}, {0.9f, 0.4f, 1}, {0.7f, 0.7f, 0.8f}, {0.3f, 0.9f, 0.9f}, {1, 0.8f, 0.3f},
    {1, 0.45f, 0.1f}, {0.95f, 0.95f, 1}, {0.6f, 1, 1}, {1, 0.5f, 0.85f}, {0.55f, 0.5f, 0.75f}, {0.62f, 0.66f, 0.72f}, {0.4f, 0.9f, 1}, {0.7f, 1, 0.35f},
    {0.36f, 0.95f, 1}, {1, 0.85f, 0.27f}, {1, 0.13f, 0.62f}, {0.61f, 0.27f, 1}, {0.36f, 1, 0.62f}, {1, 0.42f, 0.42f}, {0.62f, 0.72f, 0.82f},
};
// clang-format on
static_assert(SPECIAL_LETTERS.size() == std::size(SPECIAL_COLORS)
              && std::size(SPECIAL_COLORS) == LAST_SPECIAL - FIRST_SPECIAL + 1);

Color PaletteStore::block_color(int value) const {
    if (value >= 1 && value <= 5) return BLOCK_COLORS[size_t(value)];
    return value >= FIRST_SPECIAL && value <= LAST_SPECIAL ? SPECIAL_COLORS[value - FIRST_SPECIAL] : CLEAR;
}

Color PaletteStore::player_accent(int slot) const {
    if (slot >= 1 && slot <= 6) return PLAYER_ACCENTS[size_t(slot - 1)];
    return slot == 7 ? arc_player_color(slot) : NEON_CYAN;   // 7: the boss of a raid
}

Color PaletteStore::arc_player_color(int slot) {
    // The last two are darker, for players who can't tell red from green
    static constexpr Color colors[] = {{1, 0.16f, 0.52f}, {0.2f, 0.85f, 1}, {1, 0.82f, 0.12f}, {0.62f, 0.3f, 1},
        {0.12f, 0.68f, 0.26f}, {0.78f, 0.28f, 0.02f}};
    return slot >= 1 && slot <= 6 ? colors[slot - 1] : Color{1, 0.22f, 0.3f};
}

Color PaletteStore::vine_color(int slot) {
    static constexpr Color colors[] = {{0.55f, 0.95f, 0.35f}, {0.22f, 0.86f, 0.48f}, {0.5f, 1, 0.72f},
        {0.4f, 0.74f, 0.3f}, {0.26f, 0.92f, 0.62f}, {0.74f, 0.92f, 0.26f}};
    return slot >= 1 && slot <= 6 ? colors[slot - 1] : Color{0.45f, 0.82f, 0.36f};
}

char PaletteStore::special_letter(int code) {
    return code >= FIRST_SPECIAL && code <= LAST_SPECIAL ? SPECIAL_LETTERS[size_t(code - FIRST_SPECIAL)] : 0;
}
