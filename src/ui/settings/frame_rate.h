// How fast the game really runs: measured while a round is played, for the advice in the settings and the figure on the
// field.
#pragma once
#include "base/frame.h"
#include "platform/controls/controls.h"

class MainScreen;

class FrameRate : public Owner {
public:
    explicit FrameRate(MainScreen&);
    std::string advice() const;   // whether another cap would be steadier

private:
    static constexpr int ENOUGH = 120;   // frames, for an advice
    void _frame(float seconds);
    void _track(), _show();
    bool _outdated() const;

    MainScreen& _main;
    float _seconds = 0, _rate = 0;   // _seconds: since the last count. _rate: frames in the second before
    int _frames = 0;
    int _cap = 0, _counted = 0;   // _cap: the frame cap while the figures below were measured
    bool _vsync = false;
    double _sum = 0;
    float _low = 0, _high = 0;
    struct Worst {   // milliseconds of a frame, in one second; only in builds of one's own
        double frame = 0, draw = 0, graphics = 0, fight = 0;
        void note(float seconds);
        std::string line() const;
    } _worst;            // in this second
    std::string _note;   // about the last second
    Weak<Label> _figure;
};
