// A carousel: shows items one after the other, such as news or modes. Stops while the pointer or the focus is on it.
#pragma once
#include "platform/controls/controls.h"

struct Turning {   // a member of the page; `face` is made anew with the page's controls
    std::function<size_t()> count{};
    // Shows the item `at`. way: 1 for a later one than before, -1 for an earlier one
    std::function<void(int way)> show{};
    size_t at = 0;
    size_t meant() const;          // the item that a press now is for: just after a turn, the one that stood there
    Weak<Control> face{};          // the control that shows the item
    Signal<> turned{}, picked{};   // turned: by itself or by the player; picked: by the player

    void begin(Control& at_face);   // with a new control
    bool go_on();                   // false: there is one item only, or the player looks at it
    void pick(size_t to);

private:
    size_t _before = 0;
    int64_t _turned_ms = 0;   // by itself, from _before to `at`; 0: the player has picked
};

class Dots : public Row {   // one dot for each item; a press shows that item
public:
    explicit Dots(Turning&);
};
