// The panel that solo modes show in place of opponents: their best scores, or the progress of the daily puzzle.
#pragma once
#include "game/solo_modes.h"
#include "platform/drawing/canvas.h"

std::string score_text(const SoloMode&, double score);   // "120 pts", "0.95s"
void draw_score_panel(Canvas&, Vec2 room);
// The panel's lines that change during a run: when this text changes, draw the panel again
std::string score_panel_news();
