// Rare offers: to tell others of the game, to try a theme.
#pragma once
#include "base/owner.h"

class MainScreen;

class Nudges : public Owner {
public:
    explicit Nudges(MainScreen&);

private:
    MainScreen& _main;
};
