// The button that shows the key, or pad button, of an action. Press it, then press the new key. Held down, it puts back
// the default key.
#pragma once
#include "ui/kit/kit.h"

class MainScreen;

class KeyButton : public Button {
public:
    static constexpr int HOLD_MS = 800;
    KeyButton(MainScreen&, std::string action, bool pad = false);
    void press() override;
    static std::string label(std::string_view action);   // "Hold"
    // Other actions with the same key: "Rotate CW, Revenge"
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
