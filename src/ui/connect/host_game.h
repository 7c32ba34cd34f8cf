// Hosts a game for up to six players inside this program, with a dialog for its rules and addresses.
#pragma once
#include "base/signals.h"
#include "net/protocol_field.h"
#include <memory>
#include <string>

class MainScreen;
class NetServer;
class Control;

bool is_private(const std::string& address);   // an address of a local network

class HostGame : public Owner {
public:
    explicit HostGame(MainScreen&);
    ~HostGame() override;
    void open_dialog();
    // Port for the game that the dialog starts; 0: any free port, for tests
    int dialog_port = Protocol::PORT_ZELVARIN;
    // Starts the host and joins it. Returns an error to show to the player, or an empty text
    std::string start(int port);
    void stop();                    // also called when the player's own connection to the host ends
    void before_end(Action<> go);   // calls `go` at once, or after the player agrees to end the game for its guests
    bool running() const;
    int port() const;
    // The host's address on the local network; empty while no host runs
    const std::string& address() const { return _address; }

private:
    void _say(const std::string& line);
    void _add_addresses(Control& to);
    void _add_rules(Control& to);
    MainScreen& _main;
    std::unique_ptr<NetServer> _server;
    std::string _address;
};
