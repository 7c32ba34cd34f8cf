// The table of rank tiers, and the drawing of a rank: a shield with the tier's letter, colour, glow and stars.
// Confirmed ranks have a metal rim, and ornaments that get richer from tier to tier.
#pragma once
#include "platform/drawing/canvas.h"
#include <array>

class RankCrest {
public:
    static constexpr int RANK_MAX = 8, TIER_PLACEMENT = -1, TIER_UNRANKED = -2;
    static constexpr std::array<std::string_view, 9> RANK_NAMES{
        "BRONZE", "SILVER", "GOLD", "PLATINUM", "DIAMOND", "MASTER", "GRAND MASTER", "ULTIMATE MASTER", "LEGEND"};
    static const std::array<Color, 9> RANK_COLORS;
    static const Color RANK_PLACEMENT, RANK_UNRANKED;

    // `label` is in English capitals. A tier above the table counts as the highest one
    struct Badge {
        int tier;
        bool verified;
        std::string label;
        Color color;
    };
    static Badge badge_of(int tier, bool verified = true);

    static constexpr float height_of(float width) { return width * 32 / 26; }
    static std::array<Vec2, 5> shield(Vec2 at, float width);
    // Wings and crown reach beyond the shield's sides and top
    static void draw(Canvas&, Vec2 at, float width, const Badge&, float letter_size);
    static void draw_glow(Canvas&, Vec2 at, float width, float scale, Color);
    // Writes the label under the shield, in the badge's colour unless `ink` is given.
    static void draw_label(
        Canvas&, Vec2 at, float width, const Badge&, float size, const Color* ink = nullptr, bool shadow = true);
};
