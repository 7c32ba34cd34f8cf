// The history of a room: lines from before the player came. It is asked for on entering a room, and shown above the newer
// lines.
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
    // History lines can be added as they come, since the chat is empty. Else all is drawn anew at the end
    bool _in_order = true;
};
