// Words that rise over a well and fade: levels, combos, quick messages. A new one pushes those before it up.
#pragma once
#include "ui/field/cell_painter.h"
#include "ui/field/particles.h"

class RisingWords {
public:
    void add(std::string text, Color, float seconds = 1.1f);
    // Of a row of clears: the longer it is, the hotter, larger and livelier. Gives how hot: 0 to 1.
    float add_streak(std::string text, Color, int length, Particles& sparks, const FieldGrid&);
    bool step(float seconds);   // false: there are none
    void clear() { _all.clear(); }
    void draw(Canvas&, const FieldGrid&);

private:
    struct Words {
        std::string text;
        Color color;
        float dur, heat = 0, t = 0;
        Target picture{};     // painted when first drawn
        float baseline = 0;   // in it
    };
    static void _paint(Words&, const FieldGrid&);
    std::vector<Words> _all;
};
