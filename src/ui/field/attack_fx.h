// The arcs that fly from well to well when a player attacks. This control covers the game panel and lets the pointer
// through. Arcs are drawn in the order of their launch.
#pragma once
#include "platform/controls/control.h"

class AttackFx : public Control {
public:
    static constexpr float DUR = 0.55f, BURST = 0.28f;   // seconds of the flight, and of the impact after it

    AttackFx();
    // from, to: points on the screen. style: one of the cosmetic arcs, or anything else for the default. count: rows of
    // garbage, 0 for a special. identify: the arc shows the colour of the player who attacks.
    void launch(Vec2 from, Vec2 to, Color, std::string_view style = "default", int count = 1, bool identify = false);
    int running() const { return int(_arcs.size()); }

protected:
    void draw(Canvas&) override;

private:
    struct Arc {
        Vec2 a, b, c;   // start, end and control point of the curve
        Color color;
        std::string style;
        int count;
        bool id;
        float t = 0;
    };
    friend struct ArcPainter;
    void _step(float seconds);

    std::vector<Arc> _arcs;
    Wait _frames;   // runs while there are arcs
};
