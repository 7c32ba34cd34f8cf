// What solo modes show in place of opponents: their best scores, or how the daily puzzle stands.
#pragma once
#include "platform/drawing/canvas.h"

void draw_score_panel(Canvas&, Vec2 room);
std::string score_panel_news();   // its lines that change during a run: draw again when they do
