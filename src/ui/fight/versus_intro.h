// The card before a fight: both fighters face each other over their arena, the count between them. It lets everything through.
#pragma once
#include "ui/kit/dialog.h"

class VersusIntro : public Popup {
public:
    explicit VersusIntro(Action<> on_back);        // who presses Back wants no fight
    void set_count(int);                           // 0: the fight begins
    void bow_out();                                // fades and goes

protected:
    void draw(Canvas&) override;

private:
    void _add_side(int seat, bool right);
    Control* _sides[2] = {};
    Control* _mark;
    Label* _count;
    Picture _arena;
    bool _done = false;
};
