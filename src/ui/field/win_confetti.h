// Paper squares that fly up for the winner. The control starts when it is added to a panel, and removes itself at the
// end.
#pragma once
#include "platform/controls/control.h"
#include "ui/field/particles.h"

class WinConfetti : public Control {
public:
    WinConfetti();

protected:
    void draw(Canvas&) override;

private:
    void _throw(), _step(float seconds);

    Particles _particles;
    Wait _frames;
};
