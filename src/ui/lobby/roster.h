// The list of players in the room.
#pragma once
#include "base/frame.h"
#include "platform/controls/control.h"

class MainScreen;

class Roster : public Owner {
public:
    explicit Roster(MainScreen&);
    void build(Control& holder);
    void refresh() { _soon.ask(); }                // once a frame at most

private:
    void _fill();
    MainScreen& _main;
    Soon _soon{this, [this] { _fill(); }};
};
