// The animated background. Four themes have a whole scene (demo_scenes.cpp). Every other theme has an overlay of
// particles, light or lines (theme_overlays.cpp), over its picture or over a plain ground. Two clocks drive all motion.
// They run faster at a higher level and, for a moment, after cleared rows. No particle has a state of its own: its
// place is computed from the clock.
#pragma once
#include "base/counters.h"
#include "ui/kit/scenes/moving.h"

// picture: a picture lies behind the background, so only the overlay is drawn, and fainter
enum class Ground { own, picture };

class SynthBackground : public Moving {
public:
    static constexpr float ENERGY_GAIN = 2.6f;

    explicit SynthBackground(Ground = Ground::own);
    float flare = 0;   // a flare of light after cleared rows, 0 to 1.6; the caller that sets it also has to lower it
    float energy() const { return _energy; }   // 0 to 1

protected:
    void step(float seconds) override;
    void draw(Canvas&) override;

private:
    void _move_ball();

    const Ground _ground;
    float _energy = 0;
    double _scrolled = 0, _time = 0;   // the floor grid's clock; the clock of everything else
    Control* _ball = nullptr;          // made when first needed
};
inline Counter backdrop_time("backdrop_time");   // microseconds of drawing
