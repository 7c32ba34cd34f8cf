// What a finger does on its player's half: it drags the piece, drops it, and a tap turns it. One finger steers one
// piece: once that has landed, the finger does nothing until it is lifted. All ways are in the half's own direction.
#pragma once
#include "game/local_versus.h"
#include "platform/system/input.h"

class TwoPlayersFinger {
public:
    TwoPlayersFinger(LocalVersus& match, int player) : _match(match), _player(player) {}
    void handle(const Event&, float cell);   // press, move, release and cancel; cell: the side of one

private:
    void _drag(const Event&, float cell), _release(const Event&, float cell) const;
    void _follow_sideways(float x, float dx, float cell);

    LocalVersus& _match;
    int _player;
    struct Touch {
        int finger = NOBODY;
        Vec2 start{}, last{};   // start.x moves along when the piece can't
        int64_t start_ms = 0, last_ms = 0;
        int columns = 0;                     // that the piece was moved by
        float down = 0;                      // way that hasn't become a row yet
        bool moved = false, falls = false;   // no tap any more; so fast downwards that sideways no longer counts
    } _touch;
    static constexpr int NOBODY = -1;
};
