// What a designed map's card tells of its rules: sudden death, speed, specials, and the mix of pieces and specials.
#pragma once
#include "base/format.h"

Markup map_summary(const Map& map);
