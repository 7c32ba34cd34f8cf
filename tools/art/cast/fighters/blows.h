// What is seen where a fighter's blow lands: eight square pictures, one after the other, of a blow that comes from the left.
// The first shows all of its force: a hit stops time for a moment.
#pragma once
#include <string>

#include "painter.h"

Image blow(const std::string& fighter);
