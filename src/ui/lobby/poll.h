// Polls as the server tells of them, and the command that starts one.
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
    int total = 0;   // votes
    bool open = true;
    int mine = -1;   // the option we voted for

    static Poll read(const Map&);
    int percent(int option) const;
    bool won(int option) const;   // a closed poll's first, or all that share the first place
};
// empty: not enough for a poll
std::string poll_command(std::string question, const std::vector<std::string>& answers);
