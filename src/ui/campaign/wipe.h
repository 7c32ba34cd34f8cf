// What lies over the screens between two scenes of the campaign. A Wipe closes the window with a picture in the
// episode's style, shows the logo, and opens again; GoCount counts down to a mission. Both move by short steps, so they
// don't jump when loading makes a frame slow.
#pragma once
#include "platform/controls/controls.h"

inline constexpr float ANIM_STEP = 1 / 30.f;   // seconds by which one frame moves an animation at most

class Wipe : public Control {
public:
    enum Style { frost, bubbles, storm, tide, eclipse, shutters };
    static Style style_of(int episode);
    static float rest_of(float hold);   // seconds from `covered` to the end

    // covered: called when nothing of the old scene shows; open: when the wipe is gone
    Wipe(Style, float hold, Fn covered, Fn open);
    static void draw_style(Canvas&, Style, float shut, float seconds);   // shut: 0 to 1

protected:
    void draw(Canvas&) override;
    void handle(Event& e) override { e.used = true; }

private:
    void _step(float seconds);
    Style _style;
    float _hold, _t = 0, _shut = 0, _calm = 1;   // t: seconds of this part; calm: the shortest frame so far
    enum { closing, logo, settling, logo_off, opening } _part = closing;
    int _steady = 0;   // quick frames in a row
    float _settled = 0;
    Fn _covered, _open;
};

class GoCount : public Control {   // 3, 2, 1, GO; the screen beneath stays usable
public:
    explicit GoCount(Fn go);

protected:
    void draw(Canvas&) override;

private:
    void _step(float seconds), _begin();
    bool _is_go() const { return _at + 1 == _pictures.size(); }
    std::vector<Picture> _pictures;
    size_t _at = 0;
    float _age = 0;
    Fn _go;
};
