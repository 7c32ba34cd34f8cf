// How long the player has stood against all gods.
#pragma once
#include "ui/trials/star_show.h"

class PantheonResult : public StarShow {
public:
    PantheonResult(int seconds, int best);   // best: of the runs before
    void press() override { end(); }

protected:
    void advance(float seconds) override;
    void draw(Canvas&) override;
    void add_words(Control& to) override;

private:
    const int _seconds, _best;
    float _t = 0;
};
