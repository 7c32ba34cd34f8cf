// The logo, which is shown while everything else is created. On a graphics card that is new to the game, a text says
// that this takes a moment. A marker file remembers the card.
#pragma once
#include "platform/controls/controls.h"

class Boot : public Control {
public:
    static constexpr const char* WARM_FILE = "gfx_warm.cfg";
    explicit Boot(Action<> make_main_screen);   // removes itself once the main screen has been drawn

private:
    void _build_splash(bool cold);
};
