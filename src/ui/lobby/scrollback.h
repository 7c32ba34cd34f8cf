// What was said in a room before we came, as the server sends it.
#pragma once
#include "base/owner.h"

class MainScreen;

class Scrollback : public Owner {
public:
    explicit Scrollback(MainScreen&);

private:
    MainScreen& _main;
};
