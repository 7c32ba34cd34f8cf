// The animated background. Four themes have a whole scene (demo_scenes.cpp); every other one has an overlay of
// particles, light or lines (theme_overlays.cpp), over its picture or over a plain ground.
// Motion runs on two clocks, which speed up with the player's level and, for a moment, after cleared rows.
// Nothing is kept for single particles: where they are follows from the clock.
#pragma once
#include "base/counters.h"
#include "ui/kit/scenes/moving.h"

// picture: something lies behind, so only the overlay is drawn, fainter
enum class Ground { own, picture };

class SynthBackground : public Moving {
public:
    static constexpr float ENERGY_GAIN = 2.6f;

    explicit SynthBackground(Ground = Ground::own);
    float flare = 0;                           // after cleared rows, 0 to 1.6; who sets it also lowers it
    float energy() const { return _energy; }   // 0 to 1

protected:
    void step(float seconds) override;
    void draw(Canvas&) override;

private:
    void _move_ball();

    const Ground _ground;
    float _energy = 0;
    double _scrolled = 0, _time = 0;   // of the floor grid; of everything else
    Control* _ball = nullptr;          // made when first needed
};
inline Counter backdrop_time("backdrop_time");   // microseconds of drawing
