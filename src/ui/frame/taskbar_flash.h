// Makes the window's entry in the taskbar flash while the player uses another window: when somebody speaks in the room,
// and when other code calls flash(), as for private messages.
#pragma once
#include "base/frame.h"

class MainScreen;

class TaskbarFlash : public Owner {
public:
    static constexpr int PULSES = 6, INTERVAL_MS = 700, COOLDOWN_MS = 6000;
    explicit TaskbarFlash(MainScreen&);
    void flash();   // does nothing while the window has the focus, or soon after the last flash

private:
    void _pulse();
    Wait _next;
    int _left = 0;
    int64_t _last_ms = -COOLDOWN_MS;
};
