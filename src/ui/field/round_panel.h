// The panels beside the wells: a ground with a line in the accent colour, or with the player's own frame if that frame
// also goes round panels.
#pragma once
#include "platform/drawing/canvas.h"

float round_panel_band();   // width of the player's frame if it goes round all panels, else 0
float draw_round_panel(Canvas&, Rect, Color accent);   // returns the frame's width
// Returns the y at which the panel's content begins
float draw_panel_title(Canvas&, Rect place, std::string_view title, Color);
Color sunken_color();               // colour behind the blocks in panels
Color well_color();                 // colour behind the blocks in wells
constexpr float PANEL_TITLE = 30;   // height of a panel's title
