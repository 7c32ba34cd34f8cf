// Once the player leaves HOME alone for a while, a band of light crosses all of its cards in one stroke, now and then.
#pragma once
#include "ui/kit/scenes/card_shimmer.h"

class Card;
class Shell;

class IdleSweep : public Owner {
public:
    explicit IdleSweep(Shell&);
    void rejoin();   // the cards are new ones: the light goes on over them

private:
    void _tick(), _sweep();
    std::vector<Card*> _cards() const;
    Shell& _shell;
    Vec2 _pointer;             // where it was
    int64_t _pointed_ms = 0;   // when it moved last
    CardShimmer::Sweep _last{.start_ms = -100000};
};
