// What a journey shows between two of its stages.
#pragma once
#include "base/owner.h"

class MainScreen;

class Journey : public Owner {
public:
    explicit Journey(MainScreen&);

private:
    MainScreen& _main;
};
