// Sparks and small arcs that leap off the player's super meter while it is full. Some arcs reach the frame of the
// player's well, so this view lies over both.
#pragma once
#include "ui/kit/scenes/moving.h"

class BoardView;
class VersusHud;

class VersusOverflow : public Moving {
public:
    VersusOverflow(BoardView&, VersusHud&);

protected:
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    struct Arc {
        std::vector<Vec2> way;
        float lasts, width, t = 0;
    };
    struct Spark {
        Vec2 at, speed;
        float lasts, t = 0;
    };
    // light where an arc has met the frame
    struct Glow {
        Vec2 at;
        bool upright;
        float t = 0;
    };
    void _strike(Rect meter);
    Vec2 _land_on(Rect frame, Vec2& from, Rect meter);

    const BoardView& _own;
    const VersusHud& _hud;
    Rect _meter;   // empty while the meter isn't full
    float _next = 0, _t = 0;
    std::vector<Arc> _arcs;
    std::vector<Spark> _sparks;
    std::vector<Glow> _glows;
};
