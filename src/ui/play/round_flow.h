// A round from its start over death and watching to its end, and which screen follows.
#pragma once
#include "base/signals.h"

class MainScreen;

class RoundFlow : public Owner {
public:
    explicit RoundFlow(MainScreen&);

    bool in_progress = false;                      // a game runs in the room
    bool spectating = false;                       // this one is watched, not played
    bool watch_mode = false;                       // the server has us among the spectators of the room
    struct { int games = 0, wins = 0, quad_games = 0, lines = 0; double ppm_sum = 0; } session;   // since the program started
    Signal<> changed;

private:
    MainScreen& _main;
};
