// The end of a round: place, standing and what comes next on one card over the beaten fields.
#pragma once
#include "base/owner.h"

class MainScreen;

class GameOver : public Owner {
public:
    explicit GameOver(MainScreen&);
    void show_overlay(bool we_won), hide_overlay();
    bool showing() const;

private:
    MainScreen& _main;
};
