// Touch assist, one way to play on a phone: up to three places where the falling piece could land, far enough apart for
// a finger. A tap drops the piece there. The places are found anew for each piece, and soon after the board changes.
#pragma once
#include "base/signals.h"
#include <cstdint>
#include <vector>

class GameRules;

struct AssistState {   // of one round
    struct Slot {
        int rot = 0, col = 0, row = 0;
    };
    std::vector<Slot> slots;

protected:
    bool _stale = false;   // the board has changed
    int64_t _stale_since_ms = 0;
    bool _dismissed = false;   // the player steers this piece by himself
};

class TouchAssist : public AssistState {
public:
    explicit TouchAssist(GameRules& game) : _game(game) {}
    void forget() { static_cast<AssistState&>(*this) = {}; }
    void piece_came();
    void piece_turned();   // by hand
    void board_changed();
    void step(int64_t now);

    void find_slots();
    void clear();
    void dismiss();   // until the next piece
    void drop_at(int slot);

    Signal<> changed;

private:
    GameRules& _game;

    void _add_slots();
};
