// Friends: who they are, the button that counts those online, and the drawer that lists them. Where they are knows
// FriendRows.
#pragma once
#include "base/signals.h"
#include "platform/controls/controls.h"
#include "ui/people/presence.h"
#include <memory>

class MainScreen;
class PresenceFeed;

class Friends : public Owner {
public:
    explicit Friends(MainScreen&);
    ~Friends() override;
    bool has(const std::string& nick) const;
    void set(const std::string& nick, bool);   // says so in the chat
    void build_button(Control& to);            // invisible while there are no friends
    void open();
    void ask_feed();   // where everybody is, now: `presence`
    Signal<> changed;

    Presence presence;   // the public feed
    struct Online {
        std::string nick{}, host{};
        int port = 0;
        std::string kind = "zelvarin", server{}, chan{};
        bool watching = false;
    };
    std::vector<Online> in_feed() const;   // friends that it knows, each once

private:
    void _show_count(Button&) const;
    MainScreen& _main;
    const std::unique_ptr<PresenceFeed> _feed;
};
