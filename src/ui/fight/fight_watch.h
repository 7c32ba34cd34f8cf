// Watches the fighters of a stage for faults that a player would see: a frozen motion, or a stance that should be over.
// A frozen fighter idles again. Each fault is one line of a small log, with the last event before it.
#pragma once
#include "ui/fight/fighter_view.h"

class FightWatch : public Owner {
public:
    static constexpr const char* LOG = "pugilox_anim.log";
    static constexpr int64_t LOG_CAP = 64 * 1024;

    void note(std::string event);   // "taunt 2 1800ms"; only the last one counts
    void report(const std::string& fault);
    // seconds: of the frame; pace: of the fighters' time; stopped: seconds for which a blow still holds them; plays:
    // pieces fall
    struct Moment {
        float seconds, pace, stopped;
        bool plays;
    };
    void look(FighterView& left, FighterView& right, Moment);

private:
    struct Seen {
        size_t cell = 0;
        float still = 0, held = 0;   // seconds: on this cell, and in a stance that should be over
        bool told = false;           // of the stance
    };
    void _look_at(FighterView&, bool right, Moment);

    Seen _seen[2];
    bool _stop_told = false;
    std::string _event;
    int64_t _event_ms = 0;
};
