// One of the full-window screens: front menu, lobby, game or settings. The object lives as long as the main screen. Its
// controls don't: build() creates them in an empty panel at the start, and again after a change of theme or language.
// So the object holds the state that must last, and points to controls by `Weak<T>`, or by plain pointers that build()
// sets.
#pragma once
#include "platform/controls/control.h"

class Screen : public Owner {
public:
    virtual void build(Control& panel) = 0;
    virtual void opened() {}   // the screen has become visible
    virtual void closed() {}
    // The player's Back, while no dialog is open; false: the screen has nothing to close
    virtual bool back() { return false; }
    // Scale of everything on the screen; asked again when the window changes
    virtual float scale() const { return 1; }
    // False: the screen was built for another shape of the window, such as a phone held the other way. Then all screens
    // are built anew
    virtual bool fits_window() const { return true; }
    virtual bool places_focus() const { return false; }   // true: opened() itself sets the focus, even below a dialog

    Control* panel() const { return _panel.get(); }
    bool showing() const { return _panel && _panel->visible(); }

private:
    friend class Screens;
    Weak<Control> _panel;
};
