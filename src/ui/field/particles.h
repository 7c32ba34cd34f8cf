// The sparks of a well. At most MOST exist at a time, and at most FX_SPAWN_BUDGET may start within a frame.
#pragma once
#include "base/random.h"
#include "platform/drawing/canvas.h"
#include <array>

// The random numbers of all effects. The rules have their own, or each spark would change which pieces come.
inline Random fx_random;

class Particles {
public:
    static constexpr int MOST = 240, FX_SPAWN_BUDGET = 96;
    static constexpr float GRAVITY = 520;   // units/s², downward

    void refill() { _budget = FX_SPAWN_BUDGET; }   // once a frame
    int take(int wanted);                          // how many sparks may start now; the caller then adds that many
    void add(Vec2 pos, Vec2 vel, float max_life, Color);   // does nothing while all sparks are in use
    void step(float seconds);
    void draw(Canvas&) const;
    void clear() { _count = 0; }
    int count() const { return _count; }

private:
    struct Particle {
        Vec2 pos, vel;
        float life = 0, max = 1;
        Color color;
    };
    std::array<Particle, MOST> _all;   // the first `_count` are alive, in the order of their start
    int _count = 0, _budget = FX_SPAWN_BUDGET;
};
