// The panels beside the wells: a ground with a line in the accent colour, or with the player's frame where that frame
// goes round all panels.
#pragma once
#include "platform/drawing/canvas.h"

float round_panel_band();                              // width of a frame that goes round all panels; 0: none
float draw_round_panel(Canvas&, Rect, Color accent);   // gives the frame's width
// Gives the y at which the panel's content begins
float draw_panel_title(Canvas&, Rect place, std::string_view title, Color);
Color sunken_color();               // behind blocks in panels
Color well_color();                 // behind blocks in wells
constexpr float PANEL_TITLE = 30;   // height of a panel's title
