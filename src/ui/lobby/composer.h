// The line in which players write, and its help: commands, names, emoji and rooms are completed, sent lines come back.
// submit() is the way of everything that is typed: commands are carried out here, a private conversation on the screen takes
// its lines, and the rest goes to the room through ChatView::submit().
#pragma once
#include "platform/controls/control.h"
#include <memory>

class MainScreen;
class TextField;
class ClientCommands;

class Composer : public Owner {
public:
    explicit Composer(MainScreen&);
    ~Composer() override;
    const std::unique_ptr<ClientCommands> commands;

    void attach(TextField&);
    void submit(const std::string& typed);
    bool run_command(const std::string& line);     // false: it is for the server
    void history_push(const std::string&);
    TextField* field() const;                      // null: the lobby is being rebuilt

private:
    MainScreen& _main;
};
