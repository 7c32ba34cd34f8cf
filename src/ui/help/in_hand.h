// The device that steers the game now, and what the player presses on it: names of keys and buttons as they are bound,
// or what a finger does.
#pragma once
#include <string>
#include <string_view>

class Control;
struct Event;

class InHand {
public:
    enum Device { keys, pad, touch };
    InHand();                  // a pad, if one is connected
    bool note(const Event&);   // true: the player has taken up another device

    Device device;
    std::string press(std::string_view action) const;   // "←", "RT", "Flick down"; "—" for none
};

// Several actions are separated by a space
void add_key_caps(Control& row, const InHand&, std::string_view actions, float size = 15);
