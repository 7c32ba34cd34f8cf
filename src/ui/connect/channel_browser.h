// All rooms of the server over the whole window, as cards with pictures or as a list.
#pragma once
#include "base/owner.h"

class MainScreen;
class Popup;

class ChannelBrowser : public Owner {
public:
    explicit ChannelBrowser(MainScreen&);
    void open();   // if no room is known, asks the server first, or tells the player that there is none
    void close();
    static int rows_that_fit(float room, float tallest_card);

private:
    MainScreen& _main;
    Weak<Popup> _window;
    bool _wanted = false;   // the window opens when the server's list arrives
};
