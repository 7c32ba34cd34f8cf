// The servers that a start leads to at once, by a link such as zelvx://host:port/room, by --join=ADDRESS or --host;
// and the home server, where the player plays while none is connected.
#pragma once
#include "base/owner.h"
#include "platform/system/sockets.h"
#include <string>

class MainScreen;

class ServerLinks : public Owner {
public:
    explicit ServerLinks(MainScreen&);
    static bool plain_start();   // no link and no switch leads elsewhere: the program may greet the player
    void open_arguments();
    void open(const std::string& url);   // an invalid one does nothing
    // That of the browser's page, the last one if it was a native one, else the maker's, else the first that the public
    // feed names. No host: none is known.
    ServerAddress home_server(bool or_last = true) const;

private:
    void _host();
    void _open_address(const std::string&);   // "host", "host:port", "[::1]:30999"
    void _connect(
        const std::string& host, int port, const std::string& mode, const std::string& room = {}, bool watch = false);
    MainScreen& _main;
    ServerAddress _of_page;   // "?server=" of the browser's page
};
