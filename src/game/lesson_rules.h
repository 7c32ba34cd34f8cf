// What a running lesson changes in the rules of a round, and the hint that it shows in the well.
#pragma once
#include "base/signals.h"
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

struct LessonState {                     // of one round
    bool no_gravity = false;             // pieces stay where they are
    std::vector<std::string> controls;   // that act: "move", "rotate", "soft", "hard", "hold", "special"; empty: all
};

class LessonRules : public LessonState {
public:
    void forget() { static_cast<LessonState&>(*this) = {}; }
    bool allows(std::string_view control) const {
        return controls.empty() || std::find(controls.begin(), controls.end(), control) != controls.end();
    }
    Signal<bool, int, int> hint;   // shown, column, rows
};
