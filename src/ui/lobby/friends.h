// The list of friends, the button that counts those online, and the drawer that lists them. FriendRows knows where they
// are.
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
    void set(const std::string& nick, bool);   // adds or removes a friend, and tells so in the chat
    void build_button(Control& to);            // invisible while there are no friends
    void open();
    void ask_feed();   // brings `presence` up to date
    Signal<> changed;

    Presence presence;   // the public feed
    struct Online {
        std::string nick{}, host{};
        int port = 0;
        std::string kind = "zelvarin", server{}, chan{};
        bool watching = false;
    };
    std::vector<Online> in_feed() const;   // the friends in `presence`, each once

private:
    void _show_count(Button&) const;
    MainScreen& _main;
    const std::unique_ptr<PresenceFeed> _feed;
};
