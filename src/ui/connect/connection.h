// The player's line to a server as the screens see it: dialling, the login with its first messages, and what follows an end.
#pragma once
#include "base/signals.h"
#include <string>

class MainScreen;

class Connection : public Owner {
public:
    explicit Connection(MainScreen&);
    // Leaves the present server first. A nick that was never chosen is asked for.
    void connect(const std::string& host, int port, const std::string& mode);
    void leave();                                  // asked for: no reconnection, no message
    void join_after_login(const std::string& room, bool watch = false);

    bool user_disconnect = false;                  // the next end was asked for
    std::string status;                            // "Connecting…"
    Signal<> status_changed;
    static std::string build_tag(), bug_report_url();

private:
    void _set_status(std::string);
    MainScreen& _main;
    std::string _join_after_login;
    bool _watch_after_login = false;
};
