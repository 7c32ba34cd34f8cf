// What modes with rules of their own plug into a round. Each may end the game inside any of its calls.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

class BlockBot;
class GameRules;

class StoryTrial {   // one zodiac trial
public:
    virtual ~StoryTrial() = default;
    virtual void begin(GameRules&) = 0;   // clocks, level rules, fall speed, start rows
    virtual void tick(GameRules&, int64_t now) = 0;
    virtual void on_clear(GameRules&, int count, const std::vector<int>& rows) = 0;
    virtual int current_god_idx() const = 0;
};

class MissionRunner {   // one mission of the campaign
public:
    virtual ~MissionRunner() = default;
    virtual void begin(GameRules&) = 0;
    virtual void tick(GameRules&, int64_t now) = 0;
    virtual void on_clear(GameRules&, int count, const std::vector<int>& rows) = 0;
    virtual bool swap_front(int dir) = 0;                 // false during its cool-down
    virtual bool on_topout(GameRules&) = 0;               // true: the next squad member takes point
    virtual bool on_bot_out(GameRules&, BlockBot*) = 0;   // true: the villain enters its next phase

    int rows_in = 0;       // garbage rows that reached the player
    int64_t last_ms = 0;   // of the last tick
    bool done = false;
};

class TrainingReferee {   // stands in for the versus server, offline
public:
    virtual ~TrainingReferee() = default;
    virtual void player_sent(int rows) = 0;
    virtual void tick_bot(BlockBot&, double seconds) = 0;
    virtual void bot_topped(BlockBot&) = 0;
};
