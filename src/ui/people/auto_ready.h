// Marks the player ready by itself, round after round, in the room where that was switched on; and gets the player into
// the next game after a result. Both end with the room, the connection, and at a local start.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include <string>

class MainScreen;

class AutoReady : public Owner {
public:
    static constexpr int AUTO_READY_DELAY_MS = 4000;   // after a round
    explicit AutoReady(MainScreen&);
    void set_auto_ready(bool);
    bool on() const;   // in the present room
    Signal<> changed;

    static std::string rematch_room(const std::string& room);   // a fight's own room leads back to its lobby
    void rematch(const std::string& room);                      // joins it first when we are elsewhere

private:
    void _tick(), _round_over(), _drop();
    void _rematch_ready();
    MainScreen& _main;
    std::string _room;   // lower case; empty: off
    int64_t _not_before_ms = 0;
    bool _wait_for_shell = false;    // the pause begins when the result is gone
    bool _readied = false;           // by us, since the last round
    std::string _ready_after_join;   // a room, lower case
    Wait _arrived;
};
