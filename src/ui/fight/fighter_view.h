// One fighter: a skin in one of eight poses, cut cell by cell from the sheet of that pose. The fighter stands in the
// middle of the view's lower edge, with a shadow; blows reach the edge that the fighter faces. An idle fighter shows a
// habit now and then.
#pragma once
#include "ui/kit/scenes/moving.h"

class FighterView : public Moving {
public:
    static constexpr float FEET = 0.965f, BELT = 0.62f;   // feet and belt, in parts of the view's height
    enum Pose { idle, habit, ready, attack, hit, win, lose, taunt };

    FighterView();
    void set_skin(const std::string& key, bool faces_left);
    void set_figure_tint(Color);   // the shadow keeps its colour
    void play(Pose);               // from the pose's start; a skin without that pose idles
    Pose pose() const { return _pose; }
    static std::string_view name(Pose);
    const std::string& skin() const { return _skin; }
    size_t cell() const { return _at; }   // the one that shows, of all cells() of this pose
    size_t cells() const { return _order.size(); }
    bool holds() const;   // the pose has run through, and its last cell stays
    bool waits() const { return _pose == idle || _pose == habit; }
    bool busy() const { return !waits() && _at + 1 < _order.size(); }
    float seconds() const { return _seconds; }   // since the pose began, in the fighter's own time
    void flash(Color, float seconds = 0.12f);    // the whole figure lights up
    void darken(float seconds);                  // the figure is a dark shape against the light
    void glow(Color, float strength);            // a line around the figure, until strength is 0
    void burn(float strength);                   // aura and embers of the last health, until strength is 0
    // up: height above the ground, where the shadow stays; shape: width and height of the figure, from its feet
    void bend(float up, float lean, Vec2 shape = {1, 1});
    void blur(float units, Color);   // faint pictures behind a fast figure, until units is 0
    float pace = 1;                  // speed of the fighter's own time; 0: the figure stands still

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
    std::vector<int> _order{0};   // the cells of this pose, in the order in which they show
    size_t _at = 0;
    float _seconds = 0, _light = 0, _light_time = 1;
    float _habit_in = 0;                       // seconds until the next habit
    float _dark = 0;                           // seconds for which the figure stays dark
    float _glow = 0, _burns = 0, _burnt = 0;   // burnt: for how many seconds
    float _blur = 0;
    Color _tint, _light_color, _glow_color, _blur_color;
    Control* _figure;
};
