// How each fighter strikes, and what that does to whom he hits.
#pragma once
#include "base/geometry.h"
#include <string_view>

struct Manner {
    std::string_view fighter;
    Vec2 hits;        // where, as his sheets show it: from his middle, in widths of his view; from its top, in heights
    float sets_off;   // when, as a part of the time until he hits
    float weight;     // how long the blow holds time, and how it shakes the stage; 1: as most
    Vec2 throws;      // back, and up
    Vec2 squeezes;    // the other one's shape as he is hit; he springs back
    float shivers;    // how far he trembles, in units
    bool tumbles;     // over backward, once, when he flies
    std::string_view sound;
    float pitch;
};
const Manner& manner_of(std::string_view skin);
