// The card of a journey's stage. From the second stage on a curtain closes over the screen, the way travelled shows on
// it, and it opens again on what lies ahead. Everything follows from the round's clock, so a break stops it.
#pragma once
#include "platform/controls/control.h"
#include "ui/solo/journey_way.h"

class JourneyCurtain : public Control {
public:
    struct Stage {
        int number, seconds;
        std::string map, theme;
    };
    JourneyCurtain(Stage, Fn arrive);   // arrive: once, as soon as nobody sees it

protected:
    void draw(Canvas&) override;

private:
    void _step();
    float _time() const;   // seconds since the stage was reached
    void _draw_card(Canvas&, float alpha, float scale, float risen) const;
    const Stage _stage;
    const int64_t _from;
    const Color _accent, _cloth, _ink;   // cloth and ink: of the theme that is left
    Fn _arrive;
    const JourneyWay _way;
};
