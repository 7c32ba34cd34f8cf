// A carousel that shows items such as news or modes, one after the other. It stops while the pointer or the focus is on
// it.
#pragma once
#include "platform/controls/controls.h"

struct Turning {   // lasts as long as its page, while `face` goes and comes with the page's controls
    std::function<size_t()> count{};
    // Shows the item `at`. way: 1 if it comes after the last one, -1 if before
    std::function<void(int way)> show{};
    size_t at = 0;
    size_t meant() const;   // the item that a press is meant for; right after a turn this is still the item before
    Weak<Control> face{};   // the control that shows the item
    Signal<> turned{}, picked{};   // turned: another item is shown; picked: the player has chosen it

    void begin(Control& at_face);   // to be called for each new `face`
    bool go_on();                   // false: there is only one item, or the player points at it
    void pick(size_t to);

private:
    size_t _before = 0;
    int64_t _turned_ms = 0;   // when it turned by itself from `_before` to `at`; 0: the player has picked the item
};

class Dots : public Row {   // one dot for each item; a press shows that item
public:
    explicit Dots(Turning&);
};
