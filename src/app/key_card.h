// The card over a paused round: which keys play, and the way on or out. It also takes the keys that are no play, before the
// well sees them: Escape, P or a pad's Start for the card, Alt+Enter for full screen.
#pragma once
#include "platform/controls/controls.h"

class KeyCard : public Control {
public:
    explicit KeyCard(bool pauses);                 // false: the others play on

    void open();

private:
    void _build();
    void _close();
    void _on_event(Event&);
    static void _toggle_fullscreen();

    bool _pauses;
    Button *_out = nullptr, *_on = nullptr;        // while it is shown
};
