// Between two scenes of the campaign: a picture in the episode's style closes over the window, the logo appears, and it
// opens again. And the count before a mission. Both go by short steps, so a slow frame while something loads doesn't
// make them jump.
#pragma once
#include "platform/controls/controls.h"

inline constexpr float ANIM_STEP = 1 / 30.f;   // most of a frame that counts

class Wipe : public Control {
public:
    enum Style { frost, bubbles, storm, tide, eclipse, shutters };
    static Style style_of(int episode);
    static float rest_of(float hold);   // seconds from `covered` to the end

    Wipe(Style, float hold, Fn covered, Fn open);   // covered: nothing of the old scene shows; open: it has gone
    static void draw_style(Canvas&, Style, float shut, float seconds);   // shut: 0 to 1

protected:
    void draw(Canvas&) override;
    void handle(Event& e) override { e.used = true; }

private:
    void _step(float seconds);
    Style _style;
    float _hold, _t = 0, _shut = 0, _calm = 1;   // t: of this part; calm: the shortest frame so far
    enum { closing, logo, settling, logo_off, opening } _part = closing;
    int _steady = 0;   // quick frames in a row
    float _settled = 0;
    Fn _covered, _open;
};

class GoCount : public Control {   // 3, 2, 1, GO; what lies beneath goes on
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
