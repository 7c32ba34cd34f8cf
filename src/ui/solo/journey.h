// What a journey shows where a stage begins: the stage's card and, from the second stage on, a curtain, behind which
// theme, music and field change. The player's own theme returns when he leaves the game. The result at the end still
// shows in the last stage's theme.
#pragma once
#include "ui/frame/theme_guest.h"
#include "platform/controls/control.h"

class Journey : public Owner {
public:
    explicit Journey(MainScreen&);

private:
    void _on_advanced(
        int stage, const std::string& map, const std::string& theme, int seconds, const std::string& track);
    void _end();
    MainScreen& _main;
    ThemeGuest _theme;
    Weak<Control> _curtain;
};
