// Films over the whole window: one clip after the other, with sound on the music's bus and the music silent. They end
// once, whatever happens: at their end, by SKIP, by any press, or because there are none.
#pragma once
#include "platform/controls/controls.h"

bool any_press(const Event&);   // a finger, a key or a button was pressed: what plays by itself goes on
// For so long a film or scene ignores presses: they were meant for what stood there before
constexpr int DEAF_MS = 350;
void on_any_press(Control&, Fn go_on);   // calls `go_on` at each press after DEAF_MS

class Film : public Control {
public:
    // Those that are missing are left out; the owner removes it in done()
    Film(std::vector<std::string> clips, Fn done, int first_after_ms = 0);
    void skip();
    Signal<std::string> began;   // a clip

protected:
    void draw(Canvas&) override;

private:
    void _next();
    std::vector<std::string> _clips;
    Fn _done;
    Video& _video;
    Wait _later;
};
