// Input before and after the controls: keys that work whatever has the focus, capture of a new binding, and Back.
#pragma once
#include "platform/controls/control.h"

class MainScreen;

class InputRouter : public Owner {
public:
    explicit InputRouter(MainScreen&);

    // The next key, or pad input, becomes that of an action; Escape keeps the old one.
    void capture_key(const std::string& action, Action<> done);
    void capture_pad(const std::string& action, Action<> done);
    bool capturing() const;

    bool back();                                   // closes the top dialog or leaves the screen; false: nothing to go back from
    int64_t last_input_ms = 0;                     // key, button or touch

private:
    void _first_look(Event&), _fallback(Event&);
    MainScreen& _main;
};
