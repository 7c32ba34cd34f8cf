// Applies the player's display settings to the window: frame-rate cap, vsync, full screen, size and shape.
#pragma once
#include "base/frame.h"
#include "base/signals.h"

class MainScreen;

class DisplaySettings : public Owner {
public:
    explicit DisplaySettings(MainScreen&);

    void apply_fps_cap();
    void apply_vsync();
    int auto_fps_ceiling() const;
    void set_fullscreen(bool);
    void toggle_fullscreen();
    Signal<> fullscreen_changed;

private:
    void _fit_window();
    int _width = 0;     // the window's width at the last check
    int _ceiling = 0;   // the highest frame rate of the screen for which the cap was set
    Soon _shape{this, [this] { _fit_window(); }};
};

void open_window_as_left();   // opens the window in full screen, or with the size that the player has left
int chat_font_size();         // for the partyline: the player's choice, but never too small to read
int list_font_size();         // for the lists of players and rooms
