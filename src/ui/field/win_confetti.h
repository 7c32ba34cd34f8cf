// Paper squares thrown up for the winner. Starts when it is added to a panel, and removes itself.
#pragma once
#include "platform/control.h"

class WinConfetti : public Control {
public:
    WinConfetti();

protected:
    void draw(Canvas&) override;

private:
    struct Piece {
        Vec2 at, speed;
        float life = 0, max = 0;                   // seconds
        Color color;
    };
    void _throw(), _step(float seconds);

    std::vector<Piece> _p;
    Wait _frames;
};
