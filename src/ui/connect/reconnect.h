// Connects again after a lost connection: same server, nick, team and room, at most 6 tries with growing pauses. A try
// whose connection is soon lost again counts as a failed one: some servers take a login and close.
// It does so only after a login, and never when the player left or the server refused. Meanwhile a card lies over
// everything; its button and Back give up. No other class tells the player of an end that this class takes: they ask
// takes() first, since they may hear of the end before this class does.
#pragma once
#include "base/format.h"
#include "base/frame.h"
#include "base/signals.h"
#include "net/net_state.h"

class MainScreen;
class Popup;

class Reconnect : public Owner {
public:
    static constexpr int MAX_TRIES = 6, LASTS_MS = 10'000;   // a connection that has lasted so long is back
    explicit Reconnect(MainScreen&);

    bool active() const { return _run.active; }
    bool waits() const { return _waits; }   // the tries begin when the player leaves what needs no connection
    static bool plays_without_line();       // lessons, other games alone, and replays go on when the connection is lost
    bool takes(const std::string& reason) const;
    void user_cancel();
    Signal<> changed;   // the tries began or ended, or the next one begins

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
    void _fail(const std::string& reason, const Text& title = "Couldn't reconnect");
    void _stop();
    void _show(const std::string& message);

    MainScreen& _main;
    Line _line;               // the connection that was lost
    bool _seated = false;     // the player has logged in
    bool _worth_it = false;   // the connection that ends now shall be made again
    bool _dialling = false;   // this class makes the connection that begins now
    bool _waits = false;
    struct {
        int tries = 0;   // that it took
        int64_t at_ms = 0;
    } _back;       // the connection that was made again
    struct Run {   // the tries after one lost connection
        bool active = false;
        int attempt = 0;
        std::string message{};
        Wait next{};
        Weak<Popup> card;
    } _run;
};
