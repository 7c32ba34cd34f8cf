// One opponent's field: ground, frame and blocks. The control covers the cells, and the frame lies around it. The field is
// drawn anew only when its content has changed; until then the last drawing moves with the control.
#pragma once
#include "base/counters.h"
#include "game/replay.h"
#include "platform/controls/control.h"
#include "ui/field/cell_painter.h"

class OpponentField : public Control {
public:
    struct Content {   // all that decides how the field looks
        int slot = 0;
        Field field{}, garbage{};
        float cell = 0;
        // Cell size in the field's final place. While the field glides there, tiles of this size are scaled
        float rest_cell = 0;
        Vec2 band{};         // width of a frame that goes round the field: beside and above it
        bool boss = false;   // the field is that of a raid's boss
        int well = 0;        // number of the backdrop that the player has picked
        std::string frame{};
        BlockLook look{};
        bool plain = false;   // the theme's own blocks are not used
        bool operator==(const Content&) const = default;
    };
    void show(const Content&);
    bool animated() const;   // the backdrop moves: call redraw() now and then

    void set_hit(float part);        // light of an attack that has just struck, falls from 1 to 0
    void set_boss_lit(float part);   // light after a blow against the boss, falls from 1 to 0

protected:
    void draw(Canvas&) override;

private:
    void _draw_ground(Canvas&, Rect field) const, _draw_frame(Canvas&, Rect field) const, _draw_cells(Canvas&) const;
    float _radius() const;   // corner radius of the line around the cells
    void _draw_balls(Canvas&, const ReplayDeck::SeatBalls&) const, _draw_hit(Canvas&, Rect field) const;

    Content _content;
    float _hit = 0, _boss_lit = 0;
};
// For all fields in a frame: microseconds of drawing, how many are shown, how many were drawn anew
extern Counter opp_draw, opp_fields, opp_repainted;
