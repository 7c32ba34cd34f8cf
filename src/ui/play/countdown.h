// "Game starting in 3 … GO!": what the server says before a round, as large signs over everything. Signs that come in a
// burst follow each other at a pace that can be read, and none shows once the round has begun.
#pragma once
#include "base/frame.h"
#include "platform/controls/control.h"
#include <deque>

class MainScreen;

class Countdown : public Owner {
public:
    static constexpr int GAP_MS = 420;
    explicit Countdown(MainScreen&);
    static std::string step_in(const std::string& line);   // "3", "GO!", or empty

private:
    void _hear(const std::string& line);
    void _show_next();
    void _show(const std::string& step);
    MainScreen& _main;
    std::deque<std::string> _steps;
    Wait _next;
    Weak<Control> _sign;
};
