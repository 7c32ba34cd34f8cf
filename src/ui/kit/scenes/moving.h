// A control that moves by itself: step() runs in every frame while the control is on the screen. A hidden control costs
// nothing, and goes on later where it stopped. Mere decorations save time with Moving(each_beat), see base/beat.h.
#pragma once
#include "base/beat.h"
#include "platform/controls/control.h"

class Moving : public Control {
protected:
    explicit Moving(Wait (*when)(Owner*, FrameFn) = each_frame) : _when(when) {
        shown_changed.connect(this, &Moving::wake);
    }
    virtual void step(float seconds) = 0;
    void wake() {
        _frames = shown() ? _when(this, [this](float seconds) { step(seconds); }) : Wait();
    }
    void rest() { _frames.stop(); }   // until the next wake()
    bool awake() const { return _frames.running(); }

private:
    Wait (*const _when)(Owner*, FrameFn);
    Wait _frames;
};
