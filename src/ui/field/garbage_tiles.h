// Paints the tiles of garbage cells, pixel by pixel. The same style, size and variant always give the same tile.
#pragma once
#include "platform/drawing/picture.h"

Pixels paint_garbage_tile(std::string_view style, int px, int variant);   // empty for an unknown style
// Only the magma in the cracks of the obsidian tile, all else is clear
Pixels paint_obsidian_veins(int px, int variant);

int64_t garbage_hash(int64_t a, int64_t b, int64_t c);   // 0 or more
