// An episode of the season: its key art, its missions with stars and medals, the difficulty, and its films.
#pragma once
#include "ui/kit/kit.h"

class Palisar;

class SeasonView : public Control {
public:
    explicit SeasonView(Palisar&);

private:
    void _add_art(Control& to, bool beside), _add_head(Control& to), _add_missions(Control& to, bool across),
        _add_difficulty(Control& to), _add_ways(Control& to);
    void _add_medals(Control& to), _turn(int by);
    Palisar& _p;
    const Map& _episode;
    const bool _open;   // the episode may be played
    int _next = 0;      // the first mission that isn't won yet
};
