// The way into a fight on a server: fighter, waiting, the card before it, and back.
#pragma once
#include "base/owner.h"

class MainScreen;

class Pugilox : public Owner {
public:
    explicit Pugilox(MainScreen&);
    bool there = false;                            // challenges may come
    bool holding_board() const { return false; }   // the board is staged: the room doesn't come between
    void refresh_ui() {}

private:
    MainScreen& _main;
};
