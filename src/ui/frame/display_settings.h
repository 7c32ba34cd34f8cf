// The player's display choices as the window has them: frame-rate cap, vsync, full screen, and the shape of the window.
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
    int _width = 0;     // of the window, when it was last looked at
    int _ceiling = 0;   // of the screen that the cap was made for
    Soon _shape{this, [this] { _fit_window(); }};
};

void open_window_as_left();   // in full screen, or as large as the player dragged it
int chat_font_size();         // of the partyline, as the player chose, never too small to read
int list_font_size();         // of the lists of players and rooms
