// Brings the server's lines to the chat. Drops the echo of the player's own lines, which the chat already shows, and
// gives watchers who speak a number in place of a seat.
#pragma once
#include "base/owner.h"
#include <map>
#include <string>

class MainScreen;

class LineIntake : public Owner {
public:
    explicit LineIntake(MainScreen&);
    // -100, -101 ...; a nick keeps its number until a thousand others have spoken
    int seat_of_watcher(const std::string& nick);
    std::string nick_of(int seat) const;   // raw nick of a seat, a watcher or the server (0); "P3" for an empty seat

private:
    void _on_watcher(const std::string& nick, const std::string& text, bool action);
    MainScreen& _main;
    struct Watcher {
        int seat;
        std::string nick;
    };
    std::map<std::string, Watcher> _watchers;   // by key
};
