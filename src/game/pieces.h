// The seven pieces: their cells in every state of both rotation systems, their colours and the SRS kicks.
// Types: 1 T, 2 L, 3 J, 4 and 5 the skew pieces (classic: Z and S outline, SRS: S and Z), 6 I, 7 O.
#pragma once
#include <cstdint>
#include <functional>
#include <span>
#include <vector>

struct Cell {   // offsets in the piece's 4 x 4 box, and a colour
    int x = 0, y = 0;
    uint8_t v = 0;
    bool operator==(const Cell&) const = default;
};
using Cells = std::vector<Cell>;

// Right and down are positive
struct Kick {
    int dx, dy;
};

class Pieces {
public:
    static constexpr int TYPE_COUNT = 7, T_PIECE = 1, STICK = 6, SQUARE = 7;

    // In the classic system, or in SRS. `rot` may be any number; the list is shared and never freed
    static const Cells& cells(int type, int rot, bool srs = false);
    static int rotation_count(int type, bool srs = false);   // 4 in SRS; 4, 2 or 1 in the classic system
    static int color(int type);
    static std::span<const Kick> srs_kicks(int type, int from_rot, int to_rot);

    // The four rotations of a piece with a fifth cell. Several places are free for that cell: pick(count) chooses one.
    static std::vector<Cells> mutant(int type, bool srs, const std::function<size_t(size_t count)>& pick);
};
