// "5m ago", in the player's language.
#pragma once
#include "base/clock.h"
#include "base/format.h"
#include <algorithm>

inline std::string ago(double unix_seconds, int just_now_s = 60) {                        // up to that age: "just now"
    const int64_t seconds = int64_t(std::clamp(unix_time() - unix_seconds, -1., 1e11));   // a file may hold any number
    if (seconds < just_now_s) return tr("just now");
    return seconds < 3600  ? tr("%dm ago", seconds / 60)
         : seconds < 86400 ? tr("%dh ago", seconds / 3600)
                           : tr("%dd ago", seconds / 86400);
}
