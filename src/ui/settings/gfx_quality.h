// The graphics quality: "high", "medium" and "low" fix every option that has tiers in the table; anything else is
// "custom".
#pragma once
#include "base/signals.h"
#include <string>

std::string detect_gfx_quality();
void apply_gfx_preset(std::string_view tier);
void gfx_refresh_quality();    // finds the quality again, after one of those options was changed
void gfx_preset_upgrade();     // at the start: options that came later get their tier's value
extern Signal<> gfx_changed;   // the quality has changed
