// A length of time as players read it on a clock.
#pragma once
#include "base/format.h"
#include <algorithm>

inline std::string clock_text(double seconds) {   // "2:05"
    const int whole = std::max(0, int(seconds));
    return fmt("%d:%02d", whole / 60, whole % 60);
}
