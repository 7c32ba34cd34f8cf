// Films over the whole window: one clip after the other, as loud as the player has set the music, which is silent
// meanwhile. done() is called exactly once: after the last clip, after SKIP or any other press, or if there are no
// clips.
#pragma once
#include "platform/controls/controls.h"

bool any_press(const Event&);   // whether a finger, a key or a button was pressed
// A film or scene ignores presses for this long, since they were meant for the screen before it
constexpr int DEAF_MS = 350;
void on_any_press(Control&, Fn go_on);   // calls `go_on` at each press after DEAF_MS

class Film : public Control {
public:
    // Missing clips are left out. done() has to remove the film
    Film(std::vector<std::string> clips, Fn done, int first_after_ms = 0);
    void skip();
    Signal<std::string> began;   // the name of the clip that begins

protected:
    void draw(Canvas&) override;

private:
    void _next();
    std::vector<std::string> _clips;
    Fn _done;
    Video& _video;
    Wait _later;
};
