// What is seen where a fighter's blow lands: eight square pictures, side by side, of a blow that comes from the left.
// The first picture shows the full force, since the game stops for a moment at each hit.
#pragma once
#include <string>

#include "painter.h"

Image blow(const std::string& fighter);
