// Modes that start from the command line and try the whole game from outside: --attract, --tspin, --perfbench,
// --netbot=, --netwatch=, --srsdebug. They never change the player's saved settings.
#pragma once
#include "base/owner.h"
#include <string>

class MainScreen;

class DevModes : public Owner {
public:
    explicit DevModes(MainScreen&);
    void start_from_arguments();
    bool perfbench = false, srsdebug = false;

private:
    MainScreen& _main;
};
