// Celebrates a risen rank, once, where the arcade shell shows: when the server announces it, or, for servers that
// don't, when the rank is a higher one than was shown last. The first rank ever is no rise.
#pragma once
#include "base/frame.h"
#include "base/signals.h"

class MainScreen;
class Control;

class RankUp : public Owner {
public:
    explicit RankUp(MainScreen&);

private:
    void _check();
    MainScreen& _main;
    Weak<Control> _ceremony;
    Soon _soon{this, [this] { _check(); }};
};
