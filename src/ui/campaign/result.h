// How a mission ended, with its stars and the ways on; and the cards between two episodes.
#pragma once
#include "ui/kit/kit.h"

class Palisar;

class ResultView : public Control {
public:
    explicit ResultView(Palisar&);

private:
    void _add_stars(Control& to), _add_medal(Control& to), _add_ways(Control& to);
    Palisar& _p;
};

class CardView : public Control {   // goes on at any press
public:
    explicit CardView(Palisar&);

private:
    Palisar& _p;
};
