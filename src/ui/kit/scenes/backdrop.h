// Everything behind the screens: the theme's picture, the animated background over it, a flash of light when rows are
// cleared, and the lobby's picture. Also the effect of an old monitor, which lies over the screens. A new theme is
// noticed without a call; each setting has a function to call after its change.
#pragma once
#include "platform/controls/controls.h"

class SynthBackground;

class Backdrop : public Owner {
public:
    explicit Backdrop(Control& screen);   // lies behind all that `screen` gets later
    void apply_theme();                   // shows the theme at once, not only at the end of the frame
    void apply_hue();
    void apply_bg_effects();
    void apply_crt();

    void show_lobby_picture(bool);
    void set_calm(bool);   // true during a round: the background moves and shines less

private:
    void _clear_react(int rows), _react_step(float seconds), _show_reaction();
    std::string _picture_path() const;

    Control* _layers;
    PictureBox *_picture = nullptr, *_lobby = nullptr;   // null if the theme has no such picture
    SynthBackground* _animated = nullptr;
    Panel* _wash = nullptr;
    Control* _post;
    bool _in_lobby = false, _calm = false, _tall = false;

    // Strength of the light after cleared rows, and of the white flash after four at once
    float _react = 0, _white = 0;
    int _combo = 0;
    int64_t _last_clear_ms = 0;
    Wait _reacting;
    Soon _new_theme{this, [this] { apply_theme(); }};
};
