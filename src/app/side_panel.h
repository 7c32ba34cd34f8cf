// What comes next, what is held, the specials, and the round in numbers: one below the other, or side by side when the panel is low.
#pragma once
#include "platform/controls/control.h"

class SidePanel : public Control {
public:
    static constexpr float WIDTH = 212, HEIGHT = 524;
    static constexpr float LOW_WIDTH = 620, LOW_HEIGHT = 164;

    SidePanel();

protected:
    void draw(Canvas&) override;

private:
    static constexpr float GAP = 16;               // between two parts
    void _draw_next(Canvas&, Rect) const, _draw_hold(Canvas&, Rect) const, _draw_inventory(Canvas&, Rect) const, _draw_numbers(Canvas&, Rect) const;
};

float draw_panel_title(Canvas&, Rect place, std::string_view title, Color);   // gives where the first line below begins
