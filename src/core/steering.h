// Keys, pad buttons and fingers, and their pace: the part of the settings that tells how a round is steered.
// `Settings` has these values, too; they are changed there.
#pragma once
#include "base/value.h"

struct SteeringValues {
    Map keybinds;   // action: number of a Key
    Map padbinds;   // action: "btn:0", "axis:4" or "none"
    int das_ms = 250, arr_ms = 30, soft_drop_ms = 40;
    int special_targeting = 0;   // attack keys: 0 by seat, 1 relative

    int touch_scheme = 0;   // 0 drag, 1 tap zones, 2 buttons, 3 assist
    bool touch_split = false;
    double touch_move_deadzone = 0.62;   // cells
    bool touch_creep_guard = true;

    // settings_bindings.cpp
    struct ActionLabel {
        std::string action, label;
    };
    static const std::vector<ActionLabel> ACTIONS;              // with keys, in the order of the screens
    int keycode_for(std::string_view action) const;             // number of a Key; 0: none
    std::string pad_input_for(std::string_view action) const;   // "btn:0", "axis:4", or empty
    bool pad_twin_active(std::string_view action) const;        // whether the action borrows another one's button
    static std::string pad_name(std::string_view code);
};
const SteeringValues& steering();   // steering().touch_scheme
