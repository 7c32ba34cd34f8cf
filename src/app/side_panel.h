// Beside the own well: what comes next, what is held, the specials, the round in numbers, and who attacked whom.
#pragma once
#include "platform/control.h"
#include <deque>

class SidePanel : public Control {
public:
    SidePanel();

protected:
    float measure_width() const override { return 212; }
    void draw(Canvas&) override;

private:
    struct Attack { std::string text; Color color; };
    void _on_attack(int from, int to, int code);
    void _forget_attacks();
    float _draw_title(Canvas&, float y, std::string_view title, Color) const;   // gives the first line below
    float _draw_pieces(Canvas&, float y) const, _draw_hold(Canvas&, float y) const, _draw_inventory(Canvas&, float y) const;
    void _draw_numbers(Canvas&, float y) const, _draw_attacks(Canvas&, float top) const;

    std::deque<Attack> _attacks;                   // newest last
};
