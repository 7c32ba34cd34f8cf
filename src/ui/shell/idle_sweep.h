// While the player leaves HOME alone, a band of light crosses all its cards every eleven seconds.
#pragma once
#include "ui/kit/scenes/card_shimmer.h"

class Card;
class Shell;

class IdleSweep : public Owner {
public:
    explicit IdleSweep(Shell&);
    void rejoin();   // after HOME's cards were made anew: a running light goes on over them

private:
    void _tick(), _sweep();
    std::vector<Card*> _cards() const;
    Shell& _shell;
    Vec2 _pointer;             // its last place
    int64_t _pointed_ms = 0;   // time of its last move
    CardShimmer::Sweep _last{.start_ms = -100000};
};
