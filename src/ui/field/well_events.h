// What happens in any well, whoever plays in it: plain records that draw themselves over a field.
// Whoever keeps a record adds the seconds to its `t` and drops it when `t` reaches `dur`.
#pragma once
#include "game/game.h"
#include "ui/field/cell_painter.h"

// Cleared rows vanish from the bottom, one after the other, and what lies above them falls.
struct Cascade {
    static constexpr float STEP = 0.052f, REST = 0.06f;   // seconds for each row, and at the end
    std::vector<int> rows;                                // the cleared ones, the lowest first
    Field field{}, garbage{};                             // before the clear
    float t = 0, dur = float(rows.size()) * STEP + REST;
};
void draw_cascade(Canvas&, const Cascade&, const FieldGrid&);

// A settled piece wobbles. Its cells are drawn here alone, not with the other blocks.
struct Wobble {
    FieldCells cells;
    float t = 0, dur = 0.45f;
};
void draw_wobble(Canvas&, const Wobble&, const FieldGrid&, const CellPainter&);

// The field of a player who is out fills row by row like a snake; then a light runs through it, and it darkens.
struct LostField {
    float fills, glows, darkens;   // seconds of each
    float length() const { return fills + glows + darkens; }
};
// Gives how dark it is after `t` seconds, 0 to 1
float draw_lost_field(Canvas&, const FieldGrid&, const Field&, const CellPainter&, LostField, float t);
