// What shows on a journey's closed curtain: the way across the map of the world, and the rush of travelling.
#pragma once
#include "game/game.h"
#include "platform/drawing/canvas.h"

class JourneyWay {
public:
    explicit JourneyWay(int stage);   // the stage that is reached
    // advance: part of the last leg
    void draw(Canvas&, Color accent, float seconds, float energy, float advance) const;

private:
    JourneyRun::Window _window;
};
void draw_journey_rush(Canvas&, Color accent, float seconds, float energy);
