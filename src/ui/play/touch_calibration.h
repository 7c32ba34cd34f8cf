// The player tries held directions or swipes and gets settings that fit. Nothing is written before "Apply".
#pragma once
#include "base/owner.h"
#include <cstdint>
#include <vector>

class MainScreen;

class TouchCalibration : public Owner {
public:
    explicit TouchCalibration(MainScreen&);
    void open();

private:
    MainScreen& _main;
};

// Measures how still a player's finger is at the end of a drag. Distances are in cells of the surface.
class SwipeMeasure {
public:
    static constexpr int DRAGS = 5;
    struct Sample {
        int64_t ms;
        float x;
    };

    void press(Sample);
    void move(Sample);
    void release(Sample, float cell);
    int drags() const { return int(_drift.size()); }
    double dead_zone() const;   // for Settings->touch_move_deadzone

private:
    std::vector<Sample> _samples;         // of the running drag
    std::vector<float> _drift, _wobble;   // of each drag: rolled while the finger lifted, moved while it held still
};
