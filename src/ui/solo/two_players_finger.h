// What a finger does on its player's half: it drags the piece, drops it, and a tap turns it. One finger steers one
// piece: once that has landed, the finger does nothing until it is lifted. Directions are the half's own, which may be
// upside down.
#pragma once
#include "game/local_versus.h"
#include "platform/system/input.h"

class TwoPlayersFinger {
public:
    TwoPlayersFinger(LocalVersus& match, int player) : _match(match), _player(player) {}
    void handle(const Event&, float cell);   // press, move, release and cancel; cell: a cell's side

private:
    void _drag(const Event&, float cell), _release(const Event&, float cell) const;
    void _follow_sideways(float x, float dx, float cell);

    LocalVersus& _match;
    int _player;
    struct Touch {
        int finger = NOBODY;
        Vec2 start{}, last{};   // start.x follows the finger while a wall holds the piece
        int64_t start_ms = 0, last_ms = 0;
        int columns = 0;                     // how far the piece was moved
        float down = 0;                      // distance that is less than a row yet
        bool moved = false, falls = false;   // more than a tap; so fast downwards that moves sideways no longer count
    } _touch;
    static constexpr int NOBODY = -1;
};
