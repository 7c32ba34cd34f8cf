// Where a start may lead at once: a link such as zelvx://host:port/room, --join=ADDRESS, --host, or the browser page's server.
#pragma once
#include "base/owner.h"
#include <string>

class MainScreen;

class ServerLinks : public Owner {
public:
    explicit ServerLinks(MainScreen&);
    void open_arguments();
    void open(const std::string& url);             // an invalid one does nothing

private:
    void _host();
    void _open_address(const std::string&);        // "host", "host:port", "[::1]:30999"
    void _connect(const std::string& host, int port, const std::string& mode);
    MainScreen& _main;
};
