// Hints by context.
#pragma once
#include "base/owner.h"

class MainScreen;

class Tips : public Owner {
public:
    explicit Tips(MainScreen&);

private:
    MainScreen& _main;
};
