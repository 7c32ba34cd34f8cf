// Who may do what in the room: start and stop, seat and watch, ready. Tells the buttons their words.
#pragma once
#include "base/signals.h"
#include <string>

class MainScreen;

class RoomControls : public Owner {
public:
    explicit RoomControls(MainScreen&);
    bool is_moderator() const;                     // the lowest seated player is the host
    int others_still_playing() const;
    void toggle_ready(), toggle_start(), toggle_seat();
    Signal<> changed;

private:
    MainScreen& _main;
};
