// On the touch bar: the special that will be fired next. The fuller the inventory, the more urgently it glows.
#pragma once
#include "ui/kit/scenes/moving.h"

class NextSpecialChip : public Moving {
public:
    enum class Urgency { calm, nearly_full, full };

    NextSpecialChip();
    static constexpr float WIDE = 2.96f;   // width, in heights; a narrower chip shows the sign alone
    static Urgency urgency();

protected:
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    void _on_inventory();
    void _draw_glow(Canvas&, Rect pill) const, _draw_glint(Canvas&, Rect pill) const,
        _draw_words(Canvas&, Rect pill) const;

    int _code;        // -1: none
    float _pop = 0;   // 1 when another special becomes the next, then falls to 0
    float _t = 0;     // seconds since it began to move
};
