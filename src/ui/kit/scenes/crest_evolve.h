// The ceremony of a new rank: the old crest shakes, cracks and bursts, then the new one rises with its name. The scene
// covers the whole control that it is added to, and removes itself after 4.25 seconds, or at a press after the burst.
#pragma once
#include "base/random.h"
#include "ui/kit/scenes/moving.h"
#include <array>

class CrestEvolve : public Moving {
public:
    static constexpr float CW = 116, CH = CW * 32 / 26;   // width and height of the crest
    static constexpr float T_CRACK = 0.65f, T_BREAK = 0.8f, T_END = 3.8f, T_FADE = 0.45f, GRAV = 760;

    CrestEvolve(int old_tier, int new_tier, int rating);   // a tier below 0: not ranked yet; a rating of 0 is not shown
    Signal<> finished;                                     // just before the scene removes itself

protected:
    void step(float seconds) override;
    void draw(Canvas&) override;
    void handle(Event&) override;

private:
    struct Shard {
        std::array<Vec2, 3> corners;
        Vec2 pos, vel;
        float rot, spin;
    };
    struct Spark {
        Vec2 pos, vel;
        float age, life;
        Color color;
    };
    void _break(), _hurry(Event&);
    void _draw_new(Canvas&) const, _draw_old(Canvas&) const, _draw_pieces(Canvas&) const, _draw_words(Canvas&) const;
    Vec2 _corner() const;   // the crest's top left corner

    int _old, _new, _rating;
    float _t = 0;   // seconds since the start
    bool _broken = false;
    Vec2 _impact, _shake;   // both measured from the crest's top left corner
    std::array<std::array<Vec2, 6>, 7> _cracks;
    std::vector<Shard> _shards;
    std::vector<Spark> _sparks;
    Random _random;
};
