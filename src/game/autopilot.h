// Plays the board by itself, with the same operations as a person: for the demonstration that never ends, for clients
// that test a server, and for a T-spin that is shown again and again.
#pragma once
#include "base/frame.h"
#include "game/block_bot.h"
#include <cstdint>
#include <memory>

class GameRules;

struct AutopilotState {   // of one round
protected:
    int _steered_piece = -1;   // the piece that was steered last, by its number
    int _planned_piece = -1;   // the piece that _plan is for
    int64_t _next_log_ms = 0;
};

class Autopilot : public Owner, public AutopilotState {
public:
    explicit Autopilot(GameRules& game) : _game(game) {}
    void forget();

    enum Way {         // in which a test client plays
        places,        // each piece where it fits best
        lets_fall,     // only moves pieces sideways, and loses its balls
        chases_balls   // keeps its piece under the ball
    };

    bool demo = false;   // the demonstration runs; no record counts it
    bool on = false;     // it plays for a test client

    void start_demo(int num_bots = 5);
    void take_over(Way = places);   // in this round and all later ones
    void start_tspin();

    void step(int64_t now);
    void log_balls(int64_t now);
    bool takes_topout();   // true: the demonstration begins anew instead of a death

private:
    GameRules& _game;
    Way _way = places;
    std::unique_ptr<BlockBot> _search;   // finds the places for our pieces
    BlockBot::Placement _plan;
    int64_t _next_ms = 0;
    Wait _restart, _tspin_step;

    void _prepare();
    void _begin_again();
    void _place_piece(), _only_steer(), _chase_ball();
    void _fire_at_random();
    void _show_tspin(int step);
};
