// The puzzle of the day, one of the solo modes. Everything random in a run comes from one generator with the day's
// seed, so every player in the world gets the same pieces.
#pragma once
#include "game/daily_puzzles.h"
#include <string>
#include <vector>

class GameRules;

struct DailyState {   // of one round
    DayRecord info;
    std::string type, name, desc;   // type empty: another mode is played
    int goal = 0, par = 0;
    bool done = false, met = false;   // the run is over; its goal was reached
    std::vector<int> seq;             // a fixed sequence; empty: the usual pieces
    size_t seq_i = 0;                 // the next of them
    int quads = 0;
    std::vector<int> clears;   // rows of each clear, at most 4
};

class DailyRun : public DailyState {
public:
    struct Stats {   // what a player may tell his friends
        std::string type;
        int par = 0, goal = 0, quads = 0, ms = 0, pieces = 0, moves = 0;
        std::vector<int> clears;
    };

    explicit DailyRun(GameRules& game) : _game(game) {}
    void forget() { static_cast<DailyState&>(*this) = {}; }
    bool on() const { return !type.empty(); }
    void begin();
    void rows_cleared(int count);
    void check_goal();   // ends the run when it is reached or out of reach
    void finish();       // the final score
    // The next piece of a fixed sequence; 0: it is over
    int deal() { return seq_i < seq.size() ? seq[seq_i++] : 0; }

    DayRecord puzzle() const;          // the one that is played, otherwise today's
    std::string progress() const;      // "Clear 20 — 4/20 lines"
    std::string pieces_left() const;   // of a fixed sequence: "I O T"
    Stats stats() const;

private:
    GameRules& _game;

    int _final_score() const;
};
