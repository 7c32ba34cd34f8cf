// The seven pieces as corners of their cells. In every theme's picture, four cells fall somewhere as one piece, made of
// the theme's own material.
#pragma once
#include "painter.h"

inline constexpr V2 PIECES[7][4] = {{{0, 0}, {1, 0}, {0, 1}, {1, 1}}, {{0, 0}, {0, 1}, {0, 2}, {0, 3}}, {{1, 0}, {0, 1}, {1, 1}, {2, 1}},
                                    {{0, 0}, {0, 1}, {1, 1}, {1, 2}}, {{0, 0}, {0, 1}, {0, 2}, {1, 2}}, {{1, 0}, {1, 1}, {0, 1}, {0, 2}},
                                    {{1, 0}, {1, 1}, {1, 2}, {0, 2}}};

// Distance to a piece. Its cells are 2 * `half` wide, with one cell every `side`. `middle`: the point of the piece that
// lies at the origin, in cells.
inline float piece_shape(V2 p, int piece, V2 middle, float side, float half, float round = 0) {
    float d = 9;
    for (const V2 c : PIECES[piece]) d = std::min(d, box(p - (c - middle) * side, {half, half}, round));
    return d;
}

struct Falling {
    int piece;
    V2 at;
    float side;
    Col ink;
    float lean = 0, tail = 1.7f, shine = 1;  // tail: after how many cells a third of its light is left
};

// A far piece with bevelled cells, a trail of light behind it and a glow around it.
inline void drop_piece(Image& picture, const Falling& f) {
    const float reach = f.side * (3 + 4 * f.tail) + 30, beside = 2.6f * f.side + 14;
    for (const V2 c : PIECES[f.piece]) {
        const V2 at = f.at + turn(c, f.lean) * f.side, end = at + turn({0, -reach}, f.lean);
        const Area area{std::min(at.x, end.x) - beside, std::min(at.y, end.y) - beside, std::max(at.x, end.x) + beside, std::max(at.y, end.y) + beside};
        picture.paint(area, [&](V2 p) {
            const V2 q = turn(p - f.at, -f.lean) - c * f.side;
            const float half = f.side / 2, d = box(q, {half - 0.6f, half - 0.6f}, 0.07f * f.side), flank = q.x + q.y < 0 ? 1.35f : 0.32f;
            const float trail =
                f.tail > 0 && q.y < 0 ? cover(std::fabs(q.x) - half + 1, 2) * fall(-q.y / (f.side * f.tail)) * smooth(reach, reach * 0.6f, -q.y) : 0;
            const Col body = f.ink * mix(flank, 0.72f, smooth(f.side * 0.12f, f.side * 0.16f, -d));
            return light(f.ink, f.shine * (0.28f * trail + 0.10f * halo(d, f.side * 0.35f + 2)) * (1 - cover(d))) + solid(body) * cover(d);
        });
    }
}
