// Both players' keys on one keyboard, and a pad for each. A single pad is the second player's; the first one then has
// the whole keyboard. Held keys repeat at the player's own pace, for both players at once.
#pragma once
#include "game/local_versus.h"
#include "platform/system/input.h"

class TwoPlayersKeys {
public:
    enum Deed { left, right, faster, turn, drop, hold, send, self, discard };
    static std::string sign(int player, Deed);   // on the key, or the pad's button

    explicit TwoPlayersKeys(LocalVersus& match) : _match(match) {}
    void handle(const Event&);
    void step(float seconds);
    void let_go() { _held[0] = _held[1] = {}; }

private:
    struct Held {
        bool left = false, right = false, faster = false;
        int side = 0;                     // the direction pressed last: -1 or 1; 0: none
        float side_s = 0, faster_s = 0;   // to the next step
    };
    void _press(int player, Deed), _release(int player, Deed);
    LocalVersus& _match;
    Held _held[2];
};
