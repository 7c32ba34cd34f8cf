// All that lies behind the screens: the theme's picture, the animated background over it, a wash of light that answers
// cleared rows, and the lobby's picture. Also the effect of an old screen that lies over them.
// It follows the theme by itself; after a change of its settings call the function for that setting.
#pragma once
#include "platform/controls/controls.h"

class SynthBackground;

class Backdrop : public Owner {
public:
    explicit Backdrop(Control& screen);   // behind everything that is added to it later
    void apply_theme();                   // at once; a new theme is seen at the end of its frame anyway
    void apply_hue();
    void apply_bg_effects();
    void apply_crt();

    void show_lobby_picture(bool);
    void set_calm(bool);   // during a round: the background moves and shines less

private:
    void _clear_react(int rows), _react_step(float seconds), _show_reaction();
    std::string _picture_path() const;

    Control* _layers;
    PictureBox *_picture = nullptr, *_lobby = nullptr;   // those that the theme has
    SynthBackground* _animated = nullptr;
    Panel* _wash = nullptr;
    Control* _post;
    bool _in_lobby = false, _calm = false, _tall = false;

    float _react = 0, _white = 0;   // strengths, the second for four rows
    int _combo = 0;
    int64_t _last_clear_ms = 0;
    Wait _reacting;
    Soon _new_theme{this, [this] { apply_theme(); }};
};
