// One of the full-window screens: front menu, lobby, game or settings. The object lives as long as the main screen; its
// controls are built into an empty panel at the start, and again after a change of theme or language. So what must
// last stands in the object, and it keeps controls as `Weak<T>`, or as plain pointers that build() sets anew.
#pragma once
#include "platform/controls/control.h"

class Screen : public Owner {
public:
    virtual void build(Control& panel) = 0;
    virtual void opened() {}   // it became the visible one
    virtual void closed() {}
    virtual bool back() { return false; }       // Back, with no dialog open; false: nothing to go back from
    virtual float scale() const { return 1; }   // of everything on it; asked again when the window changes
    // False: the screen was built for another shape of the window, such as a phone held the other way, and all screens
    // are built anew
    virtual bool fits_window() const { return true; }
    virtual bool places_focus() const { return false; }   // opened() chooses what has the focus, also below a dialog

    Control* panel() const { return _panel.get(); }
    bool showing() const { return _panel && _panel->visible(); }

private:
    friend class Screens;
    Weak<Control> _panel;
};
