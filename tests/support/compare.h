// Whether two pictures look the same.
#pragma once
#include "platform/drawing/picture.h"
#include <algorithm>
#include <cstdlib>

inline int different(const Pixels& a, const Pixels& b) {   // pixels that an eye could tell apart
    constexpr int ROUNDING = 3;                            // blending twice rounds twice
    int count = 0;
    for (size_t i = 0; i < a.rgba.size(); i += 4) {
        int most = 0;
        for (size_t part = 0; part < 4; ++part)
            most = std::max(most, std::abs(int(a.rgba[i + part]) - int(b.rgba[i + part])));
        count += most > ROUNDING;
    }
    return count;
}
