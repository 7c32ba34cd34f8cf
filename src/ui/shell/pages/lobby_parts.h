// What stands in the room's column of the LOBBY page, apart from its people.
#pragma once
#include <string>

class Control;
class Shell;

struct RoomView {           // what the player has opened; lasts as long as the page
    bool chat = false;      // where there is room for one column: not the room's
    bool winlist = false;   // in place of the chat
    bool rules = false;     // in full
    std::string topic{};    // the one that is shown in full; the next one isn't
};
void add_dock(Control& to, Shell&, RoomView&);    // what one can do; lobby_dock.cpp
void add_rules(Control& to, Shell&, RoomView&);   // lobby_rules.cpp
void add_queue(Control& to, Shell&);              // while somebody is looked for
