// The room between two rounds: chat, players, standings and rooms, in the layout that the player chose.
#pragma once
#include "ui/frame/screen.h"

class MainScreen;

class Lobby : public Screen {
public:
    explicit Lobby(MainScreen&);
    void build(Control& panel) override;
    void opened() override;
    bool back() override;
    float scale() const override;
    bool no_channels = false;                      // the server has one room only

private:
    MainScreen& _main;
};
