// A band of light that sweeps over a card, again and again while the card is active. Several cards can also share one
// sweep, so that one light seems to cross the whole screen. Between sweeps it costs nothing.
#pragma once
#include "ui/kit/scenes/moving.h"

class CardShimmer : public Moving {
public:
    CardShimmer();
    Color col;   // colour, and highest opacity, of the light
    // The band's width in widths of the card, and its slant: shift to the right per unit of height
    float band = 0.26f, lean = 0.3f;
    // Seconds from one pass to the next; a pass takes 1 / speed seconds
    float period = 2.6f, speed = 1.55f;

    void set_active(bool);   // active: the card is hovered or focused

    struct Sweep {   // a light over several cards: a band that moves along u = x + y * lean, in units of the scene
        int64_t start_ms = -1;   // -1: none
        float from = 0, to = 0, seconds = 1, width = 160, lean = 0.9f;
        Color color = Color().alpha(0.18f);
    };
    void sweep_global(const Sweep&);   // takes part in a shared sweep, even in one that has already begun
    const Sweep& sweep() const { return _sweep; }

protected:
    void step(float seconds) override;
    void draw(Canvas&) override;

private:
    bool _passing() const;   // the card's own band is moving, or will soon move
    void _draw_own(Canvas&) const, _draw_shared(Canvas&) const;
    float _seconds = 1000;   // since the card became active
    bool _active = false;
    Sweep _sweep;
};

inline const Sides CARD_INNER{14, 10, 12, 12};   // between a card's edge and its words
CardShimmer& light_across(Control& card);        // the shimmer of this card, made at the first call
