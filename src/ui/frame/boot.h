// The first thing to be seen: the logo, while everything else is made. On a graphics card that the game has not met yet
// it says that this takes a moment; a marker file remembers the card.
#pragma once
#include "platform/controls/controls.h"

class Boot : public Control {
public:
    static constexpr const char* WARM_FILE = "gfx_warm.cfg";
    explicit Boot(Action<> make_main_screen);   // removes itself once that has been drawn

private:
    void _build_splash(bool cold);
};
