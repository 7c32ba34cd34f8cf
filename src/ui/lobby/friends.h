// Friends: who they are, who of them is online, the button that counts them and the drawer that lists them.
#pragma once
#include "base/signals.h"
#include "platform/controls/controls.h"
#include "ui/records/surroundings.h"

class MainScreen;

class Friends : public Owner {
public:
    explicit Friends(MainScreen&);
    bool has(const std::string& nick) const;
    void set(const std::string& nick, bool);       // says so in the chat
    void build_button(Control& to);                // invisible while there are no friends
    void open();
    Signal<> changed;

    using Online = Surroundings::Friend;
    std::vector<Online> online() const;            // as the public feed knows them, each once
    std::vector<Online> all() const;               // who is online first; the others without a host

private:
    void _show_count(Button&) const;
    MainScreen& _main;
};
