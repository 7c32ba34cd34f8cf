// A band of light that sweeps over a card, again and again while the card is active. Several cards can also share one
// sweep: then one light seems to cross the whole screen. It costs nothing while no light is on its way.
#pragma once
#include "ui/kit/scenes/moving.h"

class CardShimmer : public Moving {
public:
    CardShimmer();
    Color col;                            // with the light's highest opacity
    float band = 0.26f, lean = 0.3f;      // width in widths of the card; shift to the right per unit of height
    float period = 2.6f, speed = 1.55f;   // seconds from one pass to the next; passes a second

    void set_active(bool);   // hovered or focused

    struct Sweep {               // along u = x + y * lean, in units of the scene
        int64_t start_ms = -1;   // -1: none
        float from = 0, to = 0, seconds = 1, width = 160, lean = 0.9f;
        Color color = Color().alpha(0.18f);
    };
    void sweep_global(const Sweep&);   // cards made while one runs may join it
    const Sweep& sweep() const { return _sweep; }

protected:
    void step(float seconds) override;
    void draw(Canvas&) override;

private:
    bool _passing() const;   // the card's own band is on its way, or will be
    void _draw_own(Canvas&) const, _draw_shared(Canvas&) const;
    float _seconds = 1000;   // since it became active
    bool _active = false;
    Sweep _sweep;
};

inline const Sides CARD_INNER{14, 10, 12, 12};   // between a card's edge and its words
CardShimmer& light_across(Control& card);        // that card's own, made when it is first asked for
