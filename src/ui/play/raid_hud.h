// The boss of a raid: hull, shields, phase, and who is down.
#pragma once
#include "platform/controls/control.h"

class MainScreen;

class RaidHud : public Owner {
public:
    explicit RaidHud(MainScreen&);
    void build(Control& holder);
    void clear_outcome();
    int last_result = 0;                           // 1 won, -1 lost, 0 undecided

private:
    MainScreen& _main;
};
