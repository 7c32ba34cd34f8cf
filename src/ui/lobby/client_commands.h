// Commands that the game itself answers: /lobby, /rooms, /mute, /unmute, /muted, /clear, /friends, /friend, /session.
#pragma once
#include "base/owner.h"
#include <string>

class MainScreen;

class ClientCommands : public Owner {
public:
    explicit ClientCommands(MainScreen&);
    bool run(const std::string& line);             // false: it is for the server, or no command
    void go_main_lobby(), print_rooms(), print_friends(), print_session();

private:
    MainScreen& _main;
};
