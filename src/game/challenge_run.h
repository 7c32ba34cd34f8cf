// A solo run that a friend may repeat: all that is random in it follows from one number. It may answer a friend's
// challenge, which the player then tries to beat.
#pragma once
#include "game/solo_challenge.h"
#include <string>

class GameRules;

struct ChallengeState {   // of one round
    int seed = 0;         // 0: the run can't be repeated
};

class ChallengeRun : public ChallengeState {
public:
    explicit ChallengeRun(GameRules& game) : _game(game) {}
    void forget() { static_cast<ChallengeState&>(*this) = {}; }

    void answer(Challenge to) { _answered = std::move(to); }   // in the rounds to come; empty: none
    const Challenge& answered() const { return _answered; }

    void begin();              // seeds the round
    bool turns_srs() const;    // which rotation system the run has
    bool ready() const;        // the run has a result that a friend can try to beat
    std::string map() const;   // name of the designed map that was played; empty: none

private:
    GameRules& _game;
    Challenge _answered;

    bool _answers() const;   // this run is of the challenged mode
};
