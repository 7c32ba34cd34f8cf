// Polls as the server sends them, and the command that starts a poll.
#pragma once
#include "base/value.h"

struct Poll {
    int id = 0;
    std::string by{}, question{};   // raw
    struct Option {
        std::string text{};
        int votes = 0;
    };
    std::vector<Option> options{};
    int total = 0;   // number of votes
    bool open = true;
    int mine = -1;   // the option that the player has voted for; -1: none

    static Poll read(const Map&);
    int percent(int option) const;
    // True for the best option of a closed poll; several options may share the first place
    bool won(int option) const;
};
// Empty: a question or an answer is missing
std::string poll_command(std::string question, const std::vector<std::string>& answers);
