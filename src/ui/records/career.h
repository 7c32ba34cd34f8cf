// What servers know about the player, and the tables of the best. An answer for somebody else than was asked about changes nothing.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"

class MainScreen;


class Career : public Owner {                      // the own one; rating, ladders and achievements go into `Net`
public:
    explicit Career(MainScreen&);
    void request();
    void refresh();                                // replaces what is known already
    void nick_changed();
    const Map& record() const { return _record; }  // games, wins, lines and averages; empty until one has come
    const std::string& missing() const { return _missing; }   // "", "unreachable" or "unregistered"

private:
    void _on_profile(const Map&);
    MainScreen& _main;
    Map _record;
    std::string _missing;
    bool _force = false;
};

class LadderBoards : public Owner {                // tables of the best, by ladder
public:
    LadderBoards();
    void ask(const std::string& ladder);
    std::map<std::string, Map> boards;
    Signal<std::string> came;
};
