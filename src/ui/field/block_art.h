// How one block looks: those of the classic sheets, and the skins that players choose. Which of them a cell has,
// CellPainter knows.
#pragma once
#include "platform/drawing/canvas.h"

void draw_classic_cell(Canvas&, Rect, int value, bool small = false, float alpha = 1);
// base: with the alpha applied
void draw_skin_cell(Canvas&, Rect, Color base, float alpha, std::string_view skin, int column, int row, int value = 0);
void draw_cosmic_cell(Canvas&, Rect, Color base, float alpha, int column, int row, bool halo);
