// The panels of a round: their ground with the edge in the accent, or the player's frame where that goes round
// everything.
#pragma once
#include "platform/drawing/canvas.h"

float round_panel_band();                              // width of such a frame; 0: none
float draw_round_panel(Canvas&, Rect, Color accent);   // gives the frame's width
// Gives where the first line below begins
float draw_panel_title(Canvas&, Rect place, std::string_view title, Color);
Color sunken_color();               // ground of blocks in panels
Color well_color();                 // and in wells
constexpr float PANEL_TITLE = 30;   // that it takes
