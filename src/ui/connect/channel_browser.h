// All rooms of a server as cards with names and pictures.
#pragma once
#include "base/owner.h"

class MainScreen;

class ChannelBrowser : public Owner {
public:
    explicit ChannelBrowser(MainScreen&);
    void open();

private:
    MainScreen& _main;
};
