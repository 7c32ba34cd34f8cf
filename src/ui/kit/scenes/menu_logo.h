// The theme's logo on the front menu. It lights up like a neon sign, then its brightness swells and fades. In some
// themes it wobbles to the music's bass.
#pragma once
#include "platform/controls/controls.h"

class MenuLogo : public PictureBox {
public:
    MenuLogo();   // shows the logo of the live theme

private:
    void _power_on(), _wobble(float seconds);
    Wait _light, _frames;
    float _seconds = 0, _beat = 0;
};
