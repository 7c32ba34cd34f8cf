// What steers a replay: a bar over the game screen, which fades after three seconds and comes back with any movement.
// It hears keys and pointer wherever they go, as long as no text field has the focus.
#pragma once
#include "platform/controls/controls.h"

class ReplayBar : public Panel {
public:
    ReplayBar();
    void reveal(), hide();
    void show_end();        // stays until it is revealed again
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
    bool _runs = true, _away = false;   // runs: as the button shows it
    std::optional<float> _sought;       // where the player has dragged to in this frame
    Wait _hide;
};
