// One of several large pictures is chosen by turning: game types and themes.
#pragma once
#include "base/owner.h"

class MainScreen;

class Carousel : public Owner {
public:
    explicit Carousel(MainScreen&);
    void open_game_types(), open_themes();

private:
    MainScreen& _main;
};
