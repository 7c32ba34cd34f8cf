// The player's line to a server as the screens see it: dialling, the login with its first messages, and what follows an
// end. Each class forgets its own part of a connection when `Net` says that it ended; here is only where the player
// goes then.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "net/net_state.h"
#include <string>

class MainScreen;
class Popup;

// where a login leads; no room: where the server puts us
struct Goal {
    std::string room{};
    bool watch = false;
};

class Connection : public Owner {
public:
    explicit Connection(MainScreen&);

    // Leaves the present server first. A nick that was never chosen is asked for. The room belongs to this attempt
    // alone.
    void connect(const std::string& host, int port, const std::string& mode, Goal = {});
    void head_for(Goal goal) { _goal = std::move(goal); }   // who dials himself says where to, each time
    void leave();                                           // asked for: no reconnection, no message
    void ask_to_leave();                                    // the same, but a host with guests thinks twice
    bool under_way() const;                                 // no seat yet

    Weak<Popup> dialog;             // set by the connect dialog: a failed login keeps the player there
    bool user_disconnect = false;   // the next end was asked for

    std::string status;   // "Connecting…"
    void set_status(std::string);
    Signal<> status_changed;
    static std::string build_tag(), bug_report_url();

private:
    static constexpr int TAGS_MS = 1000;     // by then the server has said what it is
    static constexpr int LOGIN_MS = 10000;   // longer, and it speaks another protocol
    void _dial(const std::string& host, int port, const std::string& mode, const Goal&);
    void _on_state(ConnState);
    void _on_logged_in(int slot);
    void _on_room(const std::string& name);
    void _on_failed(const std::string& reason), _on_disconnected(const std::string& reason);
    static void _introduce_program();

    MainScreen& _main;
    Goal _goal;
    bool _answered = false;    // the server, in this connection
    bool _returns = false;     // into the room where a lost line was
    std::string _watch_room;   // as soon as we are there
    Wait _tags, _login;
};
