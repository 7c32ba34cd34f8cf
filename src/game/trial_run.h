// A zodiac trial, one of the solo modes: which god is played, and what screens hear of him.
#pragma once
#include "base/signals.h"
#include "game/round_rules.h"
#include <functional>
#include <memory>

struct TrialState {   // of one round
    std::shared_ptr<StoryTrial> god;
};

class TrialRun : public TrialState {
public:
    explicit TrialRun(GameRules&);
    void forget() { static_cast<TrialState&>(*this) = {}; }

    std::function<std::shared_ptr<StoryTrial>(int stage)> make;

    void start(int stage);                 // a round of that trial
    int stage() const { return _stage; }   // of the last one that was started
    void begin();
    void step(int64_t now);
    void rows_cleared(int count, const std::vector<int>& rows);

    Signal<> angry;
    Signal<int, int> column_marked;   // column, ms until it is struck
    Signal<int> god_changed;          // in the pantheon
    Signal<float> progressed;         // 0 to 1; -1: the trial has no goal

private:
    GameRules& _game;
    int _stage = 0;
};
