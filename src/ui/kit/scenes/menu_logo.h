// The theme's logo on the front menu. It powers on like a neon sign and then breathes; in some themes it wobbles to the
// bass.
#pragma once
#include "platform/controls/controls.h"

class MenuLogo : public PictureBox {
public:
    MenuLogo();   // of the live theme

private:
    void _power_on(), _wobble(float seconds);
    Wait _light, _frames;
    float _seconds = 0, _beat = 0;
};
