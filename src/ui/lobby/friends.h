// The list of friends, a button with the number of friends online, and a drawer with all of them. FriendRows knows
// where friends are.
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
    void set(const std::string& nick, bool);   // adds or removes a friend, with a line in the chat
    void build_button(Control& to);            // invisible while there are no friends
    void open();
    void ask_feed();   // updates `presence`
    Signal<> changed;

    Presence presence;   // the public feed
    struct Online {
        std::string nick{}, host{};
        int port = 0;
        std::string kind = "zelvarin", server{}, chan{};
        bool watching = false;
    };
    std::vector<Online> in_feed() const;   // all friends in `presence`, each only once

private:
    void _show_count(Button&) const;
    MainScreen& _main;
    const std::unique_ptr<PresenceFeed> _feed;
};
