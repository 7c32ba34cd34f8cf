// What servers know about a player: the own record, and the page about anybody, each put together from several answers.
// Pages are plain records, as the shell shows them. An answer for somebody else than was asked about changes nothing.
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

class PlayerPage : public Owner {
public:
    explicit PlayerPage(MainScreen&);
    void open(const std::string& nick);
    void close() { _nick.clear(); }
    void reseed();                                 // friends, mutes or the room have changed
    const Map& page() const { return _page; }
    Signal<> changed;
    Map seed(const std::string& nick) const;       // what the room's seats tell

private:
    void _on_whois(const Map&), _on_profile(const std::string& nick, const Map&);
    bool _asked_about(const std::string& nick) const;
    void _show(Map);
    MainScreen& _main;
    std::string _nick;                             // plain; empty: no page is open
    Map _page;
    Wait _no_answer;
};

class LadderBoards : public Owner {                // tables of the best, by ladder
public:
    LadderBoards();
    void ask(const std::string& ladder);
    std::map<std::string, Map> boards;
    Signal<std::string> came;
};
