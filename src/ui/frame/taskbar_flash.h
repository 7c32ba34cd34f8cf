// The window's entry in the taskbar flashes while the player looks elsewhere: when somebody speaks in the room, and
// when others ask for it, as private messages and the players' list do.
#pragma once
#include "base/frame.h"

class MainScreen;

class TaskbarFlash : public Owner {
public:
    static constexpr int PULSES = 6, INTERVAL_MS = 700, COOLDOWN_MS = 6000;
    explicit TaskbarFlash(MainScreen&);
    void flash();   // nothing while the window has the focus, or soon after the last time

private:
    void _pulse();
    Wait _next;
    int _left = 0;
    int64_t _last_ms = -COOLDOWN_MS;
};
