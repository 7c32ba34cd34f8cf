// The card of a journey's stage. From the second stage on a curtain closes over the screen, shows the way travelled,
// and opens on the new stage. All times are the round's clock, so a break stops the curtain, too.
#pragma once
#include "platform/controls/control.h"
#include "ui/solo/journey_way.h"

class JourneyCurtain : public Control {
public:
    struct Stage {
        int number, seconds;
        std::string map, theme;
    };
    JourneyCurtain(Stage, Fn arrive);   // arrive: called once, when the closed curtain hides everything

protected:
    void draw(Canvas&) override;

private:
    void _step();
    float _time() const;   // seconds since the stage was reached
    void _draw_card(Canvas&, float alpha, float scale, float risen) const;
    const Stage _stage;
    const int64_t _from;
    const Color _accent, _cloth, _ink;   // cloth and ink: colours of the theme before
    Fn _arrive;
    const JourneyWay _way;
};
