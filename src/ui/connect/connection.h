// The player's connection to a server as the screens see it: dialling, the login with its first messages, and the screen
// that follows when it ends. Every other class hears Net->disconnected and forgets its own part.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "net/net_state.h"
#include <string>

class MainScreen;
class Popup;

struct Goal {   // where a login leads; no room: the server decides
    std::string room{};
    bool watch = false;
};

class Connection : public Owner {
public:
    explicit Connection(MainScreen&);

    // Leaves the present server first, and asks for a nick that was never chosen. The goal counts for this attempt alone
    void connect(const std::string& host, int port, const std::string& mode, Goal = {});
    void head_for(Goal goal) { _goal = std::move(goal); }   // before each Net->connect_to_server() elsewhere
    void leave();                                           // without a reconnection or a message
    void ask_to_leave();                                    // the same; a host with guests is asked first
    bool under_way() const;                                 // dialling or logging in

    Weak<Popup> dialog;             // the connect dialog, which stays open when a login fails
    bool user_disconnect = false;   // the player wants the connection to end

    std::string status;   // "Connecting…"
    void set_status(std::string);
    Signal<> status_changed;
    static std::string build_tag();
    static std::string bug_report_url();

private:
    static constexpr int KIND_MS = 1000;   // after the login; the server has told by then whether it is a built-in host
    static constexpr int LOGIN_MS = 10000;   // a server that takes longer speaks another protocol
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
    Weak<Popup> _problem;      // what the player reads of the last attempt
    bool _answered = false;    // the server has accepted this connection
    bool _returns = false;     // after a lost line, the next login leads back into the room
    std::string _watch_room;   // the player wants to watch as soon as this room is entered
    Wait _enter, _tags, _login;
};
