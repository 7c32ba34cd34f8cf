// The player's own record of online play, kept in the settings: games, wins and rules by room, games and wins by
// fighter, and the run of wins. Solo games, watched ones and replays don't count.
#pragma once
#include "base/signals.h"
#include "base/value.h"

class RoomRecords : public Owner {
public:
    static constexpr size_t MOST_ROOMS = 300;   // the one played longest ago gives way
    RoomRecords();

    static std::string history_key(std::string_view room);   // "#Pugilox-3" and "pugilox" are one room
    Map merged() const;   // by that key: name, last, games, wins and the rules of the last game

    struct Mode {
        std::string key{}, label{};
        int games = 0, wins = 0;
    };
    static Mode mode_of(const std::string& room);   // without figures
    std::vector<Mode> mode_rows() const;            // most games first

private:
    void _start(), _end(bool we_won), _fight_over(int winner);
    std::string _game_key;   // of the round being played
};
