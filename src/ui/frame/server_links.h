// Connects to a server right at the program's start, for a link such as zelvx://host:port/room, for --join=ADDRESS or
// --host. Also knows the home server, which the game uses while no other one is connected.
#pragma once
#include "base/owner.h"
#include "platform/system/sockets.h"
#include <set>
#include <string>

class MainScreen;

class ServerLinks : public Owner {
public:
    explicit ServerLinks(MainScreen&);
    static bool plain_start();   // true: the program was started without link or switch, and may greet the player
    void open_arguments();
    void open(const std::string& url);   // ignores an invalid link
    // The server whose rooms are shown while the player is not connected. It is the first that exists of these: the
    // server that the browser's page names, the last native server on the internet that let the player in, the maker's
    // server, the first one of the public feed. An empty host: there is none.
    ServerAddress home_server(bool or_last = true) const;

private:
    void _host();
    void _open_address(const std::string&);   // "host", "host:port", "[::1]:30999"
    void _connect(
        const std::string& host, int port, const std::string& mode, const std::string& room = {}, bool watch = false);
    MainScreen& _main;
    ServerAddress _of_page;   // the server in the address of the browser's page, "?server="
    // Hosts that haven't answered since the last login; the maker's server is home instead
    std::set<std::string> _silent;
};
