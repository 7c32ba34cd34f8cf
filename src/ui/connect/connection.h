// The player's line to a server as the screens see it: dialling, the login with its first messages, and what follows an end.
// Each class forgets its own part of a connection when `Net` says that it ended; here is only where the player goes then.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "net/net_state.h"
#include <string>

class MainScreen;
class Popup;

class Connection : public Owner {
public:
    explicit Connection(MainScreen&);

    // Leaves the present server first. A nick that was never chosen is asked for.
    void connect(const std::string& host, int port, const std::string& mode);
    void leave();                                  // asked for: no reconnection, no message
    void join_after_login(const std::string& room, bool watch = false);

    Weak<Popup> dialog;                            // set by the connect dialog: a failed login keeps the player there
    bool user_disconnect = false;                  // the next end was asked for

    std::string status;                            // "Connecting…"
    void set_status(std::string);
    Signal<> status_changed;
    static std::string build_tag(), bug_report_url();

private:
    static constexpr int TAGS_MS = 1000;           // by then the server has said what it is
    void _dial(const std::string& host, int port, const std::string& mode);
    void _on_state(ConnState);
    void _on_logged_in(int slot);
    void _on_room(const std::string& name);
    void _on_failed(const std::string& reason), _on_disconnected(const std::string& reason);
    static void _introduce_program();

    MainScreen& _main;
    std::string _join_after_login, _watch_room;    // watch: as soon as we are there
    bool _watch_after_login = false;
    Wait _tags;
};
