// A small window next to the control that opened it, its anchor. A press outside closes it, and so does any change of
// the screen's size, such as the turn of a phone: the anchor may have gone with the old layout.
#pragma once
#include "ui/kit/dialog.h"

class PickerPopup : public Popup {
public:
    PickerPopup(Control& anchor, const Box&);   // above the anchor, or below if there is no room
    PickerPopup(Vec2 at, const Box&);           // `at`: the window's corner, if it fits there
    Panel& card;

protected:
    void arrange() override;

private:
    Weak<Control> _anchor;
    Vec2 _at;
};
