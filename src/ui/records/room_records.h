// The player's own record of online play, kept in the settings: games, wins and rules by room, games and wins by
// fighter, and the run of wins. Solo games, watched ones and replays don't count.
#pragma once
#include "base/signals.h"
#include "base/value.h"

class MainScreen;

class RoomRecords : public Owner {
public:
    static constexpr size_t MOST_ROOMS = 300;   // beyond that, the least played room is forgotten
    explicit RoomRecords(MainScreen&);

    static std::string history_key(std::string_view room);   // "#Pugilox-3" and "pugilox" are one room
    Map merged() const;   // by history_key(): name, last day, games, wins and the rules of the last game

    struct Mode {
        std::string key{}, label{};
        int games = 0, wins = 0;
    };
    static Mode mode_of(const std::string& room);   // the mode of that room; games and wins stay 0
    std::vector<Mode> mode_rows() const;            // most games first

private:
    MainScreen& _main;
    void _start(), _end(bool we_won), _fight_over(int winner);
    std::string _game_key;   // history_key() of the room whose round is being played; empty: none
};
