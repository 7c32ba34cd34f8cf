// Large words that fall in cell by cell, the lowest first, and stay. With effects off they just stand there.
#pragma once
#include "platform/controls/controls.h"

class CellTitle : public Label {
public:
    CellTitle(Text words, Color, bool falls);

protected:
    float measure_width() const override { return 0; }   // its letters take the size that fits
    float measure_height(float width) const override;
    void draw(Canvas&) override;

private:
    // CELL and HIGH in units, the others in seconds
    static constexpr float CELL = 9, FALL = 0.26f, PER_ROW = 0.05f, PER_COLUMN = 0.012f, HIGH = 160;
    float _size_in(float width) const;   // the letters' size
    void _step(float seconds);
    Color _color;
    float _t = 0;
    Target _picture;
    Vec2 _painted;   // the size that _picture was painted for
    Wait _frames;
};
