// What a journey shows where a stage begins: its card, and from the second one on a curtain, behind which theme, music
// and field change. The player's own theme returns when he leaves the game. At the journey's end the result still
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
