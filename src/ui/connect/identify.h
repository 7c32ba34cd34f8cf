// Registered nicks: asks for the password when the server does, and answers by itself with a saved one.
#pragma once
#include "base/owner.h"

class MainScreen;

class Identify : public Owner {
public:
    explicit Identify(MainScreen&);
    void open_dialog(), close_dialog();

private:
    MainScreen& _main;
};
