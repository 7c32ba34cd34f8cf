// While nobody touches HOME, a band of light crosses all its cards every eleven seconds.
#pragma once
#include "ui/kit/scenes/card_shimmer.h"

class Card;
class Shell;

class IdleSweep : public Owner {
public:
    explicit IdleSweep(Shell&);
    void rejoin();   // to be called for new cards of HOME: a light that is on its way also crosses them

private:
    void _tick(), _sweep();
    std::vector<Card*> _cards() const;
    Shell& _shell;
    Vec2 _pointer;             // the pointer's last place
    int64_t _pointed_ms = 0;   // when the pointer moved last
    CardShimmer::Sweep _last{.start_ms = -100000};
};
