// Commands that the game itself answers: /lobby, /rooms, /mute, /unmute, /muted, /clear, /friends, /friend, /session.
#pragma once
#include "base/owner.h"
#include <string>

class MainScreen;

class ClientCommands : public Owner {
public:
    explicit ClientCommands(MainScreen&);
    bool run(const std::string& line);   // false: it is for the server, or no command
    static bool main_lobby_known();      // this server has one
    void go_main_lobby(), print_rooms(), print_friends(), print_session();

private:
    void _mute(const std::string& command, const std::string& nick, bool on), _befriend(const std::string& nick);
    void _answer(const std::string& text) const;
    MainScreen& _main;
    bool _rooms_print_pending = false;
};
