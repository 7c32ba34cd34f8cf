// The round that ended last, as the page of results shows it.
#pragma once
#include "base/owner.h"

class MainScreen;

class LastRound : public Owner {
public:
    explicit LastRound(MainScreen&);

private:
    MainScreen& _main;
};
