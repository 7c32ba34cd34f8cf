// What solo modes show in place of opponents: their best scores, or how the daily puzzle stands.
#pragma once
#include "game/solo_modes.h"
#include "platform/drawing/canvas.h"

std::string score_text(const SoloMode&, double score);   // "120 pts", "0.95s"
void draw_score_panel(Canvas&, Vec2 room);
std::string score_panel_news();   // the lines that change during a run: draw the panel again when they do
