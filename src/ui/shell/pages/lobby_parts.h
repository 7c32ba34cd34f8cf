// The parts of the page LOBBY below the list of people: queue, rules and buttons.
#pragma once
#include <string>

class Control;
class Shell;

struct RoomView {           // which parts the player has opened; kept while other pages are open
    bool chat = false;      // in a single column: shows the chat, not the room
    bool winlist = false;   // shows the winlist in place of the chat
    bool rules = false;     // shows all rules, not only the summary
    std::string topic{};    // the topic that is shown in full; a new topic is shortened again
};
void add_dock(Control& to, Shell&, RoomView&);    // the buttons; lobby_dock.cpp
void add_rules(Control& to, Shell&, RoomView&);   // lobby_rules.cpp
void add_queue(Control& to, Shell&);              // visible while the player waits for an opponent
