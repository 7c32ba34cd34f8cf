// Celebrates a new, higher rank, once, while the arcade shell is on the screen. Some servers announce it; else the rank
// is compared with the last one that was shown. A player's first rank is not celebrated.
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
    int64_t _rest_until_ms = 0;   // the ceremony covers all buttons, so a server may not ask for it without end
    Soon _soon{this, [this] { _check(); }};
};
