// A small window beside what opened it. A press beside it closes it, and so does a turned phone or another change of the
// screen's size: the opener may have gone with the old layout.
#pragma once
#include "ui/kit/dialog.h"

class PickerPopup : public Popup {
public:
    PickerPopup(Control& anchor, const Box&);   // over the anchor, or under it
    PickerPopup(Vec2 at, const Box&);           // its corner, as long as there is room
    Panel& card;

protected:
    void arrange() override;

private:
    Weak<Control> _anchor;
    Vec2 _at;
};
