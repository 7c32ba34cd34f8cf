// Specials that act on us for a while: a shield, which the next attack uses up, a blackout and slow pieces.
#pragma once
#include "base/signals.h"
#include <cstdint>

class GameRules;

struct LastingState {   // of one round
protected:
    bool _shield = false;
    int64_t _shield_ends_ms = 0, _blackout_ends_ms = 0, _slow_ends_ms = 0;   // 0: over, or never begun
};

class Lasting : public LastingState {
public:
    explicit Lasting(GameRules& game) : _game(game) {}
    void forget() { static_cast<LastingState&>(*this) = {}; }
    void step(int64_t now);

    bool shield() const;
    bool blackout() const;
    bool slow() const;
    double shield_left() const;   // seconds
    double blackout_left() const;

    void raise_shield();
    void drop_shield();
    void darken(int ms);
    void slow_down();
    void end_shield_and_blackout();

    Signal<bool> shield_changed;
    Signal<int64_t> blackout_changed;   // its end, 0: over

private:
    GameRules& _game;
};
