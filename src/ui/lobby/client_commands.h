// Chat commands that the game itself carries out; run() has the list. All other commands go to the server.
#pragma once
#include "base/owner.h"
#include <string>

class MainScreen;

class ClientCommands : public Owner {
public:
    explicit ClientCommands(MainScreen&);
    bool run(const std::string& line);   // false: the line has no such command
    static bool main_lobby_known();      // true: the server has a main lobby
    void go_main_lobby();
    void print_rooms();
    void print_friends();
    void print_session();

private:
    void _mute(const std::string& command, const std::string& nick, bool on);
    void _befriend(const std::string& nick);
    void _answer(const std::string& text) const;
    MainScreen& _main;
    bool _rooms_print_pending = false;
};
