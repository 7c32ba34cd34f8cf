// The history of a room, which is its lines from before the player came. Asks the server for them when the player
// enters a room, and shows them above the newer lines.
#pragma once
#include "base/owner.h"
#include <cstdint>
#include <string>

class MainScreen;

class Scrollback : public Owner {
public:
    explicit Scrollback(MainScreen&);

private:
    void _on_begin();
    void _on_end();
    void _on_msg(int id, int64_t time, const std::string& author, const std::string& text, int avatar);
    void _on_delete(int id, int slot, int hash);
    MainScreen& _main;
    // True: the chat was empty, so lines of the history are added as they come. Else the chat is drawn anew at the end
    bool _in_order = true;
};
