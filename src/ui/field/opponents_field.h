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
        float rest_cell = 0;   // in the field's final place; on the way there, pictures of that size are scaled
        Vec2 band{};           // width of a frame that goes round the field: beside and above it
        bool boss = false;     // the field is that of a raid's boss
        int well = 0;          // the backdrop that the player has picked
        std::string frame{};
        BlockLook look{};
        bool plain = false;   // no blocks of the theme's own
        bool operator==(const Content&) const = default;
    };
    void show(const Content&);
    bool animated() const;   // the backdrop moves: call redraw() now and then

    void set_hit(float part);        // of an attack that has just struck, 1 to 0
    void set_boss_lit(float part);   // after a blow against the boss, 1 to 0

protected:
    void draw(Canvas&) override;

private:
    void _draw_ground(Canvas&, Rect field) const, _draw_frame(Canvas&, Rect field) const, _draw_cells(Canvas&) const;
    float _radius() const;   // corner radius of the line around the cells
    void _draw_balls(Canvas&, const ReplayDeck::SeatBalls&) const, _draw_hit(Canvas&, Rect field) const;

    Content _content;
    float _hit = 0, _boss_lit = 0;
};
// Microseconds of a frame for all fields; how many are shown, how many drew anew
extern Counter opp_draw, opp_fields, opp_repainted;
