// One fighter: a skin in one of eight poses, cut cell by cell from its sheet. He stands in the middle of the view's
// foot and throws a shadow there; what he strikes at lies at the view's edge before him. Who idles falls into his habit
// now and then.
#pragma once
#include "ui/kit/scenes/moving.h"

class FighterView : public Moving {
public:
    static constexpr float FEET = 0.965f, BELT = 0.62f;   // where they are, in parts of the view's height
    enum Pose { idle, habit, ready, attack, hit, win, lose, taunt };

    FighterView();
    void set_skin(const std::string& key, bool faces_left);
    void set_figure_tint(Color);   // not of the shadow
    void play(Pose);               // from its start; without such a sheet: idle
    Pose pose() const { return _pose; }
    static std::string_view name(Pose);
    const std::string& skin() const { return _skin; }
    size_t cell() const { return _at; }   // of cells() that this pose shows, one after the other
    size_t cells() const { return _order.size(); }
    bool holds() const;   // the pose has run through, and its end stays
    bool waits() const { return _pose == idle || _pose == habit; }
    bool busy() const { return !waits() && _at + 1 < _order.size(); }
    float seconds() const { return _seconds; }   // of this pose, in the fighter's own time
    void flash(Color, float seconds = 0.12f);    // the whole figure lights up
    void darken(float seconds);                  // to a shape against the light
    void glow(Color, float strength);            // a line around him, until it is 0
    void burn(float strength);                   // his last health: an aura and embers, until it is 0
    // up: units off the ground, where his shadow stays; shape: from his feet
    void bend(float up, float lean, Vec2 shape = {1, 1});
    void blur(float units, Color);   // he comes from there: faint pictures behind him, until it is 0
    float pace = 1;                  // 0: he stands still

protected:
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    int _cells(Pose) const;
    Picture _sheet() const;
    void _show_light();
    void _draw_figure(Canvas&, Color, float aside = 0) const;
    void _draw_aura(Canvas&, Vec2 foot) const;

    std::string _skin;
    bool _faces_left = false;
    Picture _sheets[8];   // by pose
    Pose _pose = idle;
    std::vector<int> _order{0};   // the cells of this pose, one after the other
    size_t _at = 0;
    float _seconds = 0, _light = 0, _light_time = 1;
    float _habit_in = 0;                       // seconds
    float _dark = 0;                           // seconds left
    float _glow = 0, _burns = 0, _burnt = 0;   // burnt: seconds of it
    float _blur = 0;
    Color _tint, _light_color, _glow_color, _blur_color;
    Control* _figure;
};
