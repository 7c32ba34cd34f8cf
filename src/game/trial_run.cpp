#include "game/trial_run.h"
#include "game/game.h"
#include "game/zodiac_trial.h"

TrialRun::TrialRun(GameRules& game)
    : make([](int number) { return std::make_shared<ZodiacTrial>(number); }), _game(game) {}

void TrialRun::start(int stage) {
    _stage = stage;
    _game.start_local_game({.mode = "zodiac"});
}

// Each call keeps a pointer of its own: the trial may end the round meanwhile, and `god` is gone then.

void TrialRun::begin() {
    god = make(_stage);
    if (const auto trial = god) trial->begin(_game);
}
void TrialRun::step(int64_t now) {
    if (const auto trial = god) trial->tick(_game, now);
}
void TrialRun::rows_cleared(int count, const std::vector<int>& rows) {
    if (const auto trial = god) trial->on_clear(_game, count, rows);
}
