// Switches between the full-window screens, and builds them anew after a change of theme or language. Each switch also
// sets the scale and the music.
#pragma once
#include "ui/kit/screen.h"

class MainScreen;

bool shell_is_front();   // true: the front-end is the arcade shell, not the classic menu

class Screens : public Owner {
public:
    explicit Screens(MainScreen&);
    void add(Screen&);   // a later screen lies above earlier ones
    void build();        // builds all added screens
    void rebuild();      // builds all screens anew at the end of this frame, once for any number of calls

    void show(Screen&);    // gives the focus to its first button, unless Screen::places_focus()
    void show_front();     // the first screen: the arcade shell or the classic menu
    void show_connect();   // the classic front menu
    void show_room();      // the room's screen: the lobby
    void show_lobby(bool no_channels = false);
    void show_game();
    void show_settings(const std::string& tab = {});
    // Back to the shell's page from which the settings were opened, else to the room or the front screen
    void leave_settings();

    Screen* current() const { return _current; }
    bool shows_room() const;   // true: a screen with the room's chat is open
    Signal<> switched;         // another screen is open
    Signal<> rebuilt;          // all screens were built anew

private:
    void _build_all();
    void _take_apart();
    void _fit();   // builds all screens anew if the open one doesn't fit the window
    void _choose_music();
    MainScreen& _main;
    std::vector<Screen*> _all;
    Screen* _current = nullptr;
    bool _settings_of_shell = false;   // the settings were opened from the arcade shell
    Soon _rebuild{this, [this] {
                      _take_apart();
                      _build_all();
                  }};
};
