// How each fighter strikes, and what the blow does to the victim.
#pragma once
#include "base/geometry.h"
#include <string_view>

struct Manner {
    std::string_view fighter;
    // Where blows land on the sheets: x from the fighter's middle, in widths of the view; y from its top, in heights
    Vec2 hits;
    float sets_off;   // when the fighter runs at the victim, as a part of the time until the blow lands
    float weight;     // how long the blow stops time, and how much it shakes the stage; 1: as most fighters' blows
    Vec2 throws;      // how far the victim flies back, and up
    Vec2 squeezes;    // the victim's width and height at the moment of the blow
    float shivers;    // how far the victim trembles, in units
    bool tumbles;     // a flying victim turns over backward once
    std::string_view sound;
    float pitch;
};
const Manner& manner_of(std::string_view skin);
