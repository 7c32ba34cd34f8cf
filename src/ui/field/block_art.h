// Draws one block, either from a classic theme's sheet of pictures or in a skin that players choose. CellPainter
// decides which of the two a cell gets.
#pragma once
#include "platform/drawing/canvas.h"

void draw_classic_cell(Canvas&, Rect, int value, bool small = false, float alpha = 1);
// base: the block's colour, with its opacity
void draw_skin_cell(Canvas&, Rect, Color base, float alpha, std::string_view skin, int column, int row, int value = 0);
void draw_cosmic_cell(Canvas&, Rect, Color base, float alpha, int column, int row, bool halo);
