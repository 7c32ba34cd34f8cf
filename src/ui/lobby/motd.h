// The server's message of the day: a card above the chat, a window, or nothing, as the player likes.
#pragma once
#include "platform/controls/control.h"

class MainScreen;

class Motd : public Owner {
public:
    explicit Motd(MainScreen&);
    void build_card(Control& holder);
    void apply_mode();

private:
    MainScreen& _main;
};
