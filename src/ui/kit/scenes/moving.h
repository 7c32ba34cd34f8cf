// A decoration that moves: step() runs in every frame while it is on the screen. A hidden one costs nothing and goes on
// where it stopped.
#pragma once
#include "platform/controls/control.h"

class Moving : public Control {
protected:
    Moving() { shown_changed.connect(this, &Moving::wake); }
    virtual void step(float seconds) = 0;
    void wake() {
        _frames = shown() ? each_frame(this, [this](float seconds) { step(seconds); }) : Wait();
    }
    void rest() { _frames.stop(); }   // until the next wake()
    bool awake() const { return _frames.running(); }

private:
    Wait _frames;
};
