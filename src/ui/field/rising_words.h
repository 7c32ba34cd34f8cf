// Words that rise over a well and fade: levels, combos, quick messages. New words push older ones up.
#pragma once
#include "ui/field/cell_painter.h"
#include "ui/field/particles.h"

class RisingWords {
public:
    void add(std::string text, Color, float seconds = 1.1f);
    // Words for several clears in a row: the more clears, the larger and livelier. Returns how lively they are, 0 to 1.
    float add_streak(std::string text, Color, int length, Particles& sparks, const FieldGrid&);
    bool step(float seconds);   // false: no words are left
    void clear() { _all.clear(); }
    void draw(Canvas&, const FieldGrid&);

private:
    struct Words {
        std::string text;
        Color color;
        float dur, heat = 0, t = 0;
        Target picture{};     // painted when first drawn
        float baseline = 0;   // the letters' baseline in `picture`
    };
    static void _paint(Words&, const FieldGrid&);
    std::vector<Words> _all;
};
