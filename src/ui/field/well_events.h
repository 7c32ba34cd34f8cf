// Events that look the same in the player's own well and in others. Each one is a plain record with a function that
// draws it. The caller adds the passed seconds to the record's `t`, and drops the record when `t` reaches `dur`.
#pragma once
#include "game/game.h"
#include "ui/field/cell_painter.h"

// Cleared rows vanish from the bottom, one after the other, and the blocks above them fall.
struct Cascade {
    static constexpr float STEP = 0.052f, REST = 0.06f;   // seconds for each row, and at the end
    std::vector<int> rows;                                // the cleared rows, the lowest first
    Field field{}, garbage{};                             // before the clear
    float t = 0, dur = float(rows.size()) * STEP + REST;
};
void draw_cascade(Canvas&, const Cascade&, const FieldGrid&);

// A settled piece wobbles. Meanwhile only draw_wobble() draws its cells, not the code for the other blocks.
struct Wobble {
    FieldCells cells;
    float t = 0, dur = 0.45f;
};
void draw_wobble(Canvas&, const Wobble&, const FieldGrid&, const CellPainter&);

// The field of a player who is out: blocks fill it row by row like a snake, then a light runs through them, then all
// darkens.
struct LostField {
    float fills, glows, darkens;   // seconds of each
    float length() const { return fills + glows + darkens; }
};
// Returns how dark the field is after `t` seconds, 0 to 1
float draw_lost_field(Canvas&, const FieldGrid&, const Field&, const CellPainter&, LostField, float t);
