// For those who drive the frames: the window, and tests, which set the clock by hand.
#pragma once
#include "base/frame.h"

// what the window adds to a frame
struct Stages {
    Fn input, layout, draw;
};
void run_frame(const Stages& = {});
int64_t frame_number();                  // changes when a frame is over
void free_last(std::shared_ptr<void>);   // keeps an object until the end of this frame

// For tests. While one exists, time stands still until a test moves it, and jobs run between frames.
class FakeTime {
public:
    FakeTime();
    virtual ~FakeTime();
    virtual void frame();                                           // a 60th of a second
    void advance_ms(int ms);                                        // frame after frame; the last one may be shorter
    void set_frame_ms(int ms) { _usual_us = int64_t(ms) * 1000; }   // longer frames, as on a slower machine

protected:
    void run(const Stages&);   // time passes, then a frame runs

private:
    int64_t _usual_us, _length_us = 0;
};
