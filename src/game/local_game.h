// What a game without a server begins with.
#pragma once
#include "game/room_rules.h"
#include <string>

// How well and how fast CPU players play, from 1 to 5; 0: as the player has set it
struct CpuSkill {
    int level = 0, speed = 0;
};

struct LocalGame {
    int bots = 0;   // CPU players, at most 5
    bool specials = true;
    std::string mode{};    // a solo mode, which has neither CPU players nor specials but those of its own; empty: none
    bool on_map = false;   // on the map that `Game->map` holds ready. It brings rules of its own
    CpuSkill cpu{};
    RoomRules rules{};
};
