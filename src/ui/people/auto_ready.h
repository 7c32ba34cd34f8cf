// Marks the player ready before each round, in the room where the player switched that on. Also takes the player from a
// result into the next game. Both end with the room, with the connection, and when a local game starts.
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

    static std::string rematch_room(const std::string& room);   // for a fight's own room "Duel-12": its lobby "Duel"
    void rematch(const std::string& room);                      // joins the room first, if the player has left it

private:
    void _tick();
    void _round_over();
    void _drop();
    void _rematch_ready();
    MainScreen& _main;
    struct Auto {
        std::string room{};   // where the player is marked ready, lower case; empty: nowhere
        int64_t not_before_ms = 0;
        bool wait_for_shell = false;   // the pause begins when the result is gone
        bool readied = false;          // by this class, since the last round
    } _auto;
    struct Rematch {
        std::string room{};   // joined for the next game, lower case; empty: none
        Wait arrived{};
    } _rematch;
};
