// What is said in the room, on its way to the chat: drops the echo of the player's own lines, which the chat shows as
// they are sent, and gives everybody who speaks without a seat a number of his own.
#pragma once
#include "base/owner.h"
#include <map>
#include <string>

class MainScreen;

class LineIntake : public Owner {
public:
    explicit LineIntake(MainScreen&);
    // -100, -101 ...; the same for one nick as long as the program runs
    int seat_of_watcher(const std::string& nick);
    std::string nick_of(int seat) const;   // raw: of seats, watchers and the server (0); "P3" for an empty seat

private:
    void _on_watcher(const std::string& nick, const std::string& text, bool action);
    MainScreen& _main;
    struct Watcher {
        int seat;
        std::string nick;
    };
    std::map<std::string, Watcher> _watchers;   // by key
};
