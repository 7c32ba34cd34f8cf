// The campaign's title, between an episode's films and what follows: the logo spins in before turning rays, and leaves
// in a flash.
#pragma once
#include "platform/controls/controls.h"

class Bumper : public Control {
public:
    explicit Bumper(Fn after);   // after() puts up the next screen, and the title fades out over it
    static void draw_at(Canvas&, float age);

protected:
    void draw(Canvas&) override;

private:
    void _end();
    Fn _after;
    float _age = 0;
};
