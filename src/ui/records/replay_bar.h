// What steers a replay: a bar over the game screen, which fades after three seconds and comes back with any movement.
// It hears keys and pointer wherever they go, as long as no text field has the focus.
#pragma once
#include "platform/controls/controls.h"

class ReplayBar : public Panel {
public:
    ReplayBar();
    void reveal(), hide();
    void show_end();                               // stays until it is revealed again
    Signal<> leave_asked;                          // the player has seen enough

protected:
    void handle(Event&) override;

private:
    static constexpr int HIDE_MS = 3000;
    Button& _button(Control& to, const char* sign, Text tooltip, Fn pressed);
    void _step(float seconds);
    void _hear(Event&);
    bool _key(const Event&);
    void _pause(bool), _jump(double ms);
    void _set_speed(size_t), _cycle_speed(), _speed_by(int steps);

    Button *_pause_button, *_speed_button;
    Label* _clock;
    Slider* _seek;
    bool _paused = false, _away = false;
    size_t _speed = 1;                             // a place in the list of speeds
    std::optional<float> _sought;                  // where the player has dragged to in this frame
    Wait _hide;
};
