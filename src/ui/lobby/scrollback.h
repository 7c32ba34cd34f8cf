// What was said in a room before we came, as the server sends it: asked for at the door, shown above what is said
// since.
#pragma once
#include "base/owner.h"
#include <cstdint>
#include <string>

class MainScreen;

class Scrollback : public Owner {
public:
    explicit Scrollback(MainScreen&);

private:
    void _on_begin(), _on_end();
    void _on_msg(int id, int64_t time, const std::string& author, const std::string& text, int avatar);
    void _on_delete(int id, int slot, int hash);
    MainScreen& _main;
    bool _in_order = true;   // nothing stands there yet; else all is drawn anew at the end
};
