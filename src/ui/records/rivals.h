// Whom the player has met online, and who beats whom: a win counts against everybody of the round, a loss only against
// its winner. Kept in the settings.
#pragma once
#include "base/signals.h"
#include <map>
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
    void _begin(), _winner_known(int seat), _settle(bool we_won), _drop();
    std::map<std::string, std::string> _round;   // key -> nick: who counts; empty: no round is open
    int _winner = 0;
    bool _lost = false;   // waits for the winner's name
};
