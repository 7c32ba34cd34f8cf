// The parts of the LOBBY page below the list of people: queue, rules and buttons.
#pragma once
#include <string>

class Control;
class Shell;

struct RoomView {           // what the player has opened on the page; kept while other pages show
    bool chat = false;      // with one column: the chat shows, not the room
    bool winlist = false;   // the winlist shows in place of the chat
    bool rules = false;     // all rules show, not only the summary
    std::string topic{};    // the one that is shown in full; the next one isn't
};
void add_dock(Control& to, Shell&, RoomView&);    // the buttons; lobby_dock.cpp
void add_rules(Control& to, Shell&, RoomView&);   // lobby_rules.cpp
void add_queue(Control& to, Shell&);              // shows while the player waits for an opponent
