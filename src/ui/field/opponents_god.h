// The god of the star trials, who watches the player. His portrait reacts to great moves, rages when he strikes, and
// has a bar for the progress of the stage. It follows the signals of `Game`.
#pragma once
#include "platform/controls/control.h"

class GodBox : public Control {
public:
    GodBox();
    // An empty `hero` hides the box; `roar` may be empty
    void set_god(Picture hero, Picture roar, Color accent);
    void react();
    void rage();

protected:
    void draw(Canvas&) override;

private:
    static constexpr float REACT_SECONDS = 0.9f, RAGE_SECONDS = 1.8f;
    void _start(float seconds, bool rage);
    void _step(float seconds);
    void _draw_portrait(Canvas&, Rect box, float roar) const, _draw_tag(Canvas&, Rect box, bool raging) const,
        _draw_progress(Canvas&, Rect box) const;
    std::string _figures() const;   // progress toward the goal; in the pantheon the time so far and the best time

    Picture _hero, _roar;
    Color _accent;
    float _progress = -1;                       // -1: not known yet
    float _left = 0, _length = REACT_SECONDS;   // seconds left of the present reaction, and its whole length
    bool _rage = false;
    float _time = 0;
    Wait _frames;   // runs while there is a god
};
