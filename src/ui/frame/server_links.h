// The servers that a start leads to at once, by a link such as zelvx://host:port/room, by --join=ADDRESS or --host;
// and the home server, where the player plays while none is connected.
#pragma once
#include "base/owner.h"
#include "platform/system/sockets.h"
#include <set>
#include <string>

class MainScreen;

class ServerLinks : public Owner {
public:
    explicit ServerLinks(MainScreen&);
    static bool plain_start();   // no link and no switch leads elsewhere: the program may greet the player
    void open_arguments();
    void open(const std::string& url);   // an invalid one does nothing
    // The server whose rooms are shown while none is connected: the one that the browser's page names, else the last
    // native server on the internet that let the player in, else the maker's, else the first of the public feed.
    // No host: none is known.
    ServerAddress home_server(bool or_last = true) const;

private:
    void _host();
    void _open_address(const std::string&);   // "host", "host:port", "[::1]:30999"
    void _connect(
        const std::string& host, int port, const std::string& mode, const std::string& room = {}, bool watch = false);
    MainScreen& _main;
    ServerAddress _of_page;          // "?server=" of the browser's page
    std::set<std::string> _silent;   // hosts that didn't answer; the maker's server takes their place as home
};
