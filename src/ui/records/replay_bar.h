// The bar over the game screen that steers a replay. It fades after three seconds and comes back with any movement.
// Keys steer the replay wherever the focus is, except in a text field.
#pragma once
#include "platform/controls/controls.h"

class ReplayBar : public Panel {
public:
    ReplayBar();
    void reveal();
    void hide();
    void show_end();        // shows that the replay is over; the bar does not fade then
    Signal<> leave_asked;   // the player has seen enough

protected:
    void handle(Event&) override;

private:
    static constexpr int HIDE_MS = 3000;
    Button& _button(Control& to, const char* sign, Text tooltip, Fn pressed);
    void _step(float seconds);
    void _hear(Event&);
    bool _key(const Event&);
    void _toggle(), _jump(double ms), _set_speed(int place);

    Button *_pause_button, *_speed_button;
    Label* _clock;
    Slider* _seek;
    bool _runs = true, _away = false;   // _runs: what the button shows; _away: the bar has faded
    std::optional<float> _sought;       // part of the replay, 0 to 1, that the slider was dragged to in this frame
    Wait _hide;
};
