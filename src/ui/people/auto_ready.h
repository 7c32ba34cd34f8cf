// Marks the player ready before each round, in the room where the player has switched this on. Also takes the player
// from a result into the next game. Both end when the player leaves the room or the server, or starts a local game.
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

    static std::string rematch_room(const std::string& room);   // the lobby of a fight's own room: "Duel" for "Duel-12"
    void rematch(const std::string& room);                      // also joins the room if the player has left it

private:
    void _tick();
    void _round_over();
    void _drop();
    void _rematch_ready();
    MainScreen& _main;
    struct Auto {
        std::string room{};   // the room in which the player is marked ready, lower case; empty: none
        int64_t not_before_ms = 0;
        bool wait_for_shell = false;   // the pause begins when the player has closed the result
        bool readied = false;          // this class has marked the player ready since the last round
    } _auto;
    struct Rematch {
        std::string room{};   // the room to join for the next game, lower case; empty: none
        Wait arrived{};
    } _rematch;
};
