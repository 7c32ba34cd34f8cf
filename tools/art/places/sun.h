// The sun of Palisar is made of seven pieces. Until the last night is over, one of them is missing.
#pragma once
#include "scene.h"

enum class Sun { of_six, of_seven };

inline constexpr const char* SUN_ROWS[]{"..OOI..", ".JOOIL.", ".JJJIL.", "TTTZILL", ".TZZSS.", "..ZSS.."};
// The piece that covers a cell; beyond a row's last cell, its piece continues to the rim.
inline char sun_piece(int x, int y) {
    static constexpr int REACH[]{1, 2, 2, 3, 2, 1};
    y = std::clamp(y, 0, 5);
    return SUN_ROWS[y][std::clamp(x, 3 - REACH[y], 3 + REACH[y])];
}

// Brightness of the sun at q, seen from its middle.
inline float shine(V2 q, float radius, Sun sun) {
    const float disc = circle(q, radius), cell = radius / 3.1f;
    if (disc > 2) return 0;
    const V2 p{q.x / cell + 3.5f, q.y / cell + 3}, f{fract(p.x), fract(p.y)};
    const int x = int(whole(p.x)), y = int(whole(p.y));
    const char piece = sun_piece(x, y);
    float seam = 9, joint = 9;  // distances to the next piece and to the next cell
    const auto side = [&](int dx, int dy, float far) {
        float& nearest = sun_piece(x + dx, y + dy) == piece ? joint : seam;
        nearest = std::min(nearest, far);
    };
    side(-1, 0, f.x), side(1, 0, 1 - f.x), side(0, -1, f.y), side(0, 1, 1 - f.y);
    if (piece == 'I' && sun == Sun::of_six) return 0;
    const float tone = piece == 'I' ? 1 : 0.76f + 0.16f * chance(piece, 3);
    return cover(disc, 2) * tone * (1 - 0.6f * cover((seam - 0.05f) * cell, 1.5f)) * (1 - 0.15f * cover((joint - 0.03f) * cell, 1.5f));
}
