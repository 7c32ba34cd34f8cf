// One opponent's field: ground, frame and blocks. Its control covers the cells; the frame lies around it.
// It draws anew only when something that it shows has changed. In between its last drawing stays, wherever it moves.
#pragma once
#include "base/counters.h"
#include "game/replay.h"
#include "platform/controls/control.h"
#include "ui/field/cell_painter.h"

class OpponentField : public Control {
public:
    struct Content {   // all that its look follows from
        int slot = 0;
        Field field{}, garbage{};
        float cell = 0;
        float rest_cell = 0;   // in its final place: a field on its way there scales pictures of that size
        Vec2 band{};           // of a frame that goes round the field
        bool boss = false;     // of a raid
        int well = 0;          // the backdrop that the player has picked
        std::string frame{};
        BlockLook look{};
        bool plain = false;   // no blocks of the theme's own
        bool operator==(const Content&) const = default;
    };
    void show(const Content&);
    bool animated() const;   // the backdrop moves: it wants redraw() now and then

    void set_hit(float part);        // of an attack that has just struck, 1 to 0
    void set_boss_lit(float part);   // after a blow against the boss, 1 to 0

protected:
    void draw(Canvas&) override;

private:
    void _draw_ground(Canvas&, Rect field) const, _draw_frame(Canvas&, Rect field) const, _draw_cells(Canvas&) const;
    float _radius() const;   // of the line around it
    void _draw_balls(Canvas&, const ReplayDeck::SeatBalls&) const, _draw_hit(Canvas&, Rect field) const;

    Content _content;
    float _hit = 0, _boss_lit = 0;
};
// Microseconds of a frame for all fields; how many are shown, how many drew anew
extern Counter opp_draw, opp_fields, opp_repainted;
