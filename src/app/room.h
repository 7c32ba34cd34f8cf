// The room on the network that a round is played in: held by this program, or another player's. It says what is going on
// there, and its host begins a round whenever a second player is there.
#pragma once
#include "net/net.h"
#include "net/net_server.h"

struct RoomAddress {                               // "name", "name:port", "fd00::5" or "[fd00::5]:port"
    RoomAddress(std::string_view text, int usual_port);
    std::string host;
    int port;
};

class Room : public Owner {
public:
    static constexpr int PAUSE_MS = 6000;          // between two rounds

    Room(bool host, const std::string& address, int port);   // address: a host's, "" for our own

    struct News { std::string title, line; };      // both empty while a round runs
    News news() const;
    Signal<> changed;

    int port() const { return _port; }             // where others join
    bool lost() const { return !_problem.title.empty(); }
    void try_again();

private:
    void _open();
    void _on_lost(const std::string& reason);
    void _go_on();                                 // begins a round if there are players

    bool _host;
    std::string _address = "127.0.0.1";
    int _port;
    std::unique_ptr<NetServer> _server;
    News _problem;
    bool _was_in = false;                          // since the last try
    Wait _next_round;
};
