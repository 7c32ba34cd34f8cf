// The map of the trials: a way across the sky with a node for each god, lit as far as the player has come, and the
// pantheon once all gods are defeated. Fingers and the pointer press nodes; keys and pad go along the way.
#pragma once
#include "platform/controls/controls.h"
#include "ui/trials/star_dust.h"

class ZodiacMap : public Control {
public:
    enum Target { replay_ending = -2, replay_intro = -3 };   // besides the gods' stages and Zodiac::PANTHEON
    // cursor: the chosen target; the caller keeps it for the next map
    ZodiacMap(int cleared, int& cursor, Action<int> chosen, Fn back);
    void steer(Event&);   // keys and pad

protected:
    void arrange() override;
    void draw(Canvas&) override;
    void handle(Event&) override;

private:
    std::vector<int> _targets() const;
    int _target_at(Vec2) const;   // 0 to 12; -1: none
    Vec2 _place_of(int target) const;
    void _choose(int target);
    void _draw_way(Canvas&) const, _draw_god(Canvas&, int stage) const, _draw_pantheon(Canvas&) const;
    void _draw_sign(Canvas&, Vec2 middle, std::string_view sign, float size, Color) const;

    const int _cleared;
    int& _cursor;
    const Action<int> _chosen;
    StarSky _sky;
    const Picture _wheel;       // the theme's backdrop, dim behind the stars
    std::vector<Vec2> _nodes;   // of the gods, then of the pantheon
    Button *_back, *_intro, *_ending = nullptr;
    Label *_title, *_count;
    float _t = 0;
    Vec2 _drawn_cursor{-1, -1};   // glides after the cursor
    int _hovered = -1;
};
