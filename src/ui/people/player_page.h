// What servers know about anybody, put together from several answers as a plain record. An answer for somebody else than was asked
// about changes nothing.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"

class MainScreen;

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
