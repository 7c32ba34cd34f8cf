// The connect dialog with address, protocol, nick and team. An address without a port gets the protocol's usual port.
// The dialog stays open until the login; closing it ends the attempt.
#pragma once
#include "ui/kit/popups.h"

class MainScreen;
struct ServerAddress;

class ServerDialog : public Owner {
public:
    static void open(MainScreen&);        // replaces a connect dialog that is open
    ServerDialog(MainScreen&, Dialog&);   // lives as long as the dialog

    // A server from the settings; port 0: none was saved
    struct Recent {
        std::string host, mode;
        int port = 0;
    };
    static Recent read_recent(std::string_view entry);   // reads "host:port|mode"

private:
    void _add_server(Control& to);
    void _add_browsers(Control& to);
    void _add_player(Control& to);
    void _add_mode(Control& to);
    void _add_buttons();
    void _open_recent(Button& opener);
    void _fill(const std::string& host, int port, const std::string& mode);
    void _connect();
    void _host();
    void _take_names();
    std::string _mode() const;
    int _usual_port() const;

    MainScreen& _main;
    Dialog& _dialog;
    TextField *_server, *_nick, *_team;
    Choice* _modes;
    Label* _status;
    int _port_before = 0;   // usual port of the mode that was chosen before
};
