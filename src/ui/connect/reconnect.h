// Connects again after a lost connection: to the same server and room, with the same nick and team. There are at most 6
// tries, with growing pauses. A try also counts as failed if its connection is soon lost again, since some servers
// accept a login and then close. There is no try before the first login, after the player has left, or after a refusal.
// Meanwhile a card covers the screen; its button and Back give up. Before other classes tell the player of a lost
// connection, they ask takes(): true means that this class handles it.
#pragma once
#include "base/format.h"
#include "base/frame.h"
#include "base/signals.h"
#include "net/net_state.h"

class MainScreen;
class Popup;

class Reconnect : public Owner {
public:
    static constexpr int MAX_TRIES = 6, LASTS_MS = 10'000;   // a new connection counts as back after this time
    explicit Reconnect(MainScreen&);

    bool active() const { return _run.active; }
    // The tries begin when the player has finished a game that needs no connection
    bool waits() const { return _waits; }
    // True in lessons, in other solo games and in replays, which go on after a lost connection
    static bool plays_without_line();
    bool takes(const std::string& reason) const;
    void user_cancel();
    Signal<> changed;   // the tries have begun or ended, or another try begins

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
    bool _worth_it = false;   // the connection that ends now is to be restored
    bool _dialling = false;   // the connection that begins now is a try of this class
    bool _waits = false;
    struct {
        int tries = 0;   // how many tries were needed
        int64_t at_ms = 0;
    } _back;       // the last connection that a try has restored
    struct Run {   // the tries after one lost connection
        bool active = false;
        int attempt = 0;
        std::string message{};
        Wait next{};
        Weak<Popup> card;
    } _run;
};
