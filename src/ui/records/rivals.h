// The people whom the player has met online, and how often who won. A win counts against everybody in the round, a loss
// only against the winner. Kept in the settings.
#pragma once
#include "base/signals.h"
#include <set>
#include <string>
#include <vector>

class Rivals : public Owner {
public:
    Rivals();
    static bool cpu_by_name(std::string_view nick);   // "RoboBot", "Mr-bot", "Bot7"; not "Robot"

    // Unix seconds
    struct Recent {
        std::string nick{}, room{};
        int64_t at = 0;
    };
    static std::vector<Recent> recent();   // newest first

private:
    void _begin(), _winner_known(int seat), _settle(bool we_won);

    struct Round {                        // set to {} once the round is settled, or doesn't count any more
        std::set<std::string> rivals{};   // their kept_key(); empty: no round is open
        int winner = 0;                   // seat; 0: not named yet
        bool lost = false;                // the winner's name has to come before this counts
    } _round;
};
