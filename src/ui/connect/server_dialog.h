// The connect dialog: which server, who plays, and the protocol. The address may name a port; without one it is the
// usual one of the protocol. It stays open until the login, and closing it gives up the attempt.
#pragma once
#include "ui/kit/popups.h"

class MainScreen;
struct ServerAddress;

class ServerDialog : public Owner {
public:
    static void open(MainScreen&);        // in place of one that is open
    ServerDialog(MainScreen&, Dialog&);   // lives as long as the dialog

    // port 0: not told
    struct Recent {
        std::string host, mode;
        int port = 0;
    };
    static Recent read_recent(std::string_view entry);   // as the settings keep it: "host:port|mode"

private:
    void _add_server(Control& to), _add_browsers(Control& to), _add_player(Control& to), _add_mode(Control& to),
        _add_buttons();
    void _open_recent(Button& opener);
    void _fill(const std::string& host, int port, const std::string& mode);
    void _connect(), _host(), _take_names();
    std::string _mode() const;
    int _usual_port() const;

    MainScreen& _main;
    Dialog& _dialog;
    TextField *_server, *_nick, *_team;
    Choice* _modes;
    Label* _status;
    int _port_before = 0;   // usual for the mode that was picked before
};
