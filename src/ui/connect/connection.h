// Connects the player to servers: starts the connection, sends the first messages after the login, and chooses the
// screen to show when the connection ends. Other classes listen to Net->disconnected to reset their own state.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "net/net_state.h"
#include <string>

class MainScreen;
class Popup;

struct Goal {   // where the player wants to go after the login; no room: the server decides
    std::string room{};
    bool watch = false;
};

class Connection : public Owner {
public:
    explicit Connection(MainScreen&);

    // Leaves the present server first, and asks the player for a name if he has none. The goal is only for this attempt
    void connect(const std::string& host, int port, const std::string& mode, Goal = {});
    // To be called by other classes before Net->connect_to_server()
    void head_for(Goal goal) { _goal = std::move(goal); }
    void leave();             // disconnects without a message, and without connecting again
    void ask_to_leave();      // the same, but a player who hosts a game for others is asked first
    bool under_way() const;   // dialling or logging in

    Weak<Popup> dialog;             // the connect dialog, which stays open if a login fails
    bool user_disconnect = false;   // the player wants the connection to end

    std::string status;   // "Connecting…"
    void set_status(std::string);
    Signal<> status_changed;
    static std::string build_tag();
    static std::string bug_report_url();

private:
    static constexpr int KIND_MS = 1000;   // time after the login in which a server tells whether it is a built-in host
    // A server that takes longer to log the player in must use another protocol
    static constexpr int LOGIN_MS = 10000;
    void _dial(const std::string& host, int port, const std::string& mode, const Goal&);
    void _on_state(ConnState);
    void _on_logged_in(int slot);
    void _on_room(const std::string& name);
    void _on_failed(const std::string& reason);
    void _on_disconnected(const std::string& reason);
    void _tell_problem(Text heading, Text body);
    static void _introduce_program();

    MainScreen& _main;
    Goal _goal;
    Weak<Popup> _problem;      // the message about the last attempt
    bool _answered = false;    // the server has accepted this connection
    bool _returns = false;     // after a lost connection: the next login is the one into the old room
    std::string _watch_room;   // the room that the player wants to watch, once he has entered it
    Wait _enter, _tags, _login;
};
