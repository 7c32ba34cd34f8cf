// Whom our specials are aimed at: the target that the player steps to, the number by which a key reaches a seat, and who
// attacked us last, for a quick revenge.
#pragma once
#include "base/signals.h"
#include <cstdint>
#include <map>
#include <vector>

class GameRules;

struct TargetState {    // of one round
    int chosen = 0;     // seat, 0: none
    int attacker = 0;   // seat of the last attacker, for a few seconds; 0: none

protected:
    int64_t _chosen_ms = 0, _revenge_ends_ms = 0;
    std::map<int, int> _numbers, _seats;   // seat -> number shown, and back
};

class Targets : public TargetState {
public:
    explicit Targets(GameRules& game) : _game(game) {}
    void forget() { static_cast<TargetState&>(*this) = {}; }
    void step(int64_t now);
    void clear();   // tells that nobody is chosen any more

    std::vector<int> all() const;   // ourselves first
    void cycle(int dir);
    void ensure();                  // chooses a target, if there is one and none is chosen
    int seat_for_key(int number);   // -1: none
    int number_of(int seat);

    void attacked_by(int seat);
    void forgive();   // no revenge any more

    Signal<int> changed, revenge_changed;   // seat, 0: none

private:
    GameRules& _game;

    void _choose(int seat);
    void _number_all();
    void _number(int seat);
};
