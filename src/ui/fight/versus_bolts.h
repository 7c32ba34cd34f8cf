// The lightning on the card before a fight. A bolt strikes now and then, and at each number of the count.
#pragma once
#include "ui/kit/scenes/moving.h"

class VersusBolts : public Moving {
public:
    VersusBolts(Color left, Color right);
    void strike(bool right);

protected:
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    static constexpr size_t MOST = 3;
    struct Bolt {
        std::vector<Vec2> way, fork;
        Color color;
        float width, lasts, t = 0;
    };
    Color _colors[2];
    std::vector<Bolt> _bolts;
    float _next = 0.18f;
};
