// Shows the key, or the pad's button, of an action and takes a new one: press it, then the key. Held down, a key goes
// back to its default.
#pragma once
#include "ui/kit/kit.h"

class MainScreen;

class KeyButton : public Button {
public:
    static constexpr int HOLD_MS = 800;
    KeyButton(MainScreen&, std::string action, bool pad = false);
    void press() override;
    static std::string label(std::string_view action);   // "Hold"
    // The others on its key: "Rotate CW, Revenge"; mostly empty
    static std::string clash(std::string_view action);
    static void reset_all(MainScreen&, bool pad);

private:
    void _show(), _reset();
    MainScreen& _main;
    std::string _action;
    bool _pad;
    Wait _hold;
    bool _was_reset = false, _waits = false;
};
