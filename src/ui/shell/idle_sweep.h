// Once the player leaves HOME alone for a while, a band of light crosses all of its cards in one stroke, now and then.
#pragma once
#include "base/frame.h"
#include "base/geometry.h"

class Shell;

class IdleSweep : public Owner {
public:
    explicit IdleSweep(Shell&);

private:
    void _tick(), _sweep();
    Shell& _shell;
    Vec2 _pointer;                                 // where it was
    int64_t _pointed_ms = 0, _swept_ms = -100000;  // when it moved last; when the last sweep began
};
