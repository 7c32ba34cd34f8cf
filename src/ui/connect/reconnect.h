// Brings a dropped line back: same server, nick, team and room, at most 6 tries with growing pauses.
// Only for drops that nobody asked for, once a seat was reached; a refusal ends the run with the server's reason.
// Meanwhile a card lies over everything; its button and Back give up. An end of the line that this class takes is
// reported by nobody else: Connection asks takes() first, since it hears of the end before this class does.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "net/net_state.h"

class MainScreen;
class Popup;

class Reconnect : public Owner {
public:
    static constexpr int MAX_TRIES = 6;
    explicit Reconnect(MainScreen&);

    bool active() const { return _active; }
    int attempt() const { return _attempt; }   // tries begun in this run
    bool takes(const std::string& reason) const;
    void user_cancel();
    Signal<> changed;   // a run began or ended, or the next try begins

private:
    struct Line {
        std::string host{}, mode{}, nick{}, team{}, room{};
        int port = 0;
        bool watching = false;
    };

    void _on_state(ConnState);
    void _on_logged_in();
    void _on_disconnected(const std::string& reason);
    void _begin();
    void _schedule_next();
    void _try_once();
    void _succeed();
    void _fail(const std::string& reason);
    void _stop();
    void _show(const std::string& message);

    MainScreen& _main;
    Line _line;   // to bring back
    bool _active = false, _seated = false;
    bool _worth_it = false;           // to bring back the line that ends now
    bool _dialling = false;           // the connection that begins now is ours
    bool _waits_for_replay = false;   // until the player has left it
    int _attempt = 0;
    std::string _message;
    Wait _next;
    Weak<Popup> _card;
};
