// The player tries the touch gestures and sets how far a finger has to go.
#pragma once
#include "base/owner.h"

class MainScreen;

class TouchCalibration : public Owner {
public:
    explicit TouchCalibration(MainScreen&);
    void open();

private:
    MainScreen& _main;
};
