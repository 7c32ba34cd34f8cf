// Links to a server from outside the game: zelvx://host:port/room. Read at the start and from the page's address.
#pragma once
#include "base/owner.h"
#include <string>

class MainScreen;

class ServerLinks : public Owner {
public:
    explicit ServerLinks(MainScreen&);
    void open_argument();                          // the link on the command line, if there is one
    void open(const std::string& url);             // an invalid one does nothing

private:
    MainScreen& _main;
};
