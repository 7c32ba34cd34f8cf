// Paper squares thrown up for the winner. Starts when it is added to a panel, and removes itself.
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
