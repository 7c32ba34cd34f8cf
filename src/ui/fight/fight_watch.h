// Looks for faults that a player would see in a fight: a fighter frozen in a motion, a stance that should have ended, a
// frame that took too long. A frozen fighter idles again. Each fault adds one line to a small log, with the last event
// before the fault.
#pragma once
#include "ui/fight/fighter_view.h"

class FightWatch : public Owner {
public:
    static constexpr const char* LOG = "pugilox_anim.log";
    static constexpr int64_t LOG_CAP = 64 * 1024;

    void note(std::string event);   // an event, such as "taunt 2 1800ms"; the next line of the log names the last one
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
        float still = 0, held = 0;   // seconds on this cell, and in a stance that should have ended
        bool told = false;           // that stance has been reported
    };
    void _look_at(FighterView&, bool right, Moment);

    Seen _seen[2];
    bool _stop_told = false;   // a blow that holds both fighters for too long has been reported
    std::string _event;
    int64_t _event_ms = 0;
};
