// The gods of the zodiac trials, what they demand, and the look and sound of their elements. All of it is constant;
// what the gods do stands in zodiac_trial.cpp. Stages count from 0, and from 12 on they are the pantheon, where all
// gods reign in turn.
#pragma once
#include "base/geometry.h"
#include <string>
#include <string_view>
#include <vector>

struct StarGod {
    struct Goal {
        std::string_view type;   // "survive" seconds, clear "lines", "height" in rows, "endless"
        int target;
    };
    std::string_view id, name, title, element;
    Color accent;
    std::string_view sign;
    Goal win;
    std::string_view blurb;
    std::vector<std::string_view> dialogue;
    std::string_view defeat;
};

class Zodiac {
public:
    static constexpr int GODS = 12, PANTHEON = GODS;
    static const StarGod& stage(int stage);   // the pantheon's too
    static Color backdrop_tint_for(std::string_view element);
    static std::string music_for(std::string_view element);   // a file; empty when it is missing
};
