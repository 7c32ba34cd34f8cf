// Two players on one device.
#pragma once
#include "ui/kit/screen.h"

class MainScreen;

class TwoPlayers : public Screen {
public:
    explicit TwoPlayers(MainScreen&);
    void open();                                   // with the set-up
    void build(Control& panel) override;

private:
    MainScreen& _main;
};
