// Which of the full-window screens shows, and their rebuild after a change of theme or language.
// Every switch goes through here; it also sets the scale and the music.
#pragma once
#include "ui/kit/screen.h"

class MainScreen;

bool shell_is_front();   // the arcade shell is the front-end, not the classic front menu

class Screens : public Owner {
public:
    explicit Screens(MainScreen&);
    void add(Screen&);   // in the order in which they lie over each other
    void build();        // all that were added
    void rebuild();      // at the end of this frame, in one call; asked often, done once

    void show(Screen&);    // shows its first button focused, unless it says otherwise
    void show_front();     // where the player begins: the arcade shell, or the classic menu
    void show_connect();   // the classic front menu
    void show_room();      // the room's screen: the lobby
    void show_lobby(bool no_channels = false);
    void show_game();
    void show_settings(const std::string& tab = {});
    void leave_settings();   // to the shell's page that they were opened from, else to the room or the front screen

    Screen* current() const { return _current; }
    bool shows_room() const;   // its chat is in sight, on whichever screen
    Signal<> switched;         // another one shows
    Signal<> rebuilt;          // all controls are new

private:
    void _build_all();
    void _take_apart();
    void _fit();   // builds all screens anew if the open one doesn't fit the window
    void _choose_music();
    MainScreen& _main;
    std::vector<Screen*> _all;
    Screen* _current = nullptr;
    bool _settings_of_shell = false;   // they were opened there
    Soon _rebuild{this, [this] {
                      _take_apart();
                      _build_all();
                  }};
};
