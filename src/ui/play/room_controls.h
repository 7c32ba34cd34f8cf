// Who may do what in the room: start and stop, take a seat and watch, get ready. Tells the buttons what to say:
//   controls.changed.connect(&button, [&] { show(button, controls.start()); });
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include <string>

class MainScreen;

class RoomControls : public Owner {
public:
    explicit RoomControls(MainScreen&);
    bool is_moderator() const;          // the lowest seated player is the host
    int others_still_playing() const;   // people, without CPU players
    bool needs_fighter() const;         // we are to fight, and have never chosen who as

    // in the player's language
    struct Face {
        bool shown = false;
        std::string text{};
        bool enabled = true;
        std::string tooltip{};
    };
    Face start() const;
    Face seat() const;
    Face ready() const;
    bool is_ready() const;            // we are
    std::string ready_line() const;   // below the ready button: "2 / 4 ready · need 3"

    void toggle_ready();
    void toggle_start();
    void toggle_seat();
    Signal<> changed;   // once a frame at most

private:
    MainScreen& _main;
    Soon _soon{this, [this] { changed.emit(); }};
};
