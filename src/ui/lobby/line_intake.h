// Brings the server's lines to the chat. It drops the echo of the player's own lines, which the chat has shown when they
// were sent, and gives each watcher who speaks a number in place of a seat.
#pragma once
#include "base/owner.h"
#include <map>
#include <string>

class MainScreen;

class LineIntake : public Owner {
public:
    explicit LineIntake(MainScreen&);
    // -100, -101 ...; the same for one nick until a thousand others have spoken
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
