// What a page shows one after the other: news, modes. It goes on by itself, but not while somebody looks at it.
#pragma once
#include "platform/controls/controls.h"

struct Turning {   // lasts as long as the page
    std::function<size_t()> count{};
    std::function<void(int way)> show{};   // the item `at`; way: 1 and -1 when it is a later or an earlier one
    size_t at = 0;
    Weak<Control> face{};          // what shows it now
    Signal<> turned{}, picked{};   // picked: by the player

    void begin(Control& at_face);   // on a new face
    bool go_on();                   // false: there is nothing else, or somebody looks at it
    void pick(size_t to);
};

class Dots : public Row {   // one an item, to go there at once
public:
    explicit Dots(Turning&);
};
